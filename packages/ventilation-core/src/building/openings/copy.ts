/*
 * Copies an opening to another place in the building. A candidate takes over the source's fields
 * under a new id and place, is evaluated, and is then placed to give a new document. Any refusal
 * returns the document it was given together with a message, so a failed copy changes nothing.
 * Holding a copy in line with its source is a separate step for the caller: `commit` uses the
 * placement as it stands.
 */
import { findOpening, findWall } from '../lookup.ts'
import { wallCenterline, wallPresentationOf } from '../model.ts'
import type { Building, Levels, OpeningKind, WallOpening } from '../types.ts'
import { placeOpening } from './edit.ts'
import { validateOpeningPlacement } from './placement.ts'

/** The part of the project that copying reads and changes. */
interface BuildingDocument {
  building?: Building
  floors: Levels
}

/** The id of a copy and where it goes. */
export type CopyPlacement = Pick<WallOpening, 'id' | 'wallId' | 'startOffsetM' | 'sillHeightM'>

export type OpeningAxisMode = 'along' | 'vertical'

type CopyEvaluation = { valid: true } | { valid: false; message: string }

type CopyOutcome<Document> =
  { document: Document; ok: true } | { document: Document; ok: false; message: string }

/** Holds a copy to the line of its source: at the same elevation, or straight above or below it. */
export function copiedOpeningElevation<Candidate extends WallOpening>(
  document: BuildingDocument,
  source: WallOpening,
  candidate: Candidate,
  axisMode?: OpeningAxisMode,
  keepAsPlaced = false,
): Candidate {
  // This kind has its sill at 0 whatever the axis mode, so it is never aligned by elevation.
  if (source.kind === 'opening') return { ...candidate, sillHeightM: 0 }
  if (!axisMode || keepAsPlaced) return candidate
  const sourceBase = baseElevationM(document, source.wallId)
  const candidateBase = baseElevationM(document, candidate.wallId)
  // Without both bases the elevations cannot be compared, and the candidate stays as it was.
  if (sourceBase === undefined || candidateBase === undefined) return candidate

  // Sills are measured from their own wall's base, so the height must be converted. A source sill
  // of 0.9 on a base of 3 m lies at 3.9; on a wall based at 2.8 that is a sill of 1.1.
  if (axisMode === 'along')
    return { ...candidate, sillHeightM: sourceBase + source.sillHeightM - candidateBase }
  // The copy goes back to the source's wall and offset and keeps just its height. A candidate sill
  // of 0.9 on a base of 3 m becomes 3.9 over a source wall based at 0.
  return {
    ...candidate,
    wallId: source.wallId,
    startOffsetM: source.startOffsetM,
    sillHeightM: candidateBase + candidate.sillHeightM - sourceBase,
  }
}

function baseElevationM({ building, floors }: BuildingDocument, wallId: string): number | undefined {
  const wall = findWall(building, wallId)
  return building && wall && wallCenterline(wall, building, floors)?.start.z
}

function getSource(document: BuildingDocument, id: string): WallOpening | undefined {
  return findOpening(document.building, id)
}

/**
 * Type, size, name and the other fields come from the source through the spread; the placement
 * sets the rest.
 */
function createCandidate(
  source: WallOpening,
  placement: Omit<CopyPlacement, 'id'>,
  newId: string,
): WallOpening {
  return {
    ...source,
    id: newId,
    wallId: placement.wallId,
    startOffsetM: placement.startOffsetM,
    sillHeightM: source.kind === 'opening' ? 0 : placement.sillHeightM,
  }
}

/**
 * The first obstacle found gives the message. A missing building counts as generated and so passes
 * the first two checks, leaving the answer to the placement check.
 */
function evaluate({ building, floors }: BuildingDocument, candidate: WallOpening): CopyEvaluation {
  if (wallPresentationOf(building) !== 'generated')
    return { valid: false, message: 'Сначала сформируйте стены' }
  if (findOpening(building, candidate.id)) return { valid: false, message: 'Копии нужен новый идентификатор' }
  return validateOpeningPlacement(building, floors, candidate)
}

function commit<Document extends BuildingDocument>(
  document: Document,
  sourceId: string,
  placement: CopyPlacement,
): CopyOutcome<Document> {
  const source = getSource(document, sourceId)
  if (!source) return { document, ok: false, message: 'Исходный объект не найден' }
  const candidate = createCandidate(source, placement, placement.id)
  const evaluation = evaluate(document, candidate)
  if (!evaluation.valid) return { document, ok: false, message: evaluation.message }

  // Placing can still refuse after a good evaluation, so its own result is checked too.
  const placed = placeOpening(document.building, document.floors, candidate)
  if (!placed.ok) return { document, ok: false, message: placed.message }
  // A shallow copy: the other parts of the document are shared with the old one, which stays as it
  // was.
  return { document: { ...document, building: placed.building }, ok: true }
}

export const openingCopyStrategy = { getSource, createCandidate, evaluate, commit }

/**
 * Both kinds share one strategy; their differing sills are handled inside it by `kind`.
 */
export const copyStrategies: Record<OpeningKind, typeof openingCopyStrategy> = {
  window: openingCopyStrategy,
  opening: openingCopyStrategy,
}
