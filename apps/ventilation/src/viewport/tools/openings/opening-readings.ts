import {
  endOffsetM,
  headHeightM,
  leftNormal,
  type Measurement,
  movedInPlan,
  type OpeningKind,
  openingKindGenitive,
  type Point3,
  pointOnWallFace,
  type WallOpening,
  wholeMm,
} from '@marlox/ventilation-core'
import type { Viewport } from '../../viewport.ts'
import type { Dimension, ToolPicture } from '../tool.ts'
import { edgeDistanceOf, type OpeningCandidate } from './candidate.ts'
import { baseAboveReferenceM, type ElevationReference } from './elevation-reference.ts'
import { wallAxis } from './wall-sight.ts'

const POSITION_LABELS = { window: 'Положение окна X; Y', opening: 'Положение проёма X' }

/** The outline floats this far before the face. */
const FACE_CLEARANCE_M = 0.006

export function sizeReading(
  kind: OpeningKind,
  { widthMm, heightMm }: Pick<WallOpening, 'widthMm' | 'heightMm'>,
): Omit<Measurement, 'owner'> {
  return {
    label: `Размер ${openingKindGenitive({ kind })}`,
    valueMm: widthMm,
    secondaryValueMm: heightMm,
    inputKind: `${kind}-size`,
    editable: true,
    state: 'ready',
  }
}

/** Where a candidate stands, for the measurement field. `excludedIds` are no boundaries to measure from. */
export function positionReading(
  viewport: Viewport,
  candidate: OpeningCandidate,
  reference: ElevationReference,
  excludedIds?: readonly string[],
): Omit<Measurement, 'owner'> {
  const { kind, sillHeightM, valid } = candidate
  const sillM = baseAboveReferenceM(viewport, candidate, reference) + sillHeightM
  return {
    label: POSITION_LABELS[kind],
    valueMm: wholeMm(edgeDistanceOf(viewport, candidate, excludedIds)?.distanceM ?? 0),
    secondaryValueMm: kind === 'window' ? wholeMm(sillM) : undefined,
    inputKind: `${kind}-position`,
    editable: true,
    state: valid ? 'ready' : 'live',
  }
}

/** A candidate's outline and dimensions, on the face that the user looks at. */
export function candidatePicture(
  viewport: Viewport,
  candidate: OpeningCandidate,
  reference: ElevationReference,
  excludedIds?: readonly string[],
): ToolPicture {
  const corners = openingFaceQuad(viewport, candidate)
  if (!corners) return {}
  const { kind, valid, anchor } = candidate
  const foot = corners[anchor === 'start' ? 0 : 1]!

  const windowDimensions: Dimension[] = []
  const edge = edgeDistanceOf(viewport, candidate, excludedIds)
  if (edge) {
    windowDimensions.push({
      id: `${kind}-horizontal`,
      start: { ...edge.boundaryPoint, z: foot.z },
      end: { ...edge.edgePoint, z: foot.z },
      text: `${wholeMm(edge.distanceM)} мм`,
    })
  }
  if (kind === 'window') {
    const sillM = baseAboveReferenceM(viewport, candidate, reference) + candidate.sillHeightM
    const text = `${wholeMm(sillM)} мм`.replace('-', '−')
    windowDimensions.push({ id: 'window-vertical', start: { ...foot, z: foot.z - sillM }, end: foot, text })
  }
  return { placement: { kind, corners, valid, anchor }, windowDimensions }
}

/** Bottom start, bottom end, top end, top start. */
function openingFaceQuad(viewport: Viewport, candidate: OpeningCandidate): Point3[] | undefined {
  const geometry = viewport.geometry()
  const wall = geometry.wallById.get(candidate.wallId)
  const axis = wallAxis(viewport, candidate.wallId)
  if (!wall || !axis) return undefined

  const pointAt = (offsetM: number, heightM: number): Point3 => {
    const onFace = pointOnWallFace(geometry, wall, axis, candidate.faceSide > 0 ? 'left' : 'right', offsetM)!
    const outside = movedInPlan(onFace, leftNormal(axis.direction), candidate.faceSide * FACE_CLEARANCE_M)
    return { ...outside, z: axis.start.z + heightM }
  }
  return [
    pointAt(candidate.startOffsetM, candidate.sillHeightM),
    pointAt(endOffsetM(candidate), candidate.sillHeightM),
    pointAt(endOffsetM(candidate), headHeightM(candidate)),
    pointAt(candidate.startOffsetM, headHeightM(candidate)),
  ]
}
