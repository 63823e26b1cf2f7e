/**
 * A page served unencrypted has no `crypto.randomUUID`. It has no lock either and only shows the workspace, but for
 * that, and for its counters, it needs ids.
 */
export function provideRandomIds(): void {
  crypto.randomUUID ??= () => {
    const digits = (count: number) =>
      Array.from(crypto.getRandomValues(new Uint8Array(count)), byte => (byte % 16).toString(16)).join('')
    const variant = '89ab'[Number.parseInt(digits(1), 16) % 4]
    return `${digits(8)}-${digits(4)}-4${digits(3)}-${variant}${digits(3)}-${digits(12)}`
  }
}
