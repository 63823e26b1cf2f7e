import { clamp } from '@marlox/ventilation-core'
import type { ScreenPoint } from './projector.ts'

/** Its border belongs to it. */
export interface ScreenRect {
  left: number
  top: number
  right: number
  bottom: number
}

/** A pointer that has travelled no farther than this has stood still. */
export const CLICK_SLACK_PX = 4

/** What lies this near to the pointer may be meant. */
export const REACH_PX = 14

export function pixelsBetween(a: ScreenPoint, b: ScreenPoint): number {
  return Math.sqrt((a.x - b.x) ** 2 + (a.y - b.y) ** 2)
}

export function pixelsToSegment(point: ScreenPoint, a: ScreenPoint, b: ScreenPoint): number {
  const dx = b.x - a.x
  const dy = b.y - a.y
  const ratio = clamp(((point.x - a.x) * dx + (point.y - a.y) * dy) / (dx * dx + dy * dy || 1), 0, 1)
  return pixelsBetween(point, { x: a.x + dx * ratio, y: a.y + dy * ratio })
}

export function boundingRect(points: readonly ScreenPoint[]): ScreenRect {
  const xs = points.map(({ x }) => x)
  const ys = points.map(({ y }) => y)
  return { left: Math.min(...xs), top: Math.min(...ys), right: Math.max(...xs), bottom: Math.max(...ys) }
}

export function pointInRect({ x, y }: ScreenPoint, rect: ScreenRect, marginPx = 0): boolean {
  return (
    x >= rect.left - marginPx &&
    x <= rect.right + marginPx &&
    y >= rect.top - marginPx &&
    y <= rect.bottom + marginPx
  )
}

function rectsOverlap(a: ScreenRect, b: ScreenRect): boolean {
  return a.left <= b.right && b.left <= a.right && a.top <= b.bottom && b.top <= a.bottom
}

export function rectCorners({ left, top, right, bottom }: ScreenRect): ScreenPoint[] {
  return [
    { x: left, y: top },
    { x: right, y: top },
    { x: right, y: bottom },
    { x: left, y: bottom },
  ]
}

/** They meet unless their bounds are apart or the whole rectangle lies on one side of the segment's line. */
function segmentIntersectsRect(a: ScreenPoint, b: ScreenPoint, rect: ScreenRect): boolean {
  if (!rectsOverlap(boundingRect([a, b]), rect)) return false
  const sides = rectCorners(rect).map(({ x, y }) => (b.x - a.x) * (y - a.y) - (b.y - a.y) * (x - a.x))
  return Math.min(...sides) <= 0 && Math.max(...sides) >= 0
}

/** Evenly spread over the part of a segment that lies within a rectangle, which it must touch. */
export function placesInRect(a: ScreenPoint, b: ScreenPoint, rect: ScreenRect): ScreenPoint[] {
  const spans = [
    [a.x, b.x, rect.left, rect.right],
    [a.y, b.y, rect.top, rect.bottom],
  ] as const
  const crossings = spans
    .filter(([start, end]) => start !== end)
    .map(([start, end, ...sides]) => sides.map(side => (side - start) / (end - start)))
  const first = Math.max(0, ...crossings.map(ratios => Math.min(...ratios)))
  const last = Math.min(1, ...crossings.map(ratios => Math.max(...ratios)))
  return [0, 0.25, 0.5, 0.75, 1].map(share => {
    const ratio = first + (last - first) * share
    return { x: a.x + (b.x - a.x) * ratio, y: a.y + (b.y - a.y) * ratio }
  })
}

/** By the even–odd rule. */
function pointInPolygon({ x, y }: ScreenPoint, polygon: readonly ScreenPoint[]): boolean {
  let inside = false
  for (const [index, a] of polygon.entries()) {
    const b = polygon.at(index - 1)!
    if (a.y > y !== b.y > y && x < a.x + ((b.x - a.x) * (y - a.y)) / (b.y - a.y)) inside = !inside
  }
  return inside
}

export function polygonIntersectsRect(polygon: readonly ScreenPoint[], rect: ScreenRect): boolean {
  return (
    polygon.some((a, index) => segmentIntersectsRect(a, polygon.at(index - 1)!, rect)) ||
    rectCorners(rect).some(corner => pointInPolygon(corner, polygon))
  )
}
