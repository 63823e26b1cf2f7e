import {
  bearingDeg,
  direction2d,
  isPositiveWhole,
  type Line3,
  type Point3,
  planDistance,
  projectOntoWall,
  type WallAnchor,
  wallJoinAngleDeg,
  wholeMm,
} from '@marlox/ventilation-core'
import { angleLabelDeg } from '../../../scene/screen/dimension-label.ts'
import type { TypedMeasurement } from '../../../shell/command-bus.ts'
import type { Viewport } from '../../viewport.ts'
import type { Dimension } from '../tool.ts'

/** An end of the stroke that lies on an existing wall. */
export interface WallEndAnchor extends WallAnchor {
  point: Point3
  /** It was put there by a typed distance. */
  exact?: boolean
}

/** Thicker is no wall, but a length typed before the pointer has shown where the wall goes. */
const MAX_THICKNESS_MM = 2000

const WALL_READING = { owner: 'wall', editable: true } as const

export function showThickness({ state }: Viewport): void {
  state.setMeasurement({
    ...WALL_READING,
    label: 'Толщина стены',
    valueMm: state.wallThicknessMm,
    inputKind: 'wall-thickness',
    state: 'ready',
  })
}

export function applyThickness(viewport: Viewport, { valueMm }: TypedMeasurement): void {
  if (!isPositiveWhole(valueMm)) return
  if (valueMm > MAX_THICKNESS_MM) {
    viewport.say(`Толщина стены — до ${MAX_THICKNESS_MM} мм. Для длины сначала укажите направление`)
    return
  }
  viewport.state.setWallThicknessMm(valueMm)
  showThickness(viewport)
  viewport.say(`Толщина стены ${valueMm} мм`)
}

export function anchorDistanceM({ state }: Viewport, anchor: WallEndAnchor): number | undefined {
  const projection = projectOntoWall(state.project.building, anchor.wallId, anchor.point)
  return anchor.selectedEndpoint === 'start' ? projection?.startDistanceM : projection?.endDistanceM
}

export function showAnchorDistance(
  viewport: Viewport,
  inputKind: 'wall-anchor' | 'wall-anchor-end',
  anchor: WallEndAnchor,
): void {
  viewport.state.setMeasurement({
    ...WALL_READING,
    label: anchor.selectedEndpoint === 'start' ? 'Размер от начала' : 'Размер от конца',
    valueMm: wholeMm(anchorDistanceM(viewport, anchor) ?? 0),
    inputKind,
    state: inputKind === 'wall-anchor' || anchor.exact ? 'ready' : 'live',
  })
}

/** Without a line the value is still to be typed: Enter alone takes none. */
export function showVector(viewport: Viewport, line?: Line3): void {
  viewport.state.setMeasurement({
    ...WALL_READING,
    label: 'Длина стены',
    ...(line && vectorOf(viewport, line)),
    inputKind: 'wall-vector',
    state: 'live',
  })
}

export function wallDimension(viewport: Viewport, line: Line3): Dimension {
  const { valueMm, angleDeg } = vectorOf(viewport, line)
  return {
    id: 'wall',
    ...line,
    text: angleDeg === undefined ? `${valueMm} мм` : `${valueMm} мм; ${angleDeg}°`,
  }
}

/** The two parts into which an anchored point divides its wall. */
export function anchorDimensions(viewport: Viewport, idPrefix: string, anchor: WallEndAnchor): Dimension[] {
  const wall = viewport.geometry().centerlineByWallId.get(anchor.wallId)
  const point = projectOntoWall(viewport.state.project.building, anchor.wallId, anchor.point)?.point
  if (!wall || !point) return []
  return [
    { id: `${idPrefix}-0`, start: wall.start, end: point, active: anchor.selectedEndpoint === 'start' },
    { id: `${idPrefix}-1`, start: point, end: wall.end, active: anchor.selectedEndpoint === 'end' },
  ]
}

/** The angle is that of the joint with the wall before, or the bearing of a first wall. */
function vectorOf({ state }: Viewport, { start, end }: Line3): { valueMm: number; angleDeg?: number } {
  const direction = direction2d(start, end)
  const previous = state.wallPreviousDirection
  const angleDeg =
    direction && angleLabelDeg(previous ? wallJoinAngleDeg(previous, direction) : bearingDeg(direction))
  // A bearing a hair below 360° is rounded up to it.
  return { valueMm: wholeMm(planDistance(start, end)), angleDeg: angleDeg === 360 ? 0 : angleDeg }
}
