import type { EnvelopeLayer } from '@marlox/thermal-core'
import { type HatchPattern, hatchPatternOf } from '../../library/hatch-pattern.ts'
import { DIAGRAM_PLOT_BOX } from '../../model/diagram-geometry.ts'
import { nonNegativeOrNone } from '../../model/non-negative.ts'
import { layerColorAt } from '../../texts/layer-kinds.ts'

const { x: left, y: top, width, height } = DIAGRAM_PLOT_BOX

/** Gives the y of a temperature. The air on both sides keeps 5 °C of room above and below. */
export function temperatureScale(insideC: number, outsideC: number): (temperatureC: number) => number {
  const known = [insideC, outsideC].map(value => (Number.isFinite(value) ? value : 0))
  const topC = Math.max(...known) + 5
  const bottomC = Math.min(...known) - 5
  return temperatureC => 65 + ((topC - temperatureC) / (topC - bottomC)) * 196
}

const topHumidityPct = 120

export function humidityY(humidityPct: number): number {
  const shown = Math.min(topHumidityPct, Math.max(0, humidityPct))
  return top + ((topHumidityPct - shown) / topHumidityPct) * height
}

export function pressureY(pressurePa: number, maximumPa: number): number {
  return top + (1 - pressurePa / maximumPa) * height
}

export function distanceX(distanceMm: number, totalThicknessMm: number): number {
  return left + (distanceMm / (totalThicknessMm || 1)) * width
}

/** A layer as the diagram shows it. */
export interface LayerBand {
  layer: EnvelopeLayer
  /** Its place in the whole construction, from 1. */
  number: number
  x: number
  width: number
  color: string
  pattern: HatchPattern
}

/** The enabled layers side by side, each as wide as its share of the thickness. */
export function layerBands(layers: EnvelopeLayer[]): LayerBand[] {
  const shown = layers
    .map((layer, position) => ({
      layer,
      position,
      thickness: nonNegativeOrNone(layer.thicknessMm) ?? 0,
    }))
    .filter(({ layer }) => layer.enabled)
  const total = shown.reduce((sum, { thickness }) => sum + thickness, 0)
  let before = 0
  return shown.map(({ layer, position, thickness }) => {
    const x = distanceX(before, total)
    before += thickness
    return {
      layer,
      number: position + 1,
      x,
      width: distanceX(before, total) - x,
      color: layerColorAt(position),
      pattern: hatchPatternOf(layer),
    }
  })
}
