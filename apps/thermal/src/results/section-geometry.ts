import type { EnvelopeLayer } from '@marlox/thermal-core'
import { nonNegativeOrNone } from './non-negative.ts'

/** An enabled layer's stretch of the section, in parts of the whole thickness from the inner surface. */
interface LayerStretch {
  layer: EnvelopeLayer
  /** Its place among all layers, from 0. */
  position: number
  from: number
  /** Nothing for a film. */
  share: number
}

export function layerStretches(layers: EnvelopeLayer[]): LayerStretch[] {
  const shown = layers
    .map((layer, position) => ({ layer, position, thickness: nonNegativeOrNone(layer.thicknessMm) ?? 0 }))
    .filter(({ layer }) => layer.enabled)
  const total = shown.reduce((sum, { thickness }) => sum + thickness, 0) || 1
  let before = 0
  return shown.map(({ layer, position, thickness }) => {
    const from = before / total
    before += thickness
    return { layer, position, from, share: thickness / total }
  })
}

const TOP_HUMIDITY_PCT = 120

/** How far a humidity stands below the top of its scale, in parts of the scale's height. */
export function humidityDepth(humidityPct: number): number {
  return 1 - Math.min(TOP_HUMIDITY_PCT, Math.max(0, humidityPct)) / TOP_HUMIDITY_PCT
}
