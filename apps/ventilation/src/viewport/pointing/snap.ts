import {
  bearingDeg,
  byId,
  constrainToAxis,
  direction2d,
  type EditorState,
  type PlanAxis,
  type PlanVector,
  type Point3,
  roundTo,
  snapWallAngle,
  wallJoinAngleDeg,
} from '@marlox/ventilation-core'
import type { Pointer, Sight } from './sight.ts'
import { SNAP_REACH_PX, type SnapCandidate, snapCandidates } from './snap-candidates.ts'

export interface SnapResult {
  point: Point3
  /** Tells the user what was inferred. */
  label: string
  geometrySnap: boolean
  target?: SnapCandidate
}

export interface SnapOptions {
  /** The working plane, in place of the active level's; only the nodes and ducts that lie in it count. */
  levelElevationM?: number
  /** A scale is being set: every point lies in the working plane, and no step rounds it. */
  calibrating?: boolean
  /** What is being moved. */
  excludedIds?: ReadonlySet<string>
  /** Of the wall being drawn: an axis, or a unit direction. */
  lock?: PlanAxis
}

type Drawing = Pick<EditorState, 'tool' | 'lineStartNodeId' | 'wallStartPoint' | 'wallPreviousDirection'>

/** How far the pointer's travel up the screen lifts a point. */
export const LIFT_M_PER_PX = 0.025

/** This near, an end or a middle goes before the line that it lies on, which is never the farther of the two. */
const POINT_PULL_PX = 8
/** The ends of a riser, seen from above, differ by no more than the rounding of their projection. */
const SAME_PLACE_PX = 0.01
const ALIGNMENT_M = 0.12
const AXES = { x: { x: 1, y: 0 }, y: { x: 0, y: 1 } }

/** To the step of 100 mm. */
export function toGridStep(lengthM: number): number {
  return roundTo(lengthM, 1)
}

/**
 * Turns the pointer into the model point that the user means. `raw` is its point on the working plane; without one, as
 * when a duct is drawn in a view from the front, the pointer can still go to what is seen and straight up.
 */
export function resolveSnap(
  sight: Sight,
  drawing: Drawing,
  raw: Point3 | undefined,
  pointer: Pointer,
  options: SnapOptions,
): SnapResult | undefined {
  const { tool } = drawing
  if (raw && pointer.alt && (tool === 'wall' || tool === 'move')) return inferred(raw, 'Привязки отключены')

  const wallStart = tool === 'wall' ? drawing.wallStartPoint : undefined
  const lock = wallStart && options.lock
  const hold = (point: Point3) => (lock ? constrainToAxis(wallStart, point, lock) : point)
  const point = raw && hold(raw)

  const { lineStartNodeId } = drawing
  const ductStart = lineStartNodeId ? byId(sight.project.nodes).get(lineStartNodeId)?.position : undefined
  if (ductStart && pointer.shift && tool !== 'wall') {
    const z = toGridStep(ductStart.z + (sight.heightPx / 2 - pointer.y) * LIFT_M_PER_PX)
    return inferred({ ...ductStart, z }, 'Вертикальная ось Z')
  }

  const candidates = snapCandidates(sight, {
    ...options,
    at: pointer,
    point,
    ray: tool === 'wall' ? undefined : sight.rayThrough(pointer),
    lock: lock ? { start: wallStart, direction: typeof lock === 'string' ? AXES[lock] : lock } : undefined,
    wallsInPlane: options.calibrating || ductStart !== undefined,
  })
  const target =
    pickNearestTarget(
      candidates,
      ({ kind, distancePx }) => (kind === 'point' ? undefined : distancePx),
      POINT_PULL_PX,
    ) ?? pickNearestTarget(candidates, ({ distancePx }) => distancePx)
  if (target) return { point: target.point, label: target.label, geometrySnap: true, target }

  if (!point) return undefined
  if (options.calibrating) return inferred(point, 'На плоскости подложки')

  const gridPoint = hold({ x: toGridStep(point.x), y: toGridStep(point.y), z: point.z })
  if (typeof lock === 'string')
    return inferred(gridPoint, lock === 'x' ? 'Привязка к оси X' : 'Привязка к оси Y')
  if (lock) return inferred(gridPoint, 'Вектор стены зафиксирован')
  return (
    (wallStart && onAngleRaster(wallStart, point, drawing.wallPreviousDirection)) ??
    (ductStart && inLineWith(ductStart, point, gridPoint)) ??
    inferred(gridPoint, 'Шаг 100 мм')
  )
}

/** Of two that are equally near, the node in the working plane, then the one whose id sorts first. */
function pickNearestTarget(
  candidates: readonly SnapCandidate[],
  distanceOf: (candidate: SnapCandidate) => number | undefined,
  limit = SNAP_REACH_PX,
): SnapCandidate | undefined {
  let nearest: SnapCandidate | undefined
  let least = Number.POSITIVE_INFINITY
  for (const candidate of candidates) {
    const distance = distanceOf(candidate)
    if (distance === undefined || distance > limit) continue
    const nearerByPx = least - distance
    const coincides = Math.abs(nearerByPx) <= SAME_PLACE_PX
    if (coincides ? !goesBefore(candidate, nearest!) : nearerByPx < 0) continue
    nearest = candidate
    least = distance
  }
  return nearest
}

function goesBefore(one: SnapCandidate, other: SnapCandidate): boolean {
  const inPlane = one.nodeInPlane ?? false
  return inPlane === (other.nodeInPlane ?? false) ? one.id.localeCompare(other.id) < 0 : inPlane
}

function inferred(point: Point3, label: string): SnapResult {
  return { point, label, geometrySnap: false }
}

function onAngleRaster(start: Point3, end: Point3, previous?: PlanVector): SnapResult | undefined {
  const { point, snapped } = snapWallAngle(start, end)
  const direction = snapped && direction2d(start, point)
  if (!direction) return undefined
  const angleDeg = previous ? wallJoinAngleDeg(previous, direction) : bearingDeg(direction)
  return inferred(point, `Угол ${Math.round(angleDeg) % 360}°`)
}

function inLineWith(start: Point3, raw: Point3, gridPoint: Point3): SnapResult | undefined {
  if (Math.abs(raw.x - start.x) < ALIGNMENT_M)
    return inferred({ ...gridPoint, x: start.x }, 'Параллельно оси Y')
  if (Math.abs(raw.y - start.y) < ALIGNMENT_M)
    return inferred({ ...gridPoint, y: start.y }, 'Параллельно оси X')
  return undefined
}
