/** The value when it can be a quantity, mass or length; nothing otherwise. */
export function nonNegativeOrNone(value: number | undefined): number | undefined {
  return value !== undefined && Number.isFinite(value) && value >= 0 ? value : undefined
}
