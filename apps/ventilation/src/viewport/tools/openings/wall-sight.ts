import {
  direction2d,
  distanceAlong,
  type Line3,
  leftNormal,
  type PlanVector,
  type Point3,
  planDistance,
  planDot,
} from '@marlox/ventilation-core'
import type { ModelRay } from '../../pointing/sight.ts'
import type { Viewport } from '../../viewport.ts'

/** The centreline of a drawn wall, at its base. */
export interface WallAxis extends Line3 {
  direction: PlanVector
  lengthM: number
}

/** 1 for a wall's left face, −1 for its right. */
export type FaceSide = 1 | -1

export function wallAxis(viewport: Viewport, wallId: string): WallAxis | undefined {
  const line = viewport.geometry().centerlineByWallId.get(wallId)
  const direction = line && direction2d(line.start, line.end)
  return line && direction && { ...line, direction, lengthM: planDistance(line.start, line.end) }
}

/** 1 when a line of sight meets the wall's right face square on, −1 for its left face, 0 along the wall. */
export function sightAcross({ direction }: WallAxis, ray: ModelRay): number {
  return planDot(ray.direction, leftNormal(direction))
}

/** By the line of sight, not by the normal of what it hit: a window's pane has one normal for both its sides. */
export function viewerFaceSide(wall: WallAxis, ray: ModelRay): FaceSide {
  return sightAcross(wall, ray) > 0 ? -1 : 1
}

/** Where a line of sight meets the upright plane that runs along the wall through a point. */
export function pointOnWallPlane(wall: WallAxis, through: Point3, ray: ModelRay): Point3 | undefined {
  const { origin, direction } = ray
  const distance = distanceAlong(origin, leftNormal(wall.direction), through) / sightAcross(wall, ray)
  if (!Number.isFinite(distance) || distance < 0) return undefined
  return {
    x: origin.x + direction.x * distance,
    y: origin.y + direction.y * distance,
    z: origin.z + direction.z * distance,
  }
}
