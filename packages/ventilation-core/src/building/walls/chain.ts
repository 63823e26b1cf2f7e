/*
 * Finds the straight run of walls to which a given wall belongs and gives it a single axis for
 * measuring. The given wall sets origin and direction; others on its base level join if their
 * centrelines lie on that axis and connect to it end to end, directly or through further walls.
 * Coordinates therefore depend on the wall asked for, and values from chains with different
 * origins must not be mixed.
 */
import { toRadians } from '../../numbers.ts'
import type { Point3 } from '../../point.ts'
import { findWall } from '../lookup.ts'
import { wallCenterline } from '../model.ts'
import {
  direction2d,
  distanceAlong,
  type Line3,
  leftNormal,
  type PlanVector,
  planCross,
  planDifference,
  planDistance,
  planDot,
} from '../plan-vectors.ts'
import type { Building, Levels, Wall } from '../types.ts'

export const CHAIN_TOLERANCE_M = 0.001
/**
 * The sine of 0.1°, compared directly with the cross product of unit directions, which is the sine
 * of the angle between them.
 */
const CHAIN_MAX_SINE = Math.sin(toRadians(0.1))

/** Collinear walls joined end to end: the axis along which windows slide and are measured. */
export interface WallChain {
  wallIds: string[]
  /** The start of the wall for which the chain was found. */
  origin: Point3
  /** That wall's direction. */
  direction: PlanVector
  /**
   * Never above 0, because the origin is one of the ends measured. A 4 m wall with a 3 m wall
   * joined before its start gives -3 here and 4 for `endM`.
   */
  startM: number
  endM: number
}

export interface ChainWall {
  wall: Wall
  centerline: Line3
}

export function chainCoordinate(chain: Pick<WallChain, 'origin' | 'direction'>, point: PlanVector): number {
  return distanceAlong(chain.origin, chain.direction, point)
}

export function runsWithChain(chain: WallChain, line: Line3): boolean {
  return planDot(planDifference(line.end, line.start), chain.direction) >= 0
}

/**
 * Walls that have since gone from the building, or have no centreline, are left out.
 */
export function chainWalls(building: Building, levels: Levels, chain: WallChain): ChainWall[] {
  return chain.wallIds.flatMap(id => {
    const wall = findWall(building, id)
    const centerline = wall && wallCenterline(wall, building, levels)
    return wall && centerline ? { wall, centerline } : []
  })
}

export function collinearWallChain(
  building: Building | undefined,
  levels: Levels,
  wallId: string,
): WallChain | undefined {
  const wall = findWall(building, wallId)
  const centerline = building && wall && wallCenterline(wall, building, levels)
  const direction = centerline && direction2d(centerline.start, centerline.end)
  if (!building || !wall || !centerline || !direction) return undefined

  const axis = { origin: centerline.start, direction }
  const waiting = new Set<ChainWall>()
  for (const other of building.walls) {
    // Everything after this compares in plan only, so walls of other levels must be dropped here.
    if (other === wall || other.baseLevelId !== wall.baseLevelId) continue
    const line = wallCenterline(other, building, levels)
    if (line && liesOnAxis(line, axis.origin, direction)) waiting.add({ wall: other, centerline: line })
  }

  // The list grows while it is walked: each wall that joins brings its own neighbours.
  const links: ChainWall[] = [{ wall, centerline }]
  // Removing a candidate as it joins means no wall joins twice, so the walk ends. Candidates that
  // do not touch yet stay waiting for a later link.
  for (const link of links) {
    for (const candidate of waiting) {
      if (!meetEndToEnd(link.centerline, candidate.centerline)) continue
      waiting.delete(candidate)
      links.push(candidate)
    }
  }
  const ends = links.flatMap(link => [link.centerline.start, link.centerline.end])
  const positions = ends.map(point => chainCoordinate(axis, point))
  // Sorted ids make the list independent of the order in which the walls joined.
  return {
    wallIds: links.map(link => link.wall.id).sort(),
    ...axis,
    startM: Math.min(...positions),
    endM: Math.max(...positions),
  }
}

function liesOnAxis(line: Line3, origin: Point3, direction: PlanVector): boolean {
  const own = direction2d(line.start, line.end)
  // The absolute value admits walls drawn in the opposite direction.
  if (!own || Math.abs(planCross(direction, own)) > CHAIN_MAX_SINE) return false
  const normal = leftNormal(direction)
  // Direction alone would admit a parallel wall standing aside, so both ends must also lie within
  // 1 mm of the axis.
  return [line.start, line.end].every(
    end => Math.abs(distanceAlong(origin, normal, end)) <= CHAIN_TOLERANCE_M,
  )
}

/**
 * Only ends count: walls on one axis with a gap of more than 1 mm between them do not join
 * directly.
 */
function meetEndToEnd(a: Line3, b: Line3): boolean {
  return [a.start, a.end].some(
    end => planDistance(end, b.start) <= CHAIN_TOLERANCE_M || planDistance(end, b.end) <= CHAIN_TOLERANCE_M,
  )
}
