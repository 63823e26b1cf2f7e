import { isOwnClimate } from '@marlox/climate-selector'
import { type EnvelopeInput, type EnvelopeLayer, isGapLayer, shownLayer } from '@marlox/thermal-core'
import { LAYER_KIND_LABELS } from './reference/layer-kinds.ts'
import { startingSecondMaterial } from './reference/second-material.ts'

/**
 * The construction with what the form shows of it, which alone is calculated and printed. The record keeps more: what
 * a layer or a climate was before may still stand in it.
 */
export function countedInput(input: EnvelopeInput): EnvelopeInput {
  return {
    ...input,
    climate: isOwnClimate(input.climate) ? countedOwnClimate(input) : input.climate,
    layers: input.layers.map(countedLayer),
  }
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
    monthlyMeanTemperatureC: givenMonths(monthlyMeanTemperatureC),
    monthlyVaporPressureHpa: givenMonths(monthlyVaporPressureHpa),
  }
}

/** Twelve emptied fields are none. */
function givenMonths(months?: readonly number[]): readonly number[] | undefined {
  return months?.every(Number.isNaN) ? undefined : months
}

export function countedLayer(layer: EnvelopeLayer): EnvelopeLayer {
  const { kind } = layer
  // A gap has no field for a name: the one in its record is that of the material before.
  if (isGapLayer(layer)) return { ...shownLayer(layer), name: LAYER_KIND_LABELS[kind] }
  return { ...startingSecondMaterial(kind), ...shownLayer(layer) }
}
