import {
  clamp,
  closestPointOnSegment,
  constrainToAxis,
  isOnAxis,
  isWithinSectionPlanes,
  LEVEL_TOLERANCE_M,
  type PlanVector,
  type Point3,
  planCross,
  planDifference,
  pointAtRatio,
} from '@marlox/ventilation-core'
import { isOnScreen, type ScreenPoint } from '../../scene/screen/projector.ts'
import { pixelsBetween } from '../../scene/screen/screen-geometry.ts'
import { type ModelRay, nearestToRay, type Sight } from './sight.ts'

export const SNAP_REACH_PX = 14

/** The line to which the wall being drawn is held. */
interface LockLine {
  start: Point3
  direction: PlanVector
}

export interface SnapCandidate {
  id: string
  objectId: string
  objectType: 'node' | 'segment' | 'wall' | 'wall-vertex'
  kind: 'endpoint' | 'midpoint' | 'point'
  point: Point3
  label: string
  nodeInPlane?: boolean
  /** From the pointer. */
  distancePx: number
}

interface CandidateQuery {
  at: ScreenPoint
  /** The pointer on the working plane, already on the lock line. None when one looks past that plane. */
  point?: Point3
  /** With it, a duct outside the working plane offers the point that is seen under the pointer. */
  ray?: ModelRay
  lock?: LockLine
  levelElevationM?: number
  /** The walls offer their points at the height of the working plane. */
  wallsInPlane?: boolean
  excludedIds?: ReadonlySet<string>
}

type Offer = Omit<SnapCandidate, 'id' | 'distancePx'> & { id?: string }

/** The points of the active system and of the active level's walls that lie within reach of the pointer. */
export function snapCandidates(sight: Sight, query: CandidateQuery): SnapCandidate[] {
  const { project, geometry, network } = sight
  const { lock, levelElevationM, ray, point: aim } = query
  const candidates: SnapCandidate[] = []
  const offer = (offered: Offer) => {
    const candidate = admit(sight, query, offered)
    if (candidate) candidates.push(candidate)
  }
  const liesAt = (elevationM: number | undefined, { z }: Point3) =>
    elevationM === undefined || Math.abs(z - elevationM) <= LEVEL_TOLERANCE_M
  const nearestToAim = (aim: Point3, start: Point3, end: Point3) =>
    (lock && axisCrossingOnSegment(lock.start, lock.direction, start, end)) ??
    closestPointOnSegment(aim, start, end).point

  for (const { id, kind, name, position } of network.nodes) {
    if (!liesAt(levelElevationM, position)) continue
    const label = kind === 'junction' ? 'Конечная точка' : name || 'Терминал'
    const nodeInPlane = aim && liesAt(aim.z, position)
    offer({ objectId: id, objectType: 'node', kind: 'endpoint', point: position, label, nodeInPlane })
  }

  for (const { segment, start, end, uncut } of network.ducts) {
    if (!liesAt(levelElevationM, uncut.start) || !liesAt(levelElevationM, uncut.end)) continue
    const inPlane = aim && liesAt(aim.z, start) && liesAt(aim.z, end)
    const point = ray && !inPlane ? nearestToRay(start, end, ray) : nearestToAim(aim!, start, end)
    const middle = pointAtRatio(start, end, 0.5)
    offer({ objectId: segment.id, objectType: 'segment', kind: 'midpoint', point: middle, label: 'Середина' })
    offer({ objectId: segment.id, objectType: 'segment', kind: 'point', point, label: 'На участке' })
  }

  if (!aim) return candidates
  const onWall = (point: Point3) => (query.wallsInPlane ? { ...point, z: aim.z } : point)
  for (const { id, objectId, objectType, kind, point, levelId } of geometry.snapTargets) {
    const label = kind === 'midpoint' ? 'Середина стены' : 'Точка стены'
    if (levelId === project.activeFloorId)
      offer({ id, objectId, objectType, kind, point: onWall(point), label })
  }

  for (const wallId of geometry.wallIdsByLevelId.get(project.activeFloorId) ?? []) {
    const { start, end } = geometry.centerlineByWallId.get(wallId)!
    offer({
      objectId: wallId,
      objectType: 'wall',
      kind: 'point',
      point: nearestToAim(aim, onWall(start), onWall(end)),
      label: 'На стене',
    })
  }
  return candidates
}

function admit(
  sight: Sight,
  { at, lock, excludedIds }: CandidateQuery,
  offer: Offer,
): SnapCandidate | undefined {
  const { objectId, objectType, kind, point } = offer
  // The distance comes first: it turns away all but a few of many thousands.
  const shown = sight.toScreen(point)
  const distancePx = pixelsBetween(shown, at)
  if (!(distancePx <= SNAP_REACH_PX) || !isOnScreen(shown) || excludedIds?.has(objectId)) return undefined

  const uncut = sight.sketch && (objectType === 'wall' || objectType === 'wall-vertex')
  if (!uncut && !isWithinSectionPlanes(point, sight.planes)) return undefined

  const id = offer.id ?? [objectType, objectId, kind, point.x, point.y, point.z].join(':')
  if (!lock || isOnAxis(lock.start, point, lock.direction)) return { ...offer, id, distancePx }
  if (objectType !== 'wall-vertex') return undefined
  const abreast = constrainToAxis(lock.start, point, lock.direction)
  return { ...offer, id: `${id}:constraint`, point: abreast, label: 'По точке стены', distancePx }
}

/** Where the line through `start` crosses the span a–b in plan, at the height of `start`. */
function axisCrossingOnSegment(
  start: Point3,
  direction: PlanVector,
  a: Point3,
  b: Point3,
): Point3 | undefined {
  const across = planCross(direction, planDifference(b, a))
  if (Math.abs(across) < 1e-9) return undefined
  const ratio = planCross(planDifference(a, start), direction) / across
  if (ratio < -1e-7 || ratio > 1 + 1e-7) return undefined
  return { ...pointAtRatio(a, b, clamp(ratio, 0, 1)), z: start.z }
}
