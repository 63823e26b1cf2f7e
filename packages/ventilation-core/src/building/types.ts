import type { EnvelopeInput, EnvelopeResult } from '@marlox/thermal-core/types'
import type { Point3 } from '../point.ts'

/** The exterior walls of the object, drawn level by level between shared vertices. */
export interface Building {
  vertices: BuildingVertex[]
  /** In creation order. */
  walls: Wall[]
  /** Left out when there are none. */
  openings?: WallOpening[]
  /** A missing value counts as "generated". */
  wallPresentation?: WallPresentation
}

/** Walls are drawn, moved and deleted as a sketch; once generated they are bodies that take openings. */
export type WallPresentation = 'sketch' | 'generated'

export interface BuildingVertex {
  id: string
  levelId: string
  /** `z` always equals the elevation of the level. */
  position: Point3
}

/** Where the body lies, seen along the reference line from start to end. */
export type WallAlignment = 'center' | 'left' | 'right'

export type WallEndpoint = 'start' | 'end'

export interface Wall {
  id: string
  kind: 'exterior'
  startVertexId: string
  endVertexId: string
  baseLevelId: string
  /** Writers keep only one of `topLevelId` and `heightM`. */
  topLevelId?: string
  heightM?: number
  thicknessMm: number
  alignment: WallAlignment
  /** m²·K/W */
  thermalResistance?: number
  massPerAreaKgM2?: number
  /** Of the real construction, which the drawn `thicknessMm` need not follow. */
  actualThicknessMm?: number
  envelopeCalculation?: EnvelopeCalculation
}

export type CalculatedWallField = 'thermalResistance' | 'massPerAreaKgM2' | 'actualThicknessMm'

/** The wall calculator's record. The model carries it unchecked, so a damaged file may lack any field. */
export interface EnvelopeCalculation {
  input: EnvelopeInput
  result: EnvelopeResult
  methodVersion: string
  climateCatalogVersion: string
  /** The wall's fields that were changed by hand after the calculation was applied. */
  overriddenFields: CalculatedWallField[]
}

/** An "opening" is a doorway: it starts at the wall's base. */
export type OpeningKind = 'window' | 'opening'

export interface WallOpening {
  id: string
  kind: OpeningKind
  /** The label of a type: all openings of one name are alike. */
  name?: string
  wallId: string
  /** Along the wall's reference line, from the start vertex to the opening's start edge. */
  startOffsetM: number
  /** Above the wall's base; always 0 for a doorway. */
  sillHeightM: number
  widthMm: number
  heightMm: number
  /** m²·K/W */
  thermalResistance?: number
  /** Only on a doorway whose door leaf is not drawn. */
  fillVisible?: false
}

/** What the building needs to know of the project's levels. */
export type Levels = readonly { id: string; elevationM: number }[]

export type WallSide = 'left' | 'right'

/** The four corners of a wall in plan, at its base. */
export type FaceCorners = Record<WallEndpoint, Record<WallSide, Point3>>
