import type { EnvelopeLayer } from '@marlox/thermal-core'
import { type HatchPattern, hatchPatternOf } from '../../library/hatch-pattern.ts'
import { layerColorAt } from '../../texts/layer-kinds.ts'
import { humidityDepth, layerStretches } from '../section-geometry.ts'
import { DIAGRAM_PLOT_BOX } from './diagram-geometry.ts'

const { x: left, y: top, width, height } = DIAGRAM_PLOT_BOX

/** Gives the y of a temperature. The air on both sides keeps 5 °C of room above and below. */
export function temperatureScale(insideC: number, outsideC: number): (temperatureC: number) => number {
  const known = [insideC, outsideC].map(value => (Number.isFinite(value) ? value : 0))
  const topC = Math.max(...known) + 5
  const bottomC = Math.min(...known) - 5
  return temperatureC => 65 + ((topC - temperatureC) / (topC - bottomC)) * 196
}

export function humidityY(humidityPct: number): number {
  return top + humidityDepth(humidityPct) * height
}

/** The line of 100 % humidity. */
export const saturationY = humidityY(100)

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
  return layerStretches(layers).map(({ layer, position, from, share }) => ({
    layer,
    number: position + 1,
    x: left + from * width,
    width: share * width,
    color: layerColorAt(position),
    pattern: hatchPatternOf(layer),
  }))
}

/** Neighbouring markers stand at two heights, so they clear each other at less than their width. */
const MARKER_PITCH = 20
const MARKER_REACH = 18
const MARKER_RANGE = { from: 12, to: 788 }

export interface MarkerPlace {
  center: number
  /** The stretch where it takes the pointer: at most half the way to the next markers. */
  reach: { x: number; width: number }
}

/** Each marker stands under its band; those of thin neighbours step apart to both sides. */
export function markerPlaces(bands: LayerBand[]): MarkerPlace[] {
  const { from, to } = MARKER_RANGE
  const pitch = Math.min(MARKER_PITCH, (to - from) / bands.length)
  const last = bands.length - 1
  const wanted = bands.map(({ x, width }) => x + width / 2)
  const centers = wanted.map((_, index) => {
    const pushed = wanted.map((center, other) => center + (index - other) * pitch)
    const spread = (Math.max(...pushed.slice(0, index + 1)) + Math.min(...pushed.slice(index))) / 2
    return Math.min(to - (last - index) * pitch, Math.max(from + index * pitch, spread))
  })
  return centers.map((center, index) => {
    const reach = (neighbour = Number.POSITIVE_INFINITY) =>
      Math.min(MARKER_REACH, Math.abs(neighbour - center) / 2)
    const before = reach(centers[index - 1])
    return { center, reach: { x: center - before, width: before + reach(centers[index + 1]) } }
  })
}
