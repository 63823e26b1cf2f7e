export const MONTH_LABELS = [
  'Янв',
  'Фев',
  'Мар',
  'Апр',
  'Май',
  'Июн',
  'Июл',
  'Авг',
  'Сен',
  'Окт',
  'Ноя',
  'Дек',
]

/** Months at or below this mean are heated, °C. */
export const HEATING_THRESHOLD_C = 8

export type ClimateBar = {
  label: string
  temperatureC?: number
  isHeatingMonth: boolean
}

/** Twelve months for the climate chart, January first. */
export function monthlyClimateBars(monthlyMeanTemperatureC: readonly number[] = []): ClimateBar[] {
  return MONTH_LABELS.map((label, month) => {
    const given = monthlyMeanTemperatureC[month]
    const temperatureC = Number.isFinite(given) ? given : undefined
    return {
      label,
      temperatureC,
      isHeatingMonth: temperatureC !== undefined && temperatureC <= HEATING_THRESHOLD_C,
    }
  })
}
