import { OWN_CLIMATE_SOURCE } from '@marlox/climate-selector'
import type { EnvelopeClimate, EnvelopeInput } from '@marlox/thermal-core'

/**
 * The construction with what the form shows of it, which alone is calculated and printed. The record keeps more: what
 * a layer or a climate was before stays in it unseen.
 */
export function countedInput(input: EnvelopeInput): EnvelopeInput {
  return { ...input, climate: isOwnClimate(input.climate) ? countedOwnClimate(input) : input.climate }
}

export function isOwnClimate({ source }: EnvelopeClimate): boolean {
  return source === OWN_CLIMATE_SOURCE
}

/** Its winter is the outside air, for the form asks for no other. */
function countedOwnClimate({ climate, outsideTemperatureC, outsideHumidityPct }: EnvelopeInput) {
  const { locality, source, heatingPeriodDays, heatingPeriodMeanC } = climate
  const { monthlyMeanTemperatureC, monthlyVaporPressureHpa } = climate
  return {
    locality,
    region: '',
    source,
    manual: true,
    coldFiveDayC: outsideTemperatureC,
    coldMonthHumidityPct: outsideHumidityPct,
    heatingPeriodDays,
    heatingPeriodMeanC,
    monthlyMeanTemperatureC,
    monthlyVaporPressureHpa,
  }
}
