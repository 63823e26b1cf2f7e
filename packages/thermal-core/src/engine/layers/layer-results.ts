/*
 * Walks the layers from inside to outside and reports the temperature and vapour pressure at their
 * faces. Two running sums, of thermal and of vapour resistance, are shared by the closures that
 * turn them into a temperature and a pressure. The order of entries therefore matters, and
 * excluded layers leave both sums untouched.
 */
import type { EnvelopeInput, LayerResult } from '../../types.ts'
import type { SectionEntry } from '../section.ts'
import { peakSaturationRatio, saturationPressure } from '../vapor.ts'

/** Steady temperatures and vapour pressures at every layer face, for the design air. */
export function layerResults(
  input: EnvelopeInput,
  entries: SectionEntry[],
  insideR: number,
  total: number | undefined,
  insidePa: number,
  outsidePa: number,
): LayerResult[] {
  const { insideTemperatureC: insideC, outsideTemperatureC: outsideC } = input
  const calculated = entries.filter(entry => !entry.excluded)
  const totalVapor = calculated.reduce((sum, entry) => sum + (entry.vaporResistance ?? 0), 0)
  const airKnown = Number.isFinite(insidePa) && Number.isFinite(outsidePa)
  // One unknown vapour resistance makes the total too low, so no pressure is given at all. A total
  // of 0 is refused because it is a divisor.
  const vaporKnown =
    airKnown && totalVapor > 0 && calculated.every(entry => entry.vaporResistance !== undefined)

  // Temperature starts behind the inner surface resistance, whereas vapour pressure starts at that
  // of the inside air.
  let resistance = insideR
  let vapor = 0
  // Reads the sum at the moment of the call: from 20 to -10 °C, 1.5 out of a total of 3 gives 5
  // °C.
  const temperature = () =>
    total === undefined ? undefined : insideC - ((insideC - outsideC) * resistance) / total
  const pressure = () => (vaporKnown ? insidePa - ((insidePa - outsidePa) * vapor) / totalVapor : undefined)

  return entries.map(entry => {
    const { layer, excluded, ambientBoundary } = entry
    const common = {
      layerId: layer.id,
      name: layer.name,
      thicknessMm: layer.thicknessMm,
      massPerAreaKgM2: entry.mass,
      excludedFromThermalCalculation: excluded,
    }
    // Such a layer has outside air on both faces. This comes before the test for exclusion, which
    // would return no temperatures.
    if (ambientBoundary)
      return {
        ...common,
        temperatureInsideC: outsideC,
        temperatureOutsideC: outsideC,
        vaporPressureOutsidePa: Number.isFinite(outsidePa) ? outsidePa : undefined,
        saturationPressureOutsidePa: saturationPressure(outsideC),
        condensationRisk: false,
      }
    if (excluded) return { ...common, condensationRisk: false }

    // The inner face must be read before the sums grow, the outer face after.
    const temperatureInsideC = temperature()
    const vaporPressureInsidePa = pressure()
    resistance += entry.thermalResistance ?? 0
    vapor += entry.vaporResistance ?? 0
    const temperatureOutsideC = temperature()
    const vaporPressureOutsidePa = pressure()
    // The risk is judged by the peak ratio between both faces, not at the outer face alone. It is
    // also false when a temperature or pressure is unknown.
    return {
      ...common,
      thermalResistance: entry.thermalResistance,
      vaporResistance: entry.vaporResistance,
      temperatureInsideC,
      temperatureOutsideC,
      vaporPressureOutsidePa,
      saturationPressureOutsidePa:
        temperatureOutsideC === undefined ? undefined : saturationPressure(temperatureOutsideC),
      condensationRisk:
        temperatureInsideC !== undefined &&
        temperatureOutsideC !== undefined &&
        vaporPressureInsidePa !== undefined &&
        vaporPressureOutsidePa !== undefined &&
        peakSaturationRatio(
          temperatureInsideC,
          temperatureOutsideC,
          vaporPressureInsidePa,
          vaporPressureOutsidePa,
        ) > 1,
    }
  })
}
