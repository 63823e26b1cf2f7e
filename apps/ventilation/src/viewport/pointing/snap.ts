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
const ALIGNMENT_M = 0.12
const AXES = { x: { x: 1, y: 0 }, y: { x: 0, y: 1 } }

/** To the step of 100 mm. */
export function toGridStep(lengthM: number): number {
  return roundTo(lengthM, 1)
}

/** Turns the pointer, and its `raw` point on the working plane, into the model point that the user means. */
export function resolveSnap(
  sight: Sight,
  drawing: Drawing,
  raw: Point3,
  pointer: Pointer,
  options: SnapOptions,
): SnapResult {
  const { tool } = drawing
  if (pointer.alt && (tool === 'wall' || tool === 'move')) return inferred(raw, 'Привязки отключены')

  const wallStart = tool === 'wall' ? drawing.wallStartPoint : undefined
  const lock = wallStart && options.lock
  const hold = (point: Point3) => (lock ? constrainToAxis(wallStart, point, lock) : point)
  const point = hold(raw)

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
  })
  const target =
    pickNearestTarget(
      candidates,
      ({ kind, distancePx }) => (kind === 'point' ? undefined : distancePx),
      POINT_PULL_PX,
    ) ?? pickNearestTarget(candidates, ({ distancePx }) => distancePx)
  if (target) return { point: target.point, label: target.label, geometrySnap: true, target }

  const gridPoint = hold({ x: toGridStep(point.x), y: toGridStep(point.y), z: point.z })
  if (typeof lock === 'string')
    return inferred(gridPoint, lock === 'x' ? 'Привязка к оси X' : 'Привязка к оси Y')
  if (lock) return inferred(gridPoint, 'Вектор стены зафиксирован')
  return (
    (wallStart && onAngleRaster(wallStart, point, drawing.wallPreviousDirection)) ??
    (ductStart && inLineWith(ductStart, raw, gridPoint)) ??
    inferred(gridPoint, 'Шаг 100 мм')
  )
}

/** Of two that are equally near, the one whose id sorts first. */
function pickNearestTarget(
  candidates: readonly SnapCandidate[],
  distanceOf: (candidate: SnapCandidate) => number | undefined,
  limit = SNAP_REACH_PX,
): SnapCandidate | undefined {
  let nearest: SnapCandidate | undefined
  let least = limit
  for (const candidate of candidates) {
    const distance = distanceOf(candidate)
    if (distance === undefined || distance > least) continue
    if (nearest && distance === least && candidate.id.localeCompare(nearest.id) >= 0) continue
    nearest = candidate
    least = distance
  }
  return nearest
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
