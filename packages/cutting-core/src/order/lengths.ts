/** Whole tenths of a millimetre: every length is added, subtracted and compared in this unit. */
export function toTenths(lengthMm: number): number {
  return Math.round(lengthMm * 10)
}

export function fromTenths(tenths: number): number {
  return tenths / 10
}

export function greatestCommonDivisor(a: number, b: number): number {
  while (b > 0) [a, b] = [b, a % b]
  return a
}
