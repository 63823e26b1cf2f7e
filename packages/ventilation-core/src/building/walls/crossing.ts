import { clamp } from '../../numbers.ts'
import { type Point3, pointAtRatio } from '../../point.ts'
import { planCross, planDifference } from '../plan-vectors.ts'

/** Slack of a position along a segment, which runs from 0 to 1. */
export const RATIO_TOLERANCE = 1e-6

const PARALLEL_AREA_M2 = 1e-6

interface PlanCrossing {
  /** The position on the first segment. */
  t: number
  /** The position on the second. */
  u: number
  point: Point3
}

export function isAtStart(ratio: number): boolean {
  return ratio <= RATIO_TOLERANCE
}

export function isAtEnd(ratio: number): boolean {
  return ratio >= 1 - RATIO_TOLERANCE
}

export function isBetweenEnds(ratio: number): boolean {
  return !isAtStart(ratio) && !isAtEnd(ratio)
}

export function intersectPlanSegments(
  p1: Point3,
  p2: Point3,
  q1: Point3,
  q2: Point3,
): PlanCrossing | undefined {
  const first = planDifference(p2, p1)
  const second = planDifference(q2, q1)
  const area = planCross(first, second)
  if (Math.abs(area) < PARALLEL_AREA_M2) return undefined

  const between = planDifference(q1, p1)
  const t = planCross(between, second) / area
  const u = planCross(between, first) / area
  if (Math.min(t, u) < -RATIO_TOLERANCE || Math.max(t, u) > 1 + RATIO_TOLERANCE) return undefined
  return { t: clamp(t, 0, 1), u: clamp(u, 0, 1), point: pointAtRatio(p1, p2, t) }
}
