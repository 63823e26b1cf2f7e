import { OWN_CLIMATE_SOURCE } from '@marlox/climate-selector'
import type { EnvelopeClimate } from '@marlox/thermal-core'

/** A climate of the user's own that starts from the design values of another. */
export function ownClimate({
  country,
  coldFiveDayC,
  heatingPeriodDays,
  heatingPeriodMeanC,
  coldMonthHumidityPct,
}: EnvelopeClimate): EnvelopeClimate {
  return {
    locality: 'Свой населённый пункт',
    region: 'Россия',
    ...(country !== undefined && { country }),
    source: OWN_CLIMATE_SOURCE,
    manual: true,
    coldFiveDayC,
    heatingPeriodDays,
    heatingPeriodMeanC,
    coldMonthHumidityPct,
  }
}

export type MonthlyField = 'monthlyMeanTemperatureC' | 'monthlyVaporPressureHpa'

/** Sets one month's value. The months that were never given stay empty. */
export function withMonthlyValue(
  climate: EnvelopeClimate,
  field: MonthlyField,
  month: number,
  value: number,
): EnvelopeClimate {
  const months = climate[field] ?? Array<number>(12).fill(Number.NaN)
  return { ...climate, [field]: months.with(month, value), manual: true, source: OWN_CLIMATE_SOURCE }
}
