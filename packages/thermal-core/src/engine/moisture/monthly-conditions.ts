import type { EnvelopeInput, EnvelopeLayer, EnvelopeResult } from '../../types.ts'
import { isAmount } from '../input-checks.ts'
import { type LayerResistances, layerResistances } from '../layers/layer-resistances.ts'
import { cappedVaporPressure, saturationPressure } from '../vapor.ts'

/** Hours of a mean month. A flow in mg/(m²·h) times this over 10⁶ gives kg/m² a month. */
export const HOURS_PER_MONTH = 730.5

/** A layer on the room side of the first ventilated gap. */
export type CalculatedLayer = {
  layer: EnvelopeLayer
  thermalResistance?: number
  vaporResistance?: number
  /** Per area, kg/m². */
  mass?: number
}

/** The year that the moisture models run through; lists hold twelve months, January first. */
export type MonthlyConditions = {
  insideC: number
  insidePa: number
  /** Limited to saturation at the month's temperature. */
  outsidePa: number[]
  /** Numbers of the months, from 1, whose given vapour pressure was above saturation. */
  saturatedMonths: number[]
  outsideC: readonly number[]
  /** Of each layer, m²·h·Pa/mg. */
  vaporResistances: number[]
  totalVapor: number
  resistances: LayerResistances[]
}

/** Nothing when the climate or the layers lack data that a moisture model needs. */
export function monthlyConditions(
  input: EnvelopeInput,
  layers: readonly CalculatedLayer[],
  total: number | undefined,
  insideR: number,
): MonthlyConditions | undefined {
  const { insideTemperatureC: insideC, kind, operationCondition, climate } = input
  const { monthlyMeanTemperatureC: outsideC = [], monthlyVaporPressureHpa: givenHpa = [] } = climate
  const insidePa = (saturationPressure(insideC) * input.insideHumidityPct) / 100
  const vaporResistances = layers.map(layer => layer.vaporResistance).filter(isAmount)
  const totalVapor = vaporResistances.reduce((sum, value) => sum + value, 0)
  if (!total || !Number.isFinite(insidePa) || vaporResistances.length < layers.length || !(totalVapor > 0))
    return undefined
  if (outsideC.length !== 12 || !outsideC.every(value => Number.isFinite(saturationPressure(value))))
    return undefined
  if (givenHpa.length !== 12 || !givenHpa.every(isAmount)) return undefined

  const outsidePa = outsideC.map((value, month) => cappedVaporPressure(value, 100 * givenHpa[month]!))
  const saturatedMonths = outsidePa.flatMap((value, month) =>
    100 * givenHpa[month]! - value > 1e-9 ? [month + 1] : [],
  )
  const ofLayers = layers.reduce((sum, layer) => sum + (layer.thermalResistance ?? 0), 0)
  const outsideR = total - insideR - ofLayers
  const resistances = outsideC
    .map(value => layerResistances(layers, kind, insideC, value, insideR, outsideR, operationCondition))
    .filter(month => month !== undefined)
  if (resistances.length < 12) return undefined
  return {
    insideC,
    insidePa,
    outsidePa,
    saturatedMonths,
    outsideC,
    vaporResistances,
    totalVapor,
    resistances,
  }
}

/** The layers that a result calculated, with the values that it found for them. */
export function calculatedLayers(input: EnvelopeInput, result: EnvelopeResult): CalculatedLayer[] {
  const enabled = new Map(input.layers.filter(layer => layer.enabled).map(layer => [layer.id, layer]))
  return result.layers.flatMap(found => {
    const layer = enabled.get(found.layerId)
    if (!layer || found.excludedFromThermalCalculation) return []
    const { thermalResistance, vaporResistance, massPerAreaKgM2: mass } = found
    return [{ layer, thermalResistance, vaporResistance, mass }]
  })
}
