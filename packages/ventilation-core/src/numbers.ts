/** Halves go towards plus infinity. Never answers −0, which a saved file could not give back. */
export function roundTo(value: number, decimals: number): number {
  const scale = 10 ** decimals
  return Math.round(value * scale) / scale + 0
}

export function roundToMm(lengthM: number): number {
  return roundTo(lengthM, 3)
}

export function clamp(value: number, min: number, max: number): number {
  return Math.min(max, Math.max(min, value))
}

export function isFiniteNumber(value: unknown): value is number {
  return Number.isFinite(value)
}

export function isPositive(value: unknown): value is number {
  return isFiniteNumber(value) && value > 0
}

export function isNonNegative(value: unknown): value is number {
  return isFiniteNumber(value) && value >= 0
}

export function isPositiveWhole(value: unknown): value is number {
  return isPositive(value) && Number.isInteger(value)
}

export function toRadians(degrees: number): number {
  return (degrees * Math.PI) / 180
}

export function toDegrees(radians: number): number {
  return (radians * 180) / Math.PI
}

/** The model holds metres; the user reads and types whole millimetres. */
export function wholeMm(lengthM: number): number {
  return roundTo(lengthM * 1000, 0)
}
