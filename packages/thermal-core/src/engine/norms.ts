import type { ConstructionKind, EnvelopeClimate, OperationCondition } from '../types.ts'

/** The operating conditions as the norm names them: a Latin B would be read as the Cyrillic В. */
export const CONDITION_LETTERS: Record<OperationCondition, string> = { A: 'А', B: 'Б' }

type ConstructionKindNorm = {
  /** α_int, W/(m²·°C) */
  insideHeatTransferCoefficient: number
  /** α_ext, W/(m²·°C) */
  outsideHeatTransferCoefficient: number
  /** n: position of the outer surface relative to the outside air. */
  positionCoefficient: number
  /** Δt_n, °C: normalised difference between the inside air and the inner surface. */
  deltaTn: number
  /** Constant term of the base requirement, m²·°C/W. */
  baseA: number
  /** Term of the base requirement per degree-day. */
  baseB: number
}

export type SurfaceCoefficients = ConstructionKindNorm & {
  insideR: number
  outsideR: number
  n: number
}

function kindNorm(
  insideHeatTransferCoefficient: number,
  outsideHeatTransferCoefficient: number,
  positionCoefficient: number,
  deltaTn: number,
  baseA: number,
  baseB: number,
): ConstructionKindNorm {
  return {
    insideHeatTransferCoefficient,
    outsideHeatTransferCoefficient,
    positionCoefficient,
    deltaTn,
    baseA,
    baseB,
  }
}

/** SP 50.13330.2024 for dwellings: α_int from table 4, α_ext from table 6, Δt_n from table 5. */
const constructionKindNorms: Readonly<Record<ConstructionKind, ConstructionKindNorm>> = {
  wall: kindNorm(8.7, 23, 1, 4, 1.4, 0.00035),
  roof: kindNorm(8.7, 23, 1, 3, 2.2, 0.0005),
  'attic-floor': kindNorm(8.7, 12, 0.9, 3, 1.9, 0.00045),
  'floor-over-passage': kindNorm(8.7, 23, 1, 2, 2.2, 0.0005),
  'floor-over-ventilated-basement': kindNorm(8.7, 17, 0.75, 2, 1.9, 0.00045),
  'floor-over-unheated-basement-openings': kindNorm(8.7, 12, 0.75, 2, 1.9, 0.00045),
  'floor-over-unheated-basement-closed': kindNorm(8.7, 6, 0.6, 2, 1.9, 0.00045),
}

/** α_ext of a wall that faces a ventilated gap. */
const VENTILATED_WALL_COEFFICIENT = 12

/** Heating degree-days, °C·day (SP 50.13330). */
export function degreeDays(
  insideTemperatureC: number,
  climate: Pick<EnvelopeClimate, 'heatingPeriodDays' | 'heatingPeriodMeanC'>,
): number | undefined {
  const { heatingPeriodDays, heatingPeriodMeanC } = climate
  if (![insideTemperatureC, heatingPeriodDays, heatingPeriodMeanC].every(Number.isFinite)) return undefined
  return Math.max(0, (insideTemperatureC - heatingPeriodMeanC) * heatingPeriodDays)
}

export function surfaceCoefficients(kind: ConstructionKind, ventilated = false): SurfaceCoefficients {
  if (!Object.hasOwn(constructionKindNorms, kind)) throw new Error('Неизвестный вид ограждения.')
  const norm = constructionKindNorms[kind]
  const outsideHeatTransferCoefficient =
    kind === 'wall' && ventilated ? VENTILATED_WALL_COEFFICIENT : norm.outsideHeatTransferCoefficient
  return {
    ...norm,
    outsideHeatTransferCoefficient,
    insideR: 1 / norm.insideHeatTransferCoefficient,
    outsideR: 1 / outsideHeatTransferCoefficient,
    n: norm.positionCoefficient,
  }
}

/**
 * Resistance of closed air layers without reflective foil, m²·°C/W (SP 50.13330, table Г.1): thickness in mm, then
 * heat flow upward or through a vertical layer with air above and below 0 °C, then downward with the same.
 */
const closedAirLayerTable = [
  [10, 0.13, 0.15, 0.14, 0.15],
  [20, 0.14, 0.15, 0.15, 0.19],
  [30, 0.14, 0.16, 0.16, 0.21],
  [50, 0.14, 0.17, 0.17, 0.22],
  [100, 0.15, 0.18, 0.18, 0.23],
  [150, 0.15, 0.18, 0.19, 0.24],
  [200, 0.15, 0.19, 0.19, 0.24],
  [300, 0.15, 0.19, 0.19, 0.24],
] as const

function heatFlowsDownward(kind: ConstructionKind, insideC: number, outsideC: number): boolean {
  if (kind === 'wall') return false
  const outsideIsAbove = kind === 'roof' || kind === 'attic-floor'
  return outsideIsAbove ? outsideC > insideC : insideC >= outsideC
}

/** The table covers layers of 10 to 300 mm. */
export function closedAirLayerResistance(
  thicknessMm: number,
  kind: ConstructionKind,
  airTemperatureC: number,
  insideC: number,
  outsideC: number,
): number | undefined {
  const above = closedAirLayerTable.findIndex(([thickness]) => thickness >= thicknessMm)
  if (above < 0 || thicknessMm < 10) return undefined
  const downward = heatFlowsDownward(kind, insideC, outsideC)
  const column = airTemperatureC < 0 ? (downward ? 4 : 2) : downward ? 3 : 1
  const upper = closedAirLayerTable[above]!
  const lower = closedAirLayerTable[above - 1]
  if (!lower) return upper[column]
  const share = (thicknessMm - lower[0]) / (upper[0] - lower[0])
  return lower[column] + (upper[column] - lower[column]) * share
}
