import type { PlanVector } from '../building/plan-vectors.ts'
import type { WallAlignment } from '../building/types.ts'
import type { WallAnchor } from '../building/walls/anchors.ts'
import type { InlineComponentKind, ProjectFile, SelectionGroup, TerminalKind } from '../document/types.ts'
import type { Point3 } from '../point.ts'

export type EditorTool =
  'select' | 'move' | 'line' | 'point' | 'source' | 'measure' | 'component' | 'wall' | 'window' | 'opening'

export type SaveState = 'saved' | 'saving' | 'unsaved'
export type ViewProjection = 'perspective' | 'parallel'

export type MeasurementInputKind =
  | 'wall-vector'
  | 'wall-thickness'
  | 'wall-anchor'
  | 'wall-anchor-end'
  | 'wall-clearance'
  | 'window-size'
  | 'opening-size'
  | 'window-position'
  | 'opening-position'

/** What the measurement field shows, and where a value typed into it goes. */
export interface Measurement {
  owner: 'line' | 'measure' | 'move' | 'wall' | 'window' | 'opening'
  label: string
  valueMm?: number
  /** The height of a size, or the elevation of a window's position. */
  secondaryValueMm?: number
  angleDeg?: number
  /** How typed text is read; absent for a plain length. */
  inputKind?: MeasurementInputKind
  editable: boolean
  /** "live" follows the pointer; "ready" can be committed. */
  state: 'live' | 'ready'
}

export interface EditorState {
  project: ProjectFile
  tool: EditorTool
  /** The one of `selectedIds` that the properties panel shows. */
  selectedId?: string
  selectedIds: string[]
  activeSelectionGroup?: SelectionGroup
  propertyHighlightIds?: string[]
  hoverPoint?: Point3
  inferenceLabel?: string
  /** What the last edit did besides what it was made for. */
  notice?: string
  lineStartNodeId?: string
  /** The line made its start node, and no duct uses it yet. */
  lineStartCreated: boolean
  wallStartPoint?: Point3
  wallStartAnchor?: WallAnchor
  wallPreviousDirection?: PlanVector
  wallAlignment: WallAlignment
  wallThicknessMm: number
  wallSketchEditing: boolean
  viewProjection: ViewProjection
  /** Ducts are drawn at their size rather than as lines. */
  volumeMode: boolean
  /** "source" places supply terminals. */
  activeTerminalKind: TerminalKind | 'source'
  activeComponentKind: InlineComponentKind
  moveActive: boolean
  sectionPlaneSettings: boolean
  calibrationUnderlayId?: string
  measurement?: Measurement
  /** Documents to undo to, oldest first. */
  history: ProjectFile[]
  /** Documents to redo to, next first. */
  future: ProjectFile[]
  saveState: SaveState
  /** Grows whenever a calculation under way would no longer belong to the document. */
  calculationRevision: number
}

export function initialState(project: ProjectFile): EditorState {
  return {
    project,
    tool: 'select',
    selectedIds: [],
    lineStartCreated: false,
    ...WALL_DEFAULTS,
    wallAlignment: 'center',
    viewProjection: 'perspective',
    volumeMode: false,
    activeTerminalKind: 'supply',
    activeComponentKind: 'balancing-damper',
    moveActive: false,
    sectionPlaneSettings: false,
    history: [],
    future: [],
    saveState: 'saved',
    calculationRevision: 0,
  }
}

// Pieces of state to spread into a change: each puts one thing that is under way back to rest.

export const NO_SELECTION = {
  selectedId: undefined,
  selectedIds: [],
  activeSelectionGroup: undefined,
} satisfies Partial<EditorState>

export const NO_LINE = { lineStartNodeId: undefined, lineStartCreated: false } satisfies Partial<EditorState>

export const NO_WALL_DRAWING = {
  wallStartPoint: undefined,
  wallStartAnchor: undefined,
  wallPreviousDirection: undefined,
} satisfies Partial<EditorState>

export const NO_GESTURE = { moveActive: false, sectionPlaneSettings: false } satisfies Partial<EditorState>

export const NO_HOVER = { hoverPoint: undefined, inferenceLabel: undefined } satisfies Partial<EditorState>

export const NO_CALIBRATION = {
  calibrationUnderlayId: undefined,
  measurement: undefined,
} satisfies Partial<EditorState>

export const WALL_DEFAULTS = { wallThicknessMm: 250, wallSketchEditing: false } satisfies Partial<EditorState>
