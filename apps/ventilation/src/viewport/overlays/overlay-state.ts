/*
 * Works out what is to be drawn over the canvas, as a plain record in viewport pixels. overlaysOf
 * takes the viewport and the picture of the tool in use, projects model points with the stage's
 * current projector, and leaves undefined whatever is not to show. The placement is found first,
 * because both the cursor and the window dimensions depend on its anchor. Nothing here changes the
 * viewport: the router stores the record, and OverlayLayer renders it.
 */
import {
  clamp,
  type EditorTool,
  type OpeningKind,
  type SelectionMode,
  wholeMm,
} from '@marlox/ventilation-core'
import { type DimensionLabel, projectDimensionLabel } from '../../scene/screen/dimension-label.ts'
import { isOnScreen, type Projector, type ScreenPoint } from '../../scene/screen/projector.ts'
import { selectionModeFromModifiers } from '../tools/select.ts'
import type { Dimension, ToolPicture } from '../tools/tool.ts'
import type { Viewport } from '../viewport.ts'
import { besideCursor, spreadLabels } from './spread-labels.ts'

export type Cursor = { at: ScreenPoint } & (
  | { kind: 'orbit' | 'pan' }
  | { kind: 'select'; mode: SelectionMode }
  | { kind: 'move'; copying: boolean }
  | { kind: 'anchor' }
  | { kind: 'badge'; tool: EditorTool; calibrating: boolean }
)

export interface ShownDimension extends DimensionLabel {
  id: string
  role: 'wall' | 'auxiliary' | 'window'
  active: boolean
}

/** What is drawn over the canvas, in pixels of the viewport. */
export interface Overlays {
  /** A drawn cursor stands in for the system's. */
  systemCursorHidden: boolean
  coveredRightPx: number
  cursor?: Cursor
  marquee?: { start: ScreenPoint; current: ScreenPoint }
  freeOpening?: { kind: OpeningKind; at: ScreenPoint; widthPx: number; heightPx: number }
  placement?: { kind: OpeningKind; points: ScreenPoint[]; valid: boolean; anchor?: ScreenPoint }
  hint?: { message: string; at: ScreenPoint; widthPx: number }
  snapMarker?: ScreenPoint
  dimensions?: ShownDimension[]
  planeReadout?: { at: ScreenPoint; elevationMm: number }
}

export const NO_OVERLAYS: Overlays = { systemCursorHidden: false, coveredRightPx: 0 }

/**
 * With the other tools the system's cursor stays visible and a badge goes with it, except during
 * navigation, which hides it for every tool.
 */
const TOOLS_WITH_DRAWN_CURSOR: EditorTool[] = ['select', 'move', 'window', 'opening']
const HINT_MARGIN_PX = 12
const HINT_HEIGHT_PX = 64

export function overlaysOf(viewport: Viewport, picture: ToolPicture): Overlays {
  const { navigation, pointer, snapMarker, coveredRightPx } = viewport
  const { tool } = viewport.state
  const { freeOpening, planeElevationM } = picture
  const toScreen = viewport.stage.rig.projector()
  const calm = !navigation
  // Undefined while the pointer is outside or the view is being navigated, which also removes the
  // free opening, the snap marker and the plane readout.
  const at = viewport.pointerInside && calm ? pointer : undefined
  const placement = calm ? placementOf(picture, toScreen) : undefined
  const cursor = cursorOf(viewport, placement?.anchor !== undefined)

  // The free opening's size ignores the zoom: 1200 mm of width gives 100 px, while 300 mm would
  // give 25 and is raised to 38.
  return {
    systemCursorHidden: !calm || TOOLS_WITH_DRAWN_CURSOR.includes(tool),
    coveredRightPx,
    cursor,
    marquee: picture.marquee,
    freeOpening: at &&
      freeOpening && {
        at,
        kind: freeOpening.kind,
        widthPx: clamp(freeOpening.widthMm / 12, 38, 150),
        heightPx: clamp(freeOpening.heightMm / 12, 18, 90),
      },
    placement,
    hint: hintOf(viewport),
    snapMarker: at && snapMarker?.tool === tool ? toScreen(snapMarker.point) : undefined,
    dimensions: dimensionsOf(picture, calm, toScreen, placement?.anchor),
    planeReadout:
      at && planeElevationM !== undefined ? { at, elevationMm: wholeMm(planeElevationM) } : undefined,
  }
}

function cursorOf(viewport: Viewport, anchored: boolean): Cursor | undefined {
  const { pointer: at, navigation, gesture } = viewport
  const { tool, calibrationUnderlayId } = viewport.state
  // The last pointer is still remembered after it leaves the viewport, so its presence alone does
  // not mean that it is inside.
  if (!at || !viewport.pointerInside) return undefined
  if (navigation) return { at, kind: navigation }
  if (tool === 'select') return { at, kind: 'select', mode: selectionModeFromModifiers(at.shift, at.alt) }
  if (tool === 'move') return { at, kind: 'move', copying: gesture?.kind === 'copy' }
  // On a wall, the anchor at the opening's corner is the cursor.
  if (tool === 'window' || tool === 'opening') return anchored ? undefined : { at, kind: 'anchor' }
  return { at, kind: 'badge', tool, calibrating: tool === 'measure' && calibrationUnderlayId !== undefined }
}

function placementOf({ placement }: ToolPicture, toScreen: Projector): Overlays['placement'] {
  const points = placement?.corners.map(toScreen)
  // One corner on screen is enough, and then all of them are kept, because the outline and its
  // diagonals need the full set.
  if (!placement || !points?.some(isOnScreen)) return undefined
  const { kind, valid, anchor } = placement
  return { kind, valid, points, anchor: anchor && points[anchor === 'start' ? 0 : 1] }
}

function hintOf({ hint, stage, coveredRightPx }: Viewport): Overlays['hint'] {
  if (!hint) return undefined
  const width = stage.rig.width - coveredRightPx
  const widthPx = clamp(width - 2 * HINT_MARGIN_PX, 160, 280)
  // The near margin wins when there is too little room. With 700 px uncovered and a hint 280 px
  // wide, x stays between 12 and 408.
  const held = (value: number, end: number) => Math.max(HINT_MARGIN_PX, Math.min(value, end - HINT_MARGIN_PX))
  const at = { x: held(hint.at.x, width - widthPx), y: held(hint.at.y, stage.rig.height - HINT_HEIGHT_PX) }
  return { message: hint.message, at, widthPx }
}

function dimensionsOf(
  picture: ToolPicture,
  calm: boolean,
  toScreen: Projector,
  anchor?: ScreenPoint,
): ShownDimension[] | undefined {
  const show = (role: ShownDimension['role'], dimensions: Dimension[] = []) =>
    dimensions.flatMap(({ id, start, end, text, active = false }) => {
      const label = projectDimensionLabel(start, end, toScreen, text)
      return label ? { ...label, id, role, active } : []
    })
  // Order decides who gives way: spreadLabels leaves earlier texts in place and lifts later ones,
  // so the wall's figure stays put. Window texts move aside from the cursor first, so that the
  // spreading sees where they end up.
  const shown = [
    ...show('wall', picture.wallDimension && [picture.wallDimension]),
    ...show('auxiliary', picture.auxiliaryDimensions),
    ...show('window', calm ? picture.windowDimensions : []).map(label => besideCursor(label, anchor)),
  ]
  // A new empty array would differ from the last one in the router's shallow comparison and cause
  // a needless render.
  return shown.length > 0 ? spreadLabels(shown) : undefined
}
