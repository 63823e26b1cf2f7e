import { OWN_CLIMATE_SOURCE } from '@marlox/climate-selector'
import type { EnvelopeClimate, EnvelopeInput } from '@marlox/thermal-core'

const MANUAL_ORIGIN = { manual: true, source: OWN_CLIMATE_SOURCE } as const

export type MonthlySeries = 'monthlyMeanTemperatureC' | 'monthlyVaporPressureHpa'

export function withClimate(input: EnvelopeInput, patch: Partial<EnvelopeClimate>): EnvelopeInput {
  return { ...input, climate: { ...input.climate, ...patch } }
}

/** The monthly values belong to the place of the norm, and don't pass for the user's own. */
export function withManualClimate(input: EnvelopeInput): EnvelopeInput {
  const { monthlyMeanTemperatureC: _, monthlyVaporPressureHpa: __, ...climate } = input.climate
  return { ...input, climate: { ...climate, ...MANUAL_ORIGIN } }
}

export function withMonth(
  input: EnvelopeInput,
  series: MonthlySeries,
  month: number,
  value: number,
): EnvelopeInput {
  const months = input.climate[series] ?? new Array<number>(12).fill(Number.NaN)
  return withClimate(input, { ...MANUAL_ORIGIN, [series]: months.with(month, value) })
}
