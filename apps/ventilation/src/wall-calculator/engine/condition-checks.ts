import { OWN_CLIMATE_SOURCE } from '@marlox/climate-selector'
import {
  airDiagnostics,
  type EnvelopeDiagnostic,
  type EnvelopeInput,
  inputDiagnostics,
} from '@marlox/thermal-core'

/** °C. Beyond them all figures still come out, but say nothing of a heated building. */
export const TEMPERATURE_LIMITS = {
  insideTemperatureC: { min: 0, max: 100 },
  outsideTemperatureC: { min: -90, max: 60 },
  heatingPeriodMeanC: { min: -90, max: 10 },
} as const

/** What a month's mean can be. */
export const MONTHLY_LIMITS = {
  monthlyMeanTemperatureC: { min: -65, max: 45 },
  monthlyVaporPressureHpa: { min: 0, max: Number.POSITIVE_INFINITY },
} as const

/**
 * The cold that the sanitary requirement is set for. A climate of the user's has its own only in the outside air, also
 * once the search for a place is back and the mark of the entry by hand is gone.
 */
export function designColdC({ climate, outsideTemperatureC }: EnvelopeInput): number {
  const isOwn = climate.manual || climate.source === OWN_CLIMATE_SOURCE
  return isOwn ? outsideTemperatureC : climate.coldFiveDayC
}

/** Air, climate and area without which there is no verdict. An impossible value is as good as an empty one. */
export function conditionDiagnostics(input: EnvelopeInput): EnvelopeDiagnostic[] {
  const { insideTemperatureC, climate, areaM2 } = input
  const possible = (name: keyof typeof TEMPERATURE_LIMITS, value: number) => {
    const { min, max } = TEMPERATURE_LIMITS[name]
    return value >= min && value <= max ? value : Number.NaN
  }
  const isHeated = insideTemperatureC > designColdC(input)
  const checked: EnvelopeInput = {
    ...input,
    insideTemperatureC: isHeated ? possible('insideTemperatureC', insideTemperatureC) : Number.NaN,
    outsideTemperatureC: possible('outsideTemperatureC', input.outsideTemperatureC),
    climate: {
      ...climate,
      heatingPeriodMeanC: possible('heatingPeriodMeanC', climate.heatingPeriodMeanC),
    },
    // Without an area only the totals are missing.
    areaM2: Number.isNaN(areaM2) ? undefined : areaM2,
  }
  return [...airDiagnostics(checked), ...inputDiagnostics({ ...checked, layers: [] })]
}
