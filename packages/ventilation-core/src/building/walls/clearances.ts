import { isNonNegative } from '../../numbers.ts'
import { type Point3, pointAtRatio } from '../../point.ts'
import { findWall } from '../lookup.ts'
import { wallBodyAxis } from '../model.ts'
import {
  angleBetweenDeg,
  direction2d,
  distanceAlong,
  type Line3,
  leftNormal,
  movedInPlan,
  PLAN_TOLERANCE_M,
  type PlanVector,
  planDistance,
} from '../plan-vectors.ts'
import type { Building, Levels, Wall, WallSide } from '../types.ts'

/** The clear gap between a wall and the nearest parallel wall on one of its sides. */
export interface WallClearance {
  side: WallSide
  wallId: string
  targetWallId: string
  /** Below 0 when the bodies overlap. */
  faceGapM: number
  /** The gap, at least 0. */
  distanceM: number
  /** The left normal of the measured wall. */
  normal: PlanVector
  /** On the measured wall's face, in the middle of the stretch where the two run side by side. */
  start: Point3
  /** Opposite `start`, on the target's near face. */
  end: Point3
}

interface Body extends Line3 {
  wall: Wall
  direction: PlanVector
}

/** At most one entry for each side, the left one first. */
export function findWallClearances(
  building: Building | undefined,
  levels: Levels,
  wallId: string,
  excludedWallIds: readonly string[] = [],
  maxAngleDeg = 0.1,
): WallClearance[] {
  const wall = findWall(building, wallId)
  const own = building && wall && bodyOf(wall, building, levels)
  if (!building || !own) return []

  const excluded = new Set([wallId, ...excludedWallIds])
  const nearest: Partial<Record<WallSide, WallClearance>> = {}
  for (const other of building.walls) {
    if (excluded.has(other.id) || other.baseLevelId !== own.wall.baseLevelId) continue
    const target = bodyOf(other, building, levels)
    if (!target) continue
    const angleDeg = angleBetweenDeg(own.direction, target.direction)
    if (Math.min(angleDeg, 180 - angleDeg) > maxAngleDeg) continue
    const clearance = clearanceBetween(own, target)
    if (clearance && isNearer(clearance, nearest[clearance.side])) nearest[clearance.side] = clearance
  }
  return [nearest.left, nearest.right].filter(clearance => clearance !== undefined)
}

/** The point, or the delta of a move, shifted so that the measured wall's gap becomes `gapM`. */
export function pointAtClearance(point: Point3, clearance: WallClearance, gapM: number): Point3 | undefined {
  if (!isNonNegative(gapM)) return undefined
  const towardsTarget = clearance.side === 'left' ? 1 : -1
  return movedInPlan(point, clearance.normal, towardsTarget * (clearance.faceGapM - gapM))
}

function bodyOf(wall: Wall, building: Building, levels: Levels): Body | undefined {
  const axis = wallBodyAxis(wall, building, levels)
  const direction = axis && direction2d(axis.start, axis.end)
  return axis && direction && { ...axis, wall, direction }
}

function clearanceBetween(own: Body, target: Body): WallClearance | undefined {
  const targetStart = distanceAlong(own.start, own.direction, target.start)
  const targetEnd = distanceAlong(own.start, own.direction, target.end)
  const sharedFrom = Math.max(0, Math.min(targetStart, targetEnd))
  const sharedTo = Math.min(planDistance(own.start, own.end), Math.max(targetStart, targetEnd))
  if (sharedTo - sharedFrom <= PLAN_TOLERANCE_M) return undefined

  const normal = leftNormal(own.direction)
  const across = distanceAlong(own.start, normal, pointAtRatio(target.start, target.end, 0.5))
  if (Math.abs(across) < PLAN_TOLERANCE_M) return undefined

  const middle = (sharedFrom + sharedTo) / 2
  const onOwnAxis = movedInPlan(own.start, own.direction, middle)
  const onTargetAxis = pointAtRatio(
    target.start,
    target.end,
    (middle - targetStart) / (targetEnd - targetStart),
  )
  const ownHalfM = own.wall.thicknessMm / 2000
  const targetHalfM = target.wall.thicknessMm / 2000
  const faceGapM = Math.abs(across) - ownHalfM - targetHalfM
  return {
    side: across > 0 ? 'left' : 'right',
    wallId: own.wall.id,
    targetWallId: target.wall.id,
    faceGapM,
    distanceM: Math.max(0, faceGapM),
    normal,
    start: movedInPlan(onOwnAxis, normal, Math.sign(across) * ownHalfM),
    end: movedInPlan(onTargetAxis, normal, -Math.sign(across) * targetHalfM),
  }
}

function isNearer(clearance: WallClearance, held: WallClearance | undefined): boolean {
  if (!held || clearance.distanceM < held.distanceM) return true
  const equallyNear = clearance.distanceM - held.distanceM <= PLAN_TOLERANCE_M
  return equallyNear && Math.abs(clearance.faceGapM) < Math.abs(held.faceGapM)
}
