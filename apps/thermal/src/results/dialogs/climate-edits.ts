import { isOwnClimate, OWN_CLIMATE_SOURCE } from '@marlox/climate-selector'
import type { EnvelopeClimate, EnvelopeInput } from '@marlox/thermal-core'
import { isEnteredClimate, typedExtent, withClimateConditions } from '../../model/outside-conditions.ts'

/** Takes up the user's own climate: what was typed before, or a new one that starts from the design values in sight. */
export function withOwnClimate(input: EnvelopeInput): EnvelopeInput {
  const { climate, otherClimate } = input
  if (isEnteredClimate(climate)) return input
  const isTypedBefore = otherClimate && typedExtent(otherClimate.climate) > typedExtent(climate)
  const { climate: start, outsideTemperatureC, outsideHumidityPct } = isTypedBefore ? otherClimate : input
  return withClimateConditions(input, {
    climate: isEnteredClimate(start) ? start : ownClimateFrom(start),
    outsideTemperatureC,
    outsideHumidityPct,
  })
}

function ownClimateFrom(climate: EnvelopeClimate): EnvelopeClimate {
  const { country, manual, coldFiveDayC, heatingPeriodDays, heatingPeriodMeanC } = climate
  const { monthlyMeanTemperatureC, monthlyVaporPressureHpa } = climate
  return {
    locality: 'Свой населённый пункт',
    region: 'Россия',
    ...(country !== undefined && { country }),
    source: OWN_CLIMATE_SOURCE,
    // Until the user gives a value it is nothing to keep.
    ...(manual && { manual }),
    coldFiveDayC,
    heatingPeriodDays,
    heatingPeriodMeanC,
    // No field asks for it: that of the place would pass for the user's.
    coldMonthHumidityPct: Number.NaN,
    ...(isOwnClimate(climate) && { monthlyMeanTemperatureC, monthlyVaporPressureHpa }),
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

/** Whether two climates differ at most in the mark that the user changed them. */
export function hasValuesOf(climate: EnvelopeClimate, other: EnvelopeClimate): boolean {
  const valuesOf = ({ manual: _, source: __, ...values }: EnvelopeClimate) => JSON.stringify(values)
  return valuesOf(climate) === valuesOf(other)
}
