const monthLabels = ['Янв', 'Фев', 'Мар', 'Апр', 'Май', 'Июн', 'Июл', 'Авг', 'Сен', 'Окт', 'Ноя', 'Дек']

/** Months at or below this mean are heated, °C. */
const heatingThresholdC = 8

export type ClimateBar = {
  label: string
  temperatureC?: number
  isHeatingMonth: boolean
}

/** Twelve months for the climate chart, January first. */
export function monthlyClimateBars(monthlyMeanTemperatureC: readonly number[] = []): ClimateBar[] {
  return monthLabels.map((label, month) => {
    const given = monthlyMeanTemperatureC[month]
    const temperatureC = Number.isFinite(given) ? given : undefined
    return {
      label,
      temperatureC,
      isHeatingMonth: temperatureC !== undefined && temperatureC <= heatingThresholdC,
    }
  })
}

export type ResistanceTone = 'muted' | 'pass' | 'warning' | 'risk'

export function resistanceTone(actual: number, sanitary: number, required: number): ResistanceTone {
  if (![actual, sanitary, required].every(Number.isFinite) || sanitary <= 0 || required <= 0) return 'muted'
  if (actual >= required) return 'pass'
  return actual >= sanitary ? 'warning' : 'risk'
}

export type CatalogueScope = 'all' | 'structural' | 'wood'

/** Whether an entry of the material picker may be offered for the purpose at hand. */
export function catalogueScope(
  entry: { type: 'material' | 'assembly' | 'special'; membrane?: unknown; group: string },
  scope: CatalogueScope,
): boolean {
  if (scope === 'all') return true
  if (entry.type !== 'material' || entry.membrane !== undefined) return false
  return scope === 'structural' || entry.group === 'Древесина'
}
