import type { EnvelopeCalculation, WallOpening } from '../building/types.ts'
import type { Point3 } from '../point.ts'
import type { ActionResult } from './types.ts'

export interface WallPatch {
  thicknessMm?: number
  heightMm?: number
  /** The wall reaches up to the next level above its own. */
  useNextLevel?: boolean
  thermalResistance?: number
  massPerAreaKgM2?: number
  actualThicknessMm?: number
  envelopeCalculation?: EnvelopeCalculation
  /** Set by the wall calculator; never stored on the wall. */
  source?: 'calculation'
}

/** `thermalResistance` or `fillVisible` given as `undefined` removes that field. */
export type OpeningPatch = Partial<
  Pick<WallOpening, 'widthMm' | 'heightMm' | 'sillHeightM' | 'thermalResistance'> & { fillVisible: boolean }
>

export interface WallActions {
  /** True when walls were added. */
  addWallPoint(point: Point3, anchorWallId?: string): boolean
  finishWall(): void
  cancelWallStepOrExit(): void
  acceptWallStartAnchor(): void
  cycleWallAnchorDimension(): void
  setWallAnchorDistanceMm(distanceMm: number): ActionResult
  cycleWallAlignment(): void
  setWallThicknessMm(thicknessMm: number): void
  enterWallSketch(wallId?: string): void
  generateWalls(): void
  updateSelectedWalls(patch: WallPatch): void
}

export interface OpeningActions {
  addWallOpening(opening: WallOpening): ActionResult
  updateSelectedOpenings(kind: WallOpening['kind'], patch: OpeningPatch): ActionResult
  renameSelectedOpenings(kind: WallOpening['kind'], ids: readonly string[], name: string): ActionResult
  moveWallOpenings(openings: readonly WallOpening[]): ActionResult
  copyWallOpening(
    sourceId: string,
    placement: Pick<WallOpening, 'id' | 'wallId' | 'startOffsetM' | 'sillHeightM'>,
  ): ActionResult
}
