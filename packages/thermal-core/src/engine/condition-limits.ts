import type { EnvelopeInput } from '../types.ts'

/**
 * What a heated building and its climate can have. Beyond it all figures still come out, and a construction that fails
 * passes for a sound one.
 */
export const CONDITION_LIMITS = {
  insideTemperatureC: { min: 0, max: 100 },
  outsideTemperatureC: { min: -90, max: 60 },
  coldFiveDayC: { min: -90, max: 10 },
  heatingPeriodMeanC: { min: -90, max: 10 },
  heatingPeriodDays: { min: 0, max: 366 },
} as const

export type LimitedCondition = keyof typeof CONDITION_LIMITS

/** The conditions that are outside their limits, or empty. */
export function impossibleConditions(input: EnvelopeInput): ReadonlySet<LimitedCondition> {
  const { insideTemperatureC, outsideTemperatureC, climate } = input
  const { coldFiveDayC, heatingPeriodMeanC, heatingPeriodDays } = climate
  const values = {
    insideTemperatureC,
    outsideTemperatureC,
    coldFiveDayC,
    heatingPeriodMeanC,
    heatingPeriodDays,
  }
  const conditions = Object.keys(values) as LimitedCondition[]
  return new Set(
    conditions.filter(condition => {
      const { min, max } = CONDITION_LIMITS[condition]
      const isPossible = values[condition] >= min && values[condition] <= max
      // A room that is no warmer than its winter is not heated.
      return !isPossible || (condition === 'insideTemperatureC' && insideTemperatureC <= coldFiveDayC)
    }),
  )
}
