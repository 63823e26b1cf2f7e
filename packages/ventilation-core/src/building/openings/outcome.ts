/*
 * Gives building edits one result shape, in which a refusal still holds a building, an empty one
 * if there was none to begin with.
 */
import { emptyBuilding } from '../model.ts'
import type { Building, WallOpening } from '../types.ts'

/** It carries the building as it was. */
export interface RefusedEdit {
  ok: false
  building: Building
  message: string
}

export type BuildingEdit = { ok: true; building: Building; opening?: WallOpening } | RefusedEdit

export function refusedEdit(building: Building | undefined, message: string): RefusedEdit {
  return { ok: false, building: building ?? emptyBuilding(), message }
}
