/*
 * Governs the angles at which walls may be drawn: it snaps a stroke to round bearings, turns a
 * typed length and angle into an end point, and judges whether a new wall meets others too
 * sharply. Bearings are measured from +x, while a joint is measured by its inner angle, so the
 * previous direction has to be reversed or turned before the two can be compared. The judgement
 * looks first at the wall drawn just before, then at walls on the same level, and reports the
 * offending angle.
 */
import { isPositive, roundTo } from '../../numbers.ts'
import type { Point3 } from '../../point.ts'
import { wallVertices } from '../model.ts'
import {
  angleBetweenDeg,
  areParallel,
  bearingDeg,
  direction2d,
  directionOfBearing,
  movedInPlan,
  type PlanVector,
  planDistance,
  reversed,
} from '../plan-vectors.ts'
import type { Building } from '../types.ts'
import { intersectPlanSegments, isAtEnd, isAtStart } from './crossing.ts'

const MIN_WALL_ANGLE_DEG = 30
/**
 * Slack for rounding, so that a wall drawn at exactly the minimum is not refused.
 */
const ANGLE_TOLERANCE_DEG = 1e-7
const BACKWARD_ANGLE_DEG = 0.1

type WallAngleCheck = { ok: true } | { ok: false; minimumAngleDeg: number }

/** The inner angle at a joint: 180 straight on, 90 a square corner, 0 straight back. */
export function wallJoinAngleDeg(previousDirection: PlanVector, newDirection: PlanVector): number {
  // The previous wall is reversed so that both directions leave the joint. East followed by north
  // compares (-1, 0) with (0, 1) and gives 90.
  return angleBetweenDeg(reversed(previousDirection), newDirection)
}

export function snapWallAngle(
  start: Point3,
  point: Point3,
  stepDeg = 5,
  toleranceDeg = 2,
): { point: Point3; snapped: boolean; angleDeg: number } {
  const direction = direction2d(start, point)
  if (!direction) return { point, snapped: false, angleDeg: 0 }
  const bearing = bearingDeg(direction)
  // A bearing just under a full turn rounds up to 360: 358.3 is 1.7 from it and snaps. The
  // remainder below then turns 360 into 0.
  const step = Math.round(bearing / stepDeg) * stepDeg
  if (Math.abs(bearing - step) > toleranceDeg) return { point, snapped: false, angleDeg: bearing }

  const angleDeg = step % 360
  const turned = movedInPlan(start, directionOfBearing(angleDeg), planDistance(start, point))
  // Only the direction in plan changes; the point keeps its distance from the start and its own
  // height.
  return { point: { ...turned, z: point.z }, snapped: true, angleDeg }
}

/**
 * The end of a typed wall. The angle is a bearing for a first wall; after another wall it is the inner angle
 * at the joint, turning left unless `side` is below 0.
 */
export function pointFromLengthAndAngle(
  start: Point3,
  lengthM: number,
  angleDeg: number,
  previousDirection?: PlanVector,
  side = 1,
): Point3 | undefined {
  if (!isPositive(lengthM) || !Number.isFinite(angleDeg)) return undefined
  if (!previousDirection) return movedInPlan(start, directionOfBearing(angleDeg), lengthM)
  if (angleDeg <= 0 || angleDeg > 180) return undefined
  // The turn is what the inner angle lacks of 180: an angle of 90 turns by +90 to the left or -90
  // to the right, and 180 goes straight on.
  const turnDeg = side >= 0 ? 180 - angleDeg : angleDeg - 180
  return movedInPlan(start, directionOfBearing(bearingDeg(previousDirection) + turnDeg), lengthM)
}

/** Whether a new wall keeps a wide enough angle to the wall before it and to every wall that it meets. */
export function checkWallAngles(
  building: Building | undefined,
  start: Point3,
  end: Point3,
  levelId: string,
  previousDirection?: PlanVector,
  minimumDeg = MIN_WALL_ANGLE_DEG,
): WallAngleCheck {
  const direction = direction2d(start, end)
  // A wall too short to have a direction skips this check and passes the next one too.
  if (previousDirection && direction) {
    const join = judgeAngle(wallJoinAngleDeg(previousDirection, direction), minimumDeg)
    if (!join.ok) return join
  }
  return checkCrossingAngles(building, start, end, levelId, minimumDeg)
}

function checkCrossingAngles(
  building: Building | undefined,
  start: Point3,
  end: Point3,
  levelId: string,
  minimumDeg = MIN_WALL_ANGLE_DEG,
): WallAngleCheck {
  const direction = direction2d(start, end)
  if (!building || !direction) return { ok: true }

  // The widest possible angle, so a wall that meets nothing passes at any minimum up to 180.
  let sharpestDeg = 180
  for (const wall of building.walls) {
    const ends = wall.baseLevelId === levelId && wallVertices(building, wall)
    if (!ends) continue
    const wallDirection = direction2d(ends.start.position, ends.end.position)
    // Parallel walls are left out here, even where they overlap; folding back over the previous
    // wall is caught by the joint check.
    if (!wallDirection || areParallel(direction, wallDirection)) continue
    const crossing = intersectPlanSegments(start, end, ends.start.position, ends.end.position)
    if (!crossing) continue
    // Where both walls go on past the crossing, four pairs are compared and the sharpest counts:
    // directions 160° apart also leave a 20° corner. At an end, only the direction into the wall
    // remains.
    for (const alongNew of leavingDirections(direction, crossing.t)) {
      for (const alongWall of leavingDirections(wallDirection, crossing.u)) {
        sharpestDeg = Math.min(sharpestDeg, angleBetweenDeg(alongNew, alongWall))
      }
    }
  }
  return judgeAngle(sharpestDeg, minimumDeg)
}

export function wallAngleRefusal(angleDeg: number): string {
  // An angle this close to 0 gets its own wording, since the new wall runs back over the previous
  // one.
  if (angleDeg < BACKWARD_ANGLE_DEG) return 'Построение назад вдоль предыдущей стены недопустимо'
  return `Угол стены ${roundTo(angleDeg, 1)}° меньше ${MIN_WALL_ANGLE_DEG}°`
}

function judgeAngle(angleDeg: number, minimumDeg: number): WallAngleCheck {
  return angleDeg + ANGLE_TOLERANCE_DEG < minimumDeg ? { ok: false, minimumAngleDeg: angleDeg } : { ok: true }
}

/** The ways in which a wall goes on from the point at `ratio` of its length. */
function leavingDirections(direction: PlanVector, ratio: number): PlanVector[] {
  if (isAtStart(ratio)) return [direction]
  if (isAtEnd(ratio)) return [reversed(direction)]
  return [direction, reversed(direction)]
}
