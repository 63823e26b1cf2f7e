/*
 * Adds, resizes, renames and removes openings, giving back a new building or a refusal with a
 * message. Apart from removal, the edits work on normalized openings, in which each has a name and
 * openings that share one are of one type; they then keep that rule in their result. Adding and
 * resizing also check the placement on the wall. Renaming has a separate check that reports which
 * openings a name would cover, and the edit runs the same check again before it writes.
 */
import { findOpening, openingsOf } from '../lookup.ts'
import { emptyBuilding, withOpenings } from '../model.ts'
import type { Building, Levels, WallOpening } from '../types.ts'
import {
  nextOpeningName,
  normalizeOpening,
  normalizeOpenings,
  OpeningNamer,
  openingTypeCode,
} from './naming.ts'
import { type BuildingEdit, refusedEdit } from './outcome.ts'
import { validateOpeningPlacement } from './placement.ts'

const NAME_TAKEN = 'Это имя уже используется для объектов с другими параметрами'

/** `thermalResistance` or `fillVisible` given without a value removes that field. */
export type OpeningPatch = Partial<
  Pick<WallOpening, 'widthMm' | 'heightMm' | 'sillHeightM' | 'thermalResistance' | 'fillVisible'>
>

type OpeningRename =
  | { ok: true; openingIds: string[]; selectedCount: number; confirmationRequired: boolean }
  | { ok: false; message: string }

export function placeOpening(
  building: Building | undefined,
  levels: Levels,
  candidate: WallOpening,
): BuildingEdit {
  // Normalizing first matters for both name steps below: the next free number and the clash test
  // must see the names that will be stored.
  const openings = normalizeOpenings(openingsOf(building))
  const cleaned = normalizeOpening(candidate)
  const opening = { ...cleaned, name: cleaned.name ?? nextOpeningName(openings, cleaned.kind) }
  // A typed name that belongs to another type is refused here. Left to a later normalization, it
  // would be silently replaced by a numbered one.
  if (namesAnotherType(openings, opening.name, openingTypeCode(opening)))
    return refusedEdit(building, NAME_TAKEN)

  const placement = validateOpeningPlacement(building, levels, opening)
  if (!placement.valid) return refusedEdit(building, placement.message)
  return { ok: true, building: withOpenings(building ?? emptyBuilding(), [...openings, opening]), opening }
}

export function updateOpenings(
  building: Building | undefined,
  levels: Levels,
  openingIds: readonly string[],
  patch: OpeningPatch,
): BuildingEdit {
  const [first] = listedOpenings(building, openingIds)
  if (!building || !first) return refusedEdit(building, 'Проём не найден')

  const listed = new Set(openingIds)
  const before = normalizeOpenings(openingsOf(building))
  // The patch is spread over the opening, so a field given as undefined overwrites the old value
  // and normalizeOpening then drops it.
  const after = before.map(opening =>
    listed.has(opening.id) ? normalizeOpening({ ...opening, ...patch }) : opening,
  )
  // All changes go into one trial building before any is checked, so two widened neighbours are
  // measured against each other's new size and not the old one.
  const trial = withOpenings(building, after)
  for (const opening of after) {
    if (!listed.has(opening.id)) continue
    const placement = validateOpeningPlacement(trial, levels, opening)
    if (!placement.valid) return refusedEdit(building, placement.message)
  }
  const updated = withOpenings(building, resolveOpeningNameConflicts(before, after))
  // The reported opening is the one listed first among the ids that exist, read from the result so
  // that it carries its final name.
  return { ok: true, building: updated, opening: findOpening(updated, first.id) }
}

