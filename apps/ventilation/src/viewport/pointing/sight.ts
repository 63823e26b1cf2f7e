import {
  addPoints,
  type BuildingGeometry,
  clamp,
  dot3d,
  type Point3,
  type ProjectFile,
  pointAtRatio,
  type SectionPlanes,
  subtractPoints,
} from '@marlox/ventilation-core'
import type { Projector, ScreenPoint } from '../../scene/screen/projector.ts'
import { CLICK_SLACK_PX, pixelsBetween } from '../../scene/screen/screen-geometry.ts'
import type { ShownNetwork } from '../../scene/shown-network.ts'

/** Where the pointer is, and which modifier keys are held. */
export interface Pointer extends ScreenPoint {
  shift: boolean
  alt: boolean
}

/** A line of sight in model coordinates; its direction is a unit vector. */
export interface ModelRay {
  origin: Point3
  direction: Point3
}

/** What the user sees at this moment: all that snapping and picking go by. */
export interface Sight {
  project: ProjectFile
  geometry: BuildingGeometry
  /** The walls are shown as footprints. */
  sketch: boolean
  /** The section planes that cut the picture. */
  planes?: SectionPlanes
  /** Of the active system. */
  network: ShownNetwork
  toScreen: Projector
  /** One looks straight down, and sees no heights. */
  plan: boolean
  rayThrough(at: ScreenPoint): ModelRay
}

/** The point of a span that a line of sight passes closest; its nearer end, when one looks along it. */
export function nearestToRay(start: Point3, end: Point3, { origin, direction }: ModelRay): Point3 {
  const span = subtractPoints(end, start)
  const toOrigin = subtractPoints(origin, start)
  const along = dot3d(span, direction)
  const acrossSquared = dot3d(span, span) - along * along
  if (acrossSquared < 1e-6) return along < 0 ? end : start
  const ratio = (dot3d(toOrigin, span) - along * dot3d(toOrigin, direction)) / acrossSquared
  return pointAtRatio(start, end, clamp(ratio, 0, 1))
}

/** What is seen at a place of the screen as far away as a point of the model. */
export function besidePoint(point: Point3, { origin, direction }: ModelRay): Point3 {
  const distance = dot3d(subtractPoints(point, origin), direction)
  return addPoints(origin, pointAtRatio({ x: 0, y: 0, z: 0 }, direction, distance))
}

/** How far a pointer's travel up the screen lifts a point in a plan, which shows no heights. */
const LIFT_M_PER_PX = 0.025

/** How much higher than one place of the screen another is seen, on the vertical through a point of the model. */
export function riseBetween(sight: Sight, through: Point3, from: ScreenPoint, to: ScreenPoint): number {
  if (pixelsBetween(from, to) <= CLICK_SLACK_PX) return 0
  if (sight.plan) return (from.y - to.y) * LIFT_M_PER_PX
  const heightAt = (at: ScreenPoint) => {
    const { origin, direction } = sight.rayThrough(at)
    const { x, y, z } = subtractPoints(through, origin)
    // Where the vertical passes the line of sight closest.
    const levelSquared = direction.x ** 2 + direction.y ** 2
    return ((x * direction.x + y * direction.y) * direction.z) / levelSquared - z
  }
  return heightAt(to) - heightAt(from)
}
