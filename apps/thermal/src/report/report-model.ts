import {
  buildEnvelopeProfile,
  defaultConstructionNames,
  type EnvelopeInput,
  type EnvelopeProfile,
  type EnvelopeResult,
  hasVentilatedGap,
  type LayerResult,
  type SurfaceCoefficients,
  surfaceCoefficients,
} from '@marlox/thermal-core'
import { formatFixed, missingValue } from '@marlox/ui'
import { type FuelEquivalents, fuelEquivalents } from '../results/fuel-equivalents.ts'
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
  condensationLabel: string
}

const dateFormat = new Intl.DateTimeFormat('ru-RU', { day: '2-digit', month: '2-digit', year: 'numeric' })

export function buildReportModel(
  input: EnvelopeInput,
  result: EnvelopeResult,
  woodSpecies: WoodSpecies = 'birch',
): ReportModel {
  const profile = buildEnvelopeProfile(input, result)
  return {
    input,
    result,
    surface: surfaceCoefficients(input.kind, hasVentilatedGap(input)),
    profile,
    fuel: fuelEquivalents(result.totalSeasonalEnergyKwh, woodSpecies),
    woodSpecies,
    date: dateFormat.format(new Date(result.calculatedAt)),
    typeLabel: defaultConstructionNames[input.kind],
    condensationLabel: profile.hasMoisture
      ? `При ${formatFixed(input.outsideTemperatureC, 0)} °C: ${result.condensationRisk ? 'риск конденсации' : 'риск не выявлен'}`
      : 'Недостаточно данных',
  }
}

export function placeText({ climate }: EnvelopeInput): string {
  return [climate.locality, climate.region].filter(Boolean).join(', ') || missingValue
}

/** Relative humidity at a layer's outer face, %. */
export function outerFaceHumidity(layer: LayerResult | undefined): number | undefined {
  const { vaporPressureOutsidePa: vapor, saturationPressureOutsidePa: saturation } = layer ?? {}
  return vapor === undefined || !saturation ? undefined : Math.min(100, (100 * vapor) / saturation)
}
