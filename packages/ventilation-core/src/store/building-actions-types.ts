import type { CopyPlacement } from '../building/openings/copy.ts'
import type { OpeningPatch } from '../building/openings/edit.ts'
import type { OpeningKind, WallOpening } from '../building/types.ts'
import type { WallPatch } from '../building/walls/wall-patch.ts'
import type { Point3 } from '../point.ts'
import type { ActionResult } from './action-result.ts'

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
  updateSelectedWalls(patch: WallPatch): ActionResult
}

export interface OpeningActions {
  addWallOpening(opening: WallOpening): ActionResult
  updateSelectedOpenings(kind: OpeningKind, patch: OpeningPatch): ActionResult
  renameSelectedOpenings(kind: OpeningKind, ids: readonly string[], name: string): ActionResult
  moveWallOpenings(openings: readonly WallOpening[]): ActionResult
  copyWallOpening(sourceId: string, placement: CopyPlacement): ActionResult
}
