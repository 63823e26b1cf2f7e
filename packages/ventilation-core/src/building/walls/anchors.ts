/*
 * Converts between a point in plan and its distance from either end of an existing wall. One
 * direction drops a point onto the wall and reports both distances; the other takes an end and a
 * distance and returns the point. Both measure between the wall's vertices, not along its
 * centreline, and share one helper that turns away walls that are missing or have no length.
 */
import { clamp, isNonNegative, wholeMm } from '../../numbers.ts'
import { type Point3, pointAtRatio } from '../../point.ts'
import { findWall } from '../lookup.ts'
import { wallVertices } from '../model.ts'
import { PLAN_TOLERANCE_M, planDistance, ratioAlong } from '../plan-vectors.ts'
import type { Building, WallEndpoint } from '../types.ts'

/** A point of an existing wall whose distance is shown, and may be typed, from one of that wall's ends. */
export interface WallAnchor {
  /**
   * The wall is held by id, so it is looked up again in whichever building is passed along.
   */
  wallId: string
  selectedEndpoint: WallEndpoint
}

interface WallProjection {
  wallId: string
  point: Point3
  startDistanceM: number
  endDistanceM: number
  lengthM: number
}

export function oppositeEndpoint(endpoint: WallEndpoint): WallEndpoint {
  return endpoint === 'start' ? 'end' : 'start'
}

export function projectOntoWall(
  building: Building | undefined,
  wallId: string,
  point: Point3,
): WallProjection | undefined {
  const line = measuredLine(building, wallId)
  if (!line) return undefined
  const { start, end, lengthM } = line
  // A foot beyond the wall is pulled back to the nearer end: on a 4 m wall, a foot at 5 m gives
  // ratio 1.25, then 1, so the distances are 4 and 0.
  const ratio = clamp(ratioAlong(line, point), 0, 1)
  return {
    wallId,
    point: pointAtRatio(start, end, ratio),
    startDistanceM: ratio * lengthM,
    endDistanceM: (1 - ratio) * lengthM,
    lengthM,
  }
}

export function pointAtWallDistance(
  building: Building | undefined,
  wallId: string,
  endpoint: WallEndpoint,
  distanceM: number,
): Point3 | undefined {
  const line = measuredLine(building, wallId)
  if (!line || !isNonNegative(distanceM) || distanceM > line.lengthM + PLAN_TOLERANCE_M) return undefined
  // The check above lets a distance exceed the length by the tolerance; the cap keeps such a point
  // on the wall.
  const ratio = Math.min(1, distanceM / line.lengthM)
  return pointAtRatio(line.start, line.end, endpoint === 'start' ? ratio : 1 - ratio)
}

/** Why `pointAtWallDistance` gave no point. */
export function wallDistanceRefusal(building: Building | undefined, wallId: string): string {
  const line = measuredLine(building, wallId)
  return line ? `Допустимо от 0 до ${wholeMm(line.lengthM)} мм` : 'Стена не найдена'
}

/** Confirming the distance that was typed before places the wall; any other value only moves the point. */
export function anchorInputAction(
  exact: boolean,
  distanceM: number | undefined,
  typedMm: number,
): 'commit' | 'position' {
  // Compared in whole millimetres, since the typed value has no finer digits to match a distance
  // in metres.
  return exact && distanceM !== undefined && wholeMm(distanceM) === typedMm ? 'commit' : 'position'
}

function measuredLine(building: Building | undefined, wallId: string) {
  const wall = findWall(building, wallId)
  const ends = building && wall && wallVertices(building, wall)
  if (!ends) return undefined
  const lengthM = planDistance(ends.start.position, ends.end.position)
  // Callers divide by the length, so a wall whose ends coincide counts as not measurable.
  return lengthM < PLAN_TOLERANCE_M
    ? undefined
    : { start: ends.start.position, end: ends.end.position, lengthM }
}
