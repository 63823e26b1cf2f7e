import { isOwnClimate, OWN_CLIMATE_SOURCE } from '@marlox/climate-selector'
import type { EnvelopeClimate, EnvelopeInput } from '@marlox/thermal-core'
import { isEnteredClimate, withClimateConditions } from '../../model/outside-conditions.ts'

/** Takes up the user's own climate: the one given before, or a new one that starts from the design values in sight. */
export function withOwnClimate(input: EnvelopeInput): EnvelopeInput {
  const { climate, otherClimate } = input
  if (isEnteredClimate(climate)) return input
  if (otherClimate && isEnteredClimate(otherClimate.climate))
    return withClimateConditions(input, otherClimate)
  // Months that the user has typed over those of a place outlast a look at another.
  const isTypedBefore = !isOwnClimate(climate) && otherClimate && isOwnClimate(otherClimate.climate)
  const start = isTypedBefore ? otherClimate : input
  const { outsideTemperatureC, outsideHumidityPct } = start
  return withClimateConditions(input, {
    climate: ownClimateFrom(start.climate),
    outsideTemperatureC,
    outsideHumidityPct,
  })
}

function ownClimateFrom(climate: EnvelopeClimate): EnvelopeClimate {
  const { country, coldFiveDayC, heatingPeriodDays, heatingPeriodMeanC } = climate
  const { monthlyMeanTemperatureC, monthlyVaporPressureHpa } = climate
  return {
    locality: 'Свой населённый пункт',
    region: 'Россия',
    ...(country !== undefined && { country }),
    source: OWN_CLIMATE_SOURCE,
    manual: true,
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
