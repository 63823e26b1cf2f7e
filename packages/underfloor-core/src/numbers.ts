export function isFiniteNumber(value: unknown): value is number {
  return Number.isFinite(value)
}

export function isPositive(value: unknown): value is number {
  return isFiniteNumber(value) && value > 0
}

/** Without the stray last digit that adding decimal fractions leaves. */
export function cleaned(value: number): number {
  return Number(value.toPrecision(15))
}

export function russianNumber(value: number, maximumFractionDigits = 3): string {
  return value.toLocaleString('ru-RU', { maximumFractionDigits })
}
