export const monthShortNames = [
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
export const heatingThresholdC = 8

type ClimateBar = {
  label: string
  temperatureC?: number
  isHeatingMonth: boolean
}

/** Twelve months for the climate chart, January first. */
export function monthlyClimateBars(monthlyMeanTemperatureC: readonly number[] = []): ClimateBar[] {
  return monthShortNames.map((label, month) => {
    const given = monthlyMeanTemperatureC[month]
    const temperatureC = Number.isFinite(given) ? given : undefined
    return {
      label,
      temperatureC,
      isHeatingMonth: temperatureC !== undefined && temperatureC <= heatingThresholdC,
    }
  })
}
