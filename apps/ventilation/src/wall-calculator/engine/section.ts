import type { EnvelopeInput, SurfaceCoefficients } from '@marlox/thermal-core'
import { totalOf, type WorkingLayer } from './working-layers.ts'

/** The way of heat and vapour from the room to the outside air. */
export interface Section {
  /** Those that are not excluded. */
  layers: WorkingLayer[]
  insideR: number
  /** Both surfaces included. Absent, like the next, when a layer lacks its own. */
  thermalResistance?: number
  vaporResistance?: number
}

export function sectionOf(working: WorkingLayer[], { insideR, outsideR }: SurfaceCoefficients): Section {
  const layers = working.filter(layer => !layer.excluded)
  const layersR = totalOf(layers, 'thermalResistance')
  return {
    layers,
    insideR,
    thermalResistance: layersR === undefined ? undefined : insideR + outsideR + layersR,
    vaporResistance: totalOf(layers, 'vaporResistance'),
  }
}

/** Steady temperature behind the first `count` layers, °C. */
export function temperatureBehind(
  { layers, insideR, thermalResistance }: Section,
  count: number,
  air: Pick<EnvelopeInput, 'insideTemperatureC' | 'outsideTemperatureC'>,
): number | undefined {
  if (!thermalResistance) return undefined
  const passed = insideR + totalOf(layers.slice(0, count), 'thermalResistance')!
  return (
    air.insideTemperatureC - ((air.insideTemperatureC - air.outsideTemperatureC) * passed) / thermalResistance
  )
}

/** Vapour resistance of the first `count` layers, where the section has one to share out. */
export function vaporResistanceBehind(
  { layers, vaporResistance }: Section,
  count: number,
): number | undefined {
  return vaporResistance !== undefined && vaporResistance > 0
    ? totalOf(layers.slice(0, count), 'vaporResistance')
    : undefined
}
