import {
  clamp,
  distanceAlong,
  moveOpeningAlongChain,
  type OpeningEdgeDistance,
  openingEdgeDistance,
  openingOffsetFromDistance,
  validateOpeningPlacement,
  type WallEndpoint,
  type WallOpening,
} from '@marlox/ventilation-core'
import type { ScreenPoint } from '../../../scene/screen/projector.ts'
import type { Viewport } from '../../viewport.ts'
import { type FaceSide, viewerFaceSide, wallAxis } from './wall-sight.ts'

/** An opening where the hand holds it, and whether it may stay there. */
export interface OpeningCandidate extends WallOpening {
  /** The upright edge that sits at the pointer and is measured from. */
  anchor: WallEndpoint
  /** The face that the user looks at. */
  faceSide: FaceSide
  valid: boolean
  message?: string
}

/** All of an opening but its place. */
type OpeningPattern = Omit<WallOpening, 'wallId' | 'startOffsetM' | 'sillHeightM'>

/** An edge this near to a neighbour's, or to the wall's end, is drawn onto it. */
export const EDGE_REACH_M = 0.12

/** A face whose normal rises more than this is a wall's top, a sill or a lintel. */
const UPRIGHT_NORMAL_Z = 0.5

export function stripPlacementFields(candidate: OpeningCandidate): WallOpening {
  const { anchor: _anchor, faceSide: _faceSide, valid: _valid, message: _message, ...opening } = candidate
  return opening
}

export function withVerdict(
  candidate: Omit<OpeningCandidate, 'valid'>,
  verdict: { valid: boolean; message?: string },
): OpeningCandidate {
  return { ...candidate, valid: verdict.valid, message: verdict.message }
}

export function validated({ state }: Viewport, candidate: Omit<OpeningCandidate, 'valid'>): OpeningCandidate {
  const { building, floors } = state.project
  return withVerdict(candidate, validateOpeningPlacement(building, floors, candidate, candidate.anchor))
}

/** On the formed wall under the pointer, with the foot of its anchored edge at the pointer. */
export function openingCandidateAt(
  viewport: Viewport,
  at: ScreenPoint,
  pattern: OpeningPattern,
  anchor: WallEndpoint,
): OpeningCandidate | undefined {
  const hit = viewport.isSketch() ? undefined : viewport.pick(at, ['wall', 'window', 'opening'])
  if (!hit || Math.abs(hit.normal?.z ?? 0) > UPRIGHT_NORMAL_Z) return undefined
  const wallId = viewport.geometry().openingById.get(hit.objectId)?.wallId ?? hit.objectId
  const wall = wallAxis(viewport, wallId)
  if (!wall) return undefined

  const positionM = clamp(distanceAlong(wall.start, wall.direction, hit.point), 0, wall.lengthM)
  return validated(viewport, {
    ...pattern,
    wallId,
    startOffsetM: anchor === 'start' ? positionM : positionM - pattern.widthMm / 1000,
    sillHeightM: pattern.kind === 'opening' ? 0 : hit.point.z - wall.start.z,
    anchor,
    faceSide: viewerFaceSide(wall, viewport.rayThrough(at)),
  })
}

export function edgeDistanceOf(
  viewport: Viewport,
  candidate: OpeningCandidate,
  excludedIds?: readonly string[],
): OpeningEdgeDistance | undefined {
  const { building, floors } = viewport.project()
  return openingEdgeDistance(building, floors, candidate, candidate.anchor, candidate.faceSide, excludedIds)
}

/** The offset at which the anchored edge lies a typed distance from its boundary; without one, where it is. */
export function typedOffsetM(
  viewport: Viewport,
  candidate: OpeningCandidate,
  distanceMm: number | undefined,
  excludedIds?: readonly string[],
): number | undefined {
  const edgeDistance = edgeDistanceOf(viewport, candidate, excludedIds)
  if (distanceMm === undefined || !edgeDistance) return candidate.startOffsetM
  return openingOffsetFromDistance(candidate, candidate.anchor, edgeDistance, distanceMm / 1000)
}

/** The same place on the wall where it lies: a typed distance may lead past a partition, onto the next wall in line. */
export function typedPlace(
  viewport: Viewport,
  candidate: OpeningCandidate,
  distanceMm: number | undefined,
): Pick<WallOpening, 'wallId' | 'startOffsetM'> | undefined {
  const startOffsetM = typedOffsetM(viewport, candidate, distanceMm)
  if (startOffsetM === undefined) return undefined
  const { building, floors } = viewport.project()
  const typed = { ...stripPlacementFields(candidate), startOffsetM }
  const { opening } = moveOpeningAlongChain(building, floors, typed, candidate.wallId, 0, 0)
  return { wallId: opening.wallId, startOffsetM: opening.startOffsetM }
}

/** The target that a position is drawn to, when one lies within reach. */
export function nearestWithin(
  positionM: number,
  targetsM: readonly number[],
  reachM: number,
): number | undefined {
  const gap = (targetM: number) => Math.abs(targetM - positionM)
  return targetsM.filter(targetM => gap(targetM) <= reachM).sort((a, b) => gap(a) - gap(b))[0]
}
