import { emptyBuilding } from '../model.ts'
import type { Building, WallOpening } from '../types.ts'

/** A refusal carries the building as it was. */
export type BuildingEdit =
  { ok: true; building: Building; opening?: WallOpening } | { ok: false; building: Building; message: string }

export function refusedEdit(building: Building | undefined, message: string): BuildingEdit {
  return { ok: false, building: building ?? emptyBuilding(), message }
}
