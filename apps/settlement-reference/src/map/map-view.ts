import { mapProjection } from '@marlox/reference-assets/map-plane'
import type { ViewTransform } from './map-renderer.ts'

/** What the user sees of the map: a zoom factor and the point of the map plane in the middle, whatever the map's size. */
export interface MapView extends Position {
  zoom: number
}

export interface Position {
  x: number
  y: number
}

export interface Size {
  width: number
  height: number
}

export const WHOLE_MAP: MapView = { zoom: 1, x: 57, y: -61 }

const LEAST_ZOOM = 0.6
const GREATEST_ZOOM = 60
const SETTLEMENT_ZOOM = 4

/** CSS pixels per unit of the map plane at zoom 1, at which the whole country fits. */
function baseScale({ width, height }: Size): number {
  return Math.min(width / 96, height / 46)
}

export function viewTransform(view: MapView, size: Size): ViewTransform {
  const s = baseScale(size) * view.zoom
  return { s, x: size.width / 2 - view.x * s, y: size.height / 2 - view.y * s }
}

/** The map drawn along by so many CSS pixels. */
export function moved(view: MapView, by: Position, size: Size): MapView {
  const s = baseScale(size) * view.zoom
  return { ...view, x: view.x - by.x / s, y: view.y - by.y / s }
}

/** Zooms so that a point, given from the top left corner, stays where it is; by default the middle. */
export function zoomAt(
  view: MapView,
  factor: number,
  size: Size,
  point = { x: size.width / 2, y: size.height / 2 },
): MapView {
  const zoom = Math.min(GREATEST_ZOOM, Math.max(LEAST_ZOOM, view.zoom * factor))
  const fromMiddle = { x: point.x - size.width / 2, y: point.y - size.height / 2 }
  const drawnToMiddle = moved(view, { x: -fromMiddle.x, y: -fromMiddle.y }, size)
  return moved({ ...drawnToMiddle, zoom }, fromMiddle, size)
}

/** A close view with a place in its middle. */
export function viewAround(latitude: number, longitude: number): MapView {
  const [x, y] = mapProjection(longitude, latitude)
  return { zoom: SETTLEMENT_ZOOM, x, y }
}
