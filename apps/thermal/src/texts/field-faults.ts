export function temperatureFault(temperatureC: number): string | undefined {
  return Number.isFinite(temperatureC) ? undefined : 'Укажите температуру.'
}

/** For a value that may be left out, but not be negative or unreadable. */
export function amountFault(value: number | undefined): string | undefined {
  return value === undefined || value >= 0 ? undefined : 'Укажите число не меньше 0.'
}