/** A name stays with the type that bore it; openings that have left that type get a new name together. */
function resolveOpeningNameConflicts(before: WallOpening[], after: WallOpening[]): WallOpening[] {
  // The patch cannot hold a name, so the bearers here are the same openings as before, and new
  // numbers start above all names in use.
  const namer = new OpeningNamer(after)
  const bearersAfter = Map.groupBy(after, opening => opening.name)
  const newNames = new Map<string, string>()
  // Normalized input has one type per name, so the first bearer's old type stands for all.
  // Example: three windows of 1000 mm share "Окно 1" and one becomes 1200 mm; the 1000 mm group
  // keeps the name and the other gets the next number.
  for (const [name, [firstBearer]] of Map.groupBy(before, opening => opening.name)) {
    const types = Map.groupBy(bearersAfter.get(name) ?? [], openingTypeCode)
    // With a single type left, either nothing changed or all bearers changed alike, and the name
    // can stay.
    if (types.size < 2) continue
    types.delete(openingTypeCode(firstBearer!))
    for (const group of types.values()) {
      const newName = namer.next(group[0]!.kind)
      for (const { id } of group) newNames.set(id, newName)
    }
  }
  return after.map(opening => {
    const name = newNames.get(opening.id)
    return name ? { ...opening, name } : opening
  })
}

/** A name goes to openings of one type only: of a mixed list, to the type that is listed most often. */
export function validateOpeningRename(
  building: Building | undefined,
  openingIds: readonly string[],
  name: string,
): OpeningRename {
  if (!name.trim()) return { ok: false, message: 'Имя не может быть пустым' }
  const listed = listedOpenings(building, openingIds)
  if (listed.length === 0) return { ok: false, message: 'Окна или проёмы не выбраны' }

  const types = [...Map.groupBy(listed, openingTypeCode)]
  // Groups come in the order of the ids and only a strictly larger one takes over, so a tie goes
  // to the type listed first.
  const [type, group] = types.reduce((largest, next) => (next[1].length > largest[1].length ? next : largest))
  // The clash is sought in the whole building, not just in the selection.
  if (namesAnotherType(openingsOf(building), name.trim(), type)) return { ok: false, message: NAME_TAKEN }
  return {
    ok: true,
    openingIds: group.map(opening => opening.id),
    selectedCount: listed.length,
    confirmationRequired: types.length > 1,
  }
}

export function renameOpenings(
  building: Building | undefined,
  openingIds: readonly string[],
  name: string,
): BuildingEdit {
  const named = withOpenings(building ?? emptyBuilding(), normalizeOpenings(openingsOf(building)))
  const rename = validateOpeningRename(named, openingIds, name)
  if (!rename.ok) return refusedEdit(building, rename.message)

  const listed = new Set(openingIds)
  // Nothing is renamed in part: the covered group must be as large as the set of ids. An unknown
  // id counts in that set too, so one known id beside an unknown one is refused.
  if (rename.openingIds.length < listed.size) {
    return refusedEdit(building, 'Имя можно применить только к объектам с одинаковыми параметрами')
  }
  const renamed = withOpenings(
    named,
    openingsOf(named).map(opening => (listed.has(opening.id) ? { ...opening, name: name.trim() } : opening)),
  )
  return { ok: true, building: renamed, opening: findOpening(renamed, rename.openingIds[0]!) }
}

/**
 * Ids that match nothing are ignored, and without a building the result is undefined, not an empty
 * building.
 */
export function removeOpenings(
  building: Building | undefined,
  openingIds: readonly string[],
): Building | undefined {
  const removed = new Set(openingIds)
  return (
    building &&
    withOpenings(
      building,
      openingsOf(building).filter(opening => !removed.has(opening.id)),
    )
  )
}

/** The openings that the ids name, each once, in the order of the ids. */
export function listedOpenings(building: Building | undefined, ids: readonly string[]): WallOpening[] {
  return [...new Set(ids)].flatMap(id => findOpening(building, id) ?? [])
}

/**
 * Names are compared exactly, so callers pass a trimmed one.
 */
function namesAnotherType(openings: readonly WallOpening[], name: string, type: string): boolean {
  return openings.some(other => other.name === name && openingTypeCode(other) !== type)
}
