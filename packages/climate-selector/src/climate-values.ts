import type { SectionValue } from './reference-types.ts'
import type { ClimateProfile } from './types.ts'

/** The design values of a climate as the reference lists them. */
export function climateValues(profile: ClimateProfile): SectionValue[] {
  return [
    { label: 'Холодная пятидневка · 0,92', value: profile.coldFiveDayC, unit: '°C' },
    { label: 'Отопительный период ≤ +8 °C', value: profile.heatingPeriodDays, unit: 'сут' },
    { label: 'Средняя за отопительный период', value: profile.heatingPeriodMeanC, unit: '°C' },
    { label: 'Влажность холодного месяца', value: profile.coldMonthHumidityPct, unit: '%' },
  ]
}
