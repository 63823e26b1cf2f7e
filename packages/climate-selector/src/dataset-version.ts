/** Whether a text can name a release of the climate data. */
export function validDatasetVersion(version: unknown): version is string {
  return typeof version === 'string' && /^[A-Za-z0-9_-]{1,64}$/.test(version)
}

/** Whether a value can be the code of a settlement. */
export function validSettlementCode(code: unknown): code is number {
  return Number.isInteger(code) && (code as number) > 0 && (code as number) <= 0xffffffff
}
