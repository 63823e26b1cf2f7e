import {
  buildEnvelopeProfile,
  DEFAULT_CONSTRUCTION_NAMES,
  type EnvelopeInput,
  type EnvelopeProfile,
  type EnvelopeResult,
  hasVentilatedGap,
  type LayerResult,
  type SurfaceCoefficients,
  shownLayer,
  surfaceCoefficients,
} from '@marlox/thermal-core'
import { MISSING_VALUE } from '@marlox/ui'
import { type FuelEquivalents, fuelEquivalents } from '../results/fuel-equivalents.ts'
import { type MoistureVerdict, moistureVerdict } from '../results/moisture-verdict.ts'
import { innerSurfaceCheck } from '../results/surface-condensation.ts'
import type { WoodSpecies } from '../texts/wood-species.ts'

/** What the sheets show, gathered once for a report. */
export interface ReportModel {
  input: EnvelopeInput
  result: EnvelopeResult
  surface: SurfaceCoefficients
  profile: EnvelopeProfile
  fuel: FuelEquivalents
  woodSpecies: WoodSpecies
  /** The day of the calculation. */
  date: string
  typeLabel: string
  /** What the screen says of the moisture. */
  moisture: MoistureVerdict
}

export const TONE_STYLES = { pass: 'green', warning: 'amber', risk: 'red', muted: 'muted' } as const

const dateFormat = new Intl.DateTimeFormat('ru-RU', { day: '2-digit', month: '2-digit', year: 'numeric' })

export function buildReportModel(
  given: EnvelopeInput,
  result: EnvelopeResult,
  woodSpecies: WoodSpecies = 'birch',
): ReportModel {
  const input = { ...given, layers: given.layers.map(shownLayer) }
  const profile = buildEnvelopeProfile(input, result)
  const surface = innerSurfaceCheck(input, result)
  return {
    input,
    result,
    surface: surfaceCoefficients(input.kind, hasVentilatedGap(input)),
    profile,
    fuel: fuelEquivalents(result.totalSeasonalEnergyKwh, woodSpecies),
    woodSpecies,
    date: dateFormat.format(new Date(result.calculatedAt)),
    typeLabel: DEFAULT_CONSTRUCTION_NAMES[input.kind],
    moisture: moistureVerdict({ ...input, ...result, hasMoisture: profile.hasMoisture, surface }),
  }
}

export function placeText({ climate }: EnvelopeInput): string {
  return [climate.locality, climate.region].filter(Boolean).join(', ') || MISSING_VALUE
}

/** Relative humidity at a layer's outer face, %. */
export function outerFaceHumidity(layer: LayerResult | undefined): number | undefined {
  const { vaporPressureOutsidePa: vapor, saturationPressureOutsidePa: saturation } = layer ?? {}
  return vapor === undefined || !saturation ? undefined : Math.min(100, (100 * vapor) / saturation)
}
