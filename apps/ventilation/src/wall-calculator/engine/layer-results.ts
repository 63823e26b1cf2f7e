/*
 * Puts together the figures reported for each layer: its own properties, then the temperature and
 * vapour pressure at its faces. Temperature falls in proportion to the thermal resistance passed,
 * and vapour pressure to the vapour resistance passed. Where the pressure exceeds what saturated
 * air can hold, the face is at risk. The surface towards the room is judged apart, from the
 * results already made.
 */
import type { EnvelopeInput, LayerResult } from '@marlox/thermal-core'
import { airVaporPressure, wallSaturationPressure } from './saturation-pressure.ts'
import { type Section, temperatureBehind, vaporResistanceBehind } from './section.ts'
import type { WorkingLayer } from './working-layers.ts'

/**
 * `index` counts in `working` but is used on the section's layers, which leave out the excluded
 * ones. That works because excluded layers all come last; one in the middle would shift the faces
 * of those after it.
 */
export function layerResults(input: EnvelopeInput, working: WorkingLayer[], section: Section): LayerResult[] {
  return working.map(({ layer, excluded, ...properties }, index) => ({
    layerId: layer.id,
    name: layer.name,
    thicknessMm: layer.thicknessMm,
    ...properties,
    ...(excluded ? { condensationRisk: false } : faces(input, section, index)),
    excludedFromThermalCalculation: excluded,
  }))
}

/** What the room's air brings to the inner surface and what that can hold, Pa, where it has a temperature. */
export function innerSurface(input: EnvelopeInput, [innermost]: LayerResult[]) {
  // Covers both an empty list and a section whose total resistance is unknown.
  if (innermost?.temperatureInsideC === undefined) return undefined
  const vaporPa = airVaporPressure(input.insideTemperatureC, input.insideHumidityPct)
  const saturationPa = wallSaturationPressure(innermost.temperatureInsideC)
  // Air at 20 °C and 55 % brings about 1283 Pa; a surface at 10 °C holds about 1226 Pa, so it is
  // wet.
  return { vaporPa, saturationPa, isWet: vaporPa > saturationPa }
}

/** The state of a layer's faces in the design air. The surfaces offer vapour no resistance. */
function faces(input: EnvelopeInput, section: Section, index: number) {
  const insidePa = airVaporPressure(input.insideTemperatureC, input.insideHumidityPct)
  const outsidePa = airVaporPressure(input.outsideTemperatureC, input.outsideHumidityPct)
  const passed = vaporResistanceBehind(section, index + 1)
  const temperatureOutsideC = temperatureBehind(section, index + 1, input)
  // With 1283 Pa inside, 300 Pa outside and 2 of 5 units passed, 1283 − 983 · 2 / 5 leaves about
  // 890 Pa. `passed` is defined only when the section's total is above zero, so the division is
  // sound.
  const vaporPa =
    passed === undefined ? undefined : insidePa - ((insidePa - outsidePa) * passed) / section.vaporResistance!
  const saturationPa =
    temperatureOutsideC === undefined ? undefined : wallSaturationPressure(temperatureOutsideC)
  return {
    temperatureInsideC: temperatureBehind(section, index, input),
    temperatureOutsideC,
    vaporPressureOutsidePa: vaporPa,
    saturationPressureOutsidePa: saturationPa,
    condensationRisk: vaporPa !== undefined && saturationPa !== undefined && vaporPa > saturationPa,
  }
}
