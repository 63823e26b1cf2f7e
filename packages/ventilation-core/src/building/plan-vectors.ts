import { toDegrees, toRadians } from '../numbers.ts'
import type { Point3 } from '../point.ts'

/** Two plan points closer than this coincide; offsets and sizes are compared with it as slack. */
export const PLAN_TOLERANCE_M = 1e-6

/** Unit directions whose cross product is smaller than this are parallel. */
const PARALLEL_SINE = 1e-6

export interface PlanVector {
  x: number
  y: number
}

export interface Line3 {
  start: Point3
  end: Point3
}

export type PlanAxis = 'x' | 'y' | PlanVector

export function planDifference(to: PlanVector, from: PlanVector): PlanVector {
  return { x: to.x - from.x, y: to.y - from.y }
}

export function planDot(a: PlanVector, b: PlanVector): number {
  return a.x * b.x + a.y * b.y
}

export function planCross(a: PlanVector, b: PlanVector): number {
  return a.x * b.y - a.y * b.x
}

export function planDistance(a: PlanVector, b: PlanVector): number {
  return Math.hypot(b.x - a.x, b.y - a.y)
}

export function coincideInPlan(a: PlanVector, b: PlanVector): boolean {
  return planDistance(a, b) < PLAN_TOLERANCE_M
}

export function direction2d(from: PlanVector, to: PlanVector): PlanVector | undefined {
  const length = planDistance(from, to)
  if (length < PLAN_TOLERANCE_M) return undefined
  return { x: (to.x - from.x) / length, y: (to.y - from.y) / length }
}

export function reversed(direction: PlanVector): PlanVector {
  return { x: -direction.x, y: -direction.y }
}

/** "Left" is the counter-clockwise side of a direction. */
export function leftNormal(direction: PlanVector): PlanVector {
  return { x: -direction.y, y: direction.x }
}

export function areParallel(a: PlanVector, b: PlanVector): boolean {
  return Math.abs(planCross(a, b)) < PARALLEL_SINE
}

/** How far from `origin` a point lies along a unit direction, with a sign. */
export function distanceAlong(origin: PlanVector, direction: PlanVector, point: PlanVector): number {
  return planDot(planDifference(point, origin), direction)
}

/** Where the foot of a point lies on a line: 0 at its start, 1 at its end. */
export function ratioAlong({ start, end }: Line3, point: PlanVector): number {
  const along = planDifference(end, start)
  return planDot(planDifference(point, start), along) / planDot(along, along)
}

export function movedInPlan(point: Point3, direction: PlanVector, distanceM: number): Point3 {
  return { x: point.x + direction.x * distanceM, y: point.y + direction.y * distanceM, z: point.z }
}

/** Degrees counter-clockwise from +x, from 0 to below 360. */
export function bearingDeg(direction: PlanVector): number {
  return (toDegrees(Math.atan2(direction.y, direction.x)) + 360) % 360
}

export function directionOfBearing(angleDeg: number): PlanVector {
  const radians = toRadians(angleDeg)
  return { x: Math.cos(radians), y: Math.sin(radians) }
}

/** From 0 to 180. */
export function angleBetweenDeg(a: PlanVector, b: PlanVector): number {
  return toDegrees(Math.atan2(Math.abs(planCross(a, b)), planDot(a, b)))
}

export function constrainToAxis(start: Point3, point: Point3, axis?: PlanAxis): Point3 {
  if (!axis) return point
  if (axis === 'x') return { ...point, y: start.y }
  if (axis === 'y') return { ...point, x: start.x }
  return { ...movedInPlan(start, axis, distanceAlong(start, axis, point)), z: point.z }
}

export function isOnAxis(start: Point3, point: Point3, axis?: PlanAxis, toleranceM = 0.002): boolean {
  return planDistance(point, constrainToAxis(start, point, axis)) <= toleranceM
}
