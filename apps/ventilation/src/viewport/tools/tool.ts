import type { EditorState, OpeningKind, Point3, ProjectFile } from '@marlox/ventilation-core'
import type { ScreenPoint } from '../../scene/screen/projector.ts'
import type { TypedMeasurement } from '../../shell/command-bus.ts'
import type { Pointer } from '../pointing/sight.ts'
import type { Preview } from '../stage/stage.ts'

/** What the user's hand does to the tool in use. A tool lives as long as the viewport and leaves out what it ignores. */
export interface Tool {
  /** The pointer has moved. At most once for a picture, and not while a button is held. */
  frame?(pointer: Pointer): void
  /** The left button goes down, is dragged, and comes up. */
  press?(pointer: Pointer): void
  drag?(pointer: Pointer): void
  release?(pointer: Pointer): void
  /** The pointer has left the viewport, or the system has taken it away. */
  leave?(): void
  /** The window has lost the focus: keys that are held will not be seen to come up. */
  blur?(): void
  /** A value is about to be typed. It goes nowhere unless a measurement is shown. */
  beforeValue?(): void
  typed?(typed: TypedMeasurement): void
  /** Escape, while a measurement is shown. */
  cancelTyped?(): void
  /** True keeps the browser from acting on the key. Keys that go down in a dialog or another field never come. */
  key?(key: ToolKey): boolean | undefined
  /** Tab: the other end, edge or side to measure from. */
  cycleAnchor?(): void
  toggleReference?(): void
  /** The store has changed. Told to every tool, in use or not, between actions and never inside one. */
  changed?(state: EditorState, previous: EditorState): void
  /** What the tool shows now. Asked once for a picture, after anything has happened. */
  picture?(): ToolPicture
}

/** A move under way. It takes the place of the move tool until it ends, so there are never two at once. */
export interface MoveState extends Omit<Tool, 'changed'> {
  readonly kind: 'plain' | 'opening-drag' | 'copy' | 'plane-drag'
  /** The project as it would be, shown in place of the store's. Made anew only when it differs. */
  readonly project?: ProjectFile
  /** Ctrl was tapped. */
  startCopy?(): void
}

export interface ToolKey {
  /** The physical key. */
  code: string
  down: boolean
  repeat: boolean
  inMeasurementField: boolean
}

export interface Dimension {
  id: string
  start: Point3
  end: Point3
  /** The distance of the ends when absent. */
  text?: string
  /** The one that a typed value would set. */
  active?: boolean
}

/** Points are the model's: the viewport projects them anew whenever the view moves. */
export interface ToolPicture {
  preview?: Preview
  marquee?: { start: ScreenPoint; current: ScreenPoint }
  /** The length of the wall being drawn, with arrowheads. */
  wallDimension?: Dimension
  /** Along the wall that a point is measured on, and the clearances of a moved wall. */
  auxiliaryDimensions?: Dimension[]
  windowDimensions?: Dimension[]
  /** An opening on the face of a wall. Corners: bottom start, bottom end, top end, top start. */
  placement?: { kind: OpeningKind; corners: readonly Point3[]; valid: boolean; anchor?: 'start' | 'end' }
  /** An opening that hangs at the pointer for want of a wall. */
  freeOpening?: { kind: OpeningKind; widthMm: number; heightMm: number }
  /** The height of the section plane being dragged. */
  planeElevationM?: number
}
