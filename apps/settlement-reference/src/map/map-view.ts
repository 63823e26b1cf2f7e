import { mapProjection } from '@marlox/reference-assets/map-plane'
import type { ViewTransform } from './map-renderer.ts'

/** What the user sees of the map: a zoom factor and offsets in CSS pixels. */
export interface MapView {
  zoom: number
  panX: number
  panY: number
}

export interface Size {
  width: number
  height: number
}

export const WHOLE_MAP: MapView = { zoom: 1, panX: 0, panY: 0 }

const LEAST_ZOOM = 0.6
const GREATEST_ZOOM = 60
const SETTLEMENT_ZOOM = 4

/** The point of the map plane in the middle of the whole map. */
const CENTER = { x: 57, y: -61 }

/** CSS pixels per unit of the map plane at zoom 1, at which the whole country fits. */
function baseScale({ width, height }: Size): number {
  return Math.min(width / 96, height / 46)
}

export function viewTransform(view: MapView, size: Size): ViewTransform {
  const s = baseScale(size) * view.zoom
  return {
    s,
    x: size.width / 2 + view.panX - CENTER.x * s,
    y: size.height / 2 + view.panY - CENTER.y * s,
  }
}

/** Zooms so that a point, given from the top left corner, stays where it is; by default the middle. */
export function zoomAt(
  view: MapView,
  factor: number,
  size: Size,
  point = { x: size.width / 2, y: size.height / 2 },
): MapView {
  const zoom = Math.min(GREATEST_ZOOM, Math.max(LEAST_ZOOM, view.zoom * factor))
  const k = zoom / view.zoom
  const fromMiddle = { x: point.x - size.width / 2, y: point.y - size.height / 2 }
  return {
    zoom,
    panX: fromMiddle.x - (fromMiddle.x - view.panX) * k,
    panY: fromMiddle.y - (fromMiddle.y - view.panY) * k,
  }
}

/** A close view with a place in its middle. */
export function viewAround(latitude: number, longitude: number, size: Size): MapView {
  const s = baseScale(size) * SETTLEMENT_ZOOM
  const [x, y] = mapProjection(longitude, latitude)
  return { zoom: SETTLEMENT_ZOOM, panX: (CENTER.x - x) * s, panY: (CENTER.y - y) * s }
}
