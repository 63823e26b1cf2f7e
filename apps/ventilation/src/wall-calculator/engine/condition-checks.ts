import {
  airDiagnostics,
  type EnvelopeDiagnostic,
  type EnvelopeInput,
  inputDiagnostics,
} from '@marlox/thermal-core'

/** What a month's mean can be. */
export const MONTHLY_LIMITS = {
  monthlyMeanTemperatureC: { min: -65, max: 45 },
  monthlyVaporPressureHpa: { min: 0, max: Number.POSITIVE_INFINITY },
} as const

/** Air, climate and area without which there is no verdict. An impossible value is as good as an empty one. */
export function conditionDiagnostics(input: EnvelopeInput): EnvelopeDiagnostic[] {
  // Without an area only the totals are missing, and what a layer lacks is told with the layer.
  const areaM2 = Number.isNaN(input.areaM2) ? undefined : input.areaM2
  return [...airDiagnostics(input), ...inputDiagnostics({ ...input, areaM2, layers: [] })]
}
