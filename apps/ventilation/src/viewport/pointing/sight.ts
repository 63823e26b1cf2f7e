import {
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
  heightPx: number
  rayThrough(at: ScreenPoint): ModelRay
}

/** The point of a span that a line of sight passes closest; its start, when one looks along it. */
export function nearestToRay(start: Point3, end: Point3, { origin, direction }: ModelRay): Point3 {
  const span = subtractPoints(end, start)
  const toOrigin = subtractPoints(origin, start)
  const along = dot3d(span, direction)
  const acrossSquared = dot3d(span, span) - along * along
  if (acrossSquared < 1e-6) return start
  const ratio = (dot3d(toOrigin, span) - along * dot3d(toOrigin, direction)) / acrossSquared
  return pointAtRatio(start, end, clamp(ratio, 0, 1))
}
