/*
 * Reads a building of unknown shape and returns a sound one, or undefined when there is no list of
 * vertices or walls. The order is essential: vertices are checked against the levels, walls
 * against the vertices that remain, and openings against the walls that remain. A loss thus
 * carries on down to whatever depended on it. Results are built from named fields, so unknown ones
 * do not get through.
 */
import { byId } from '../document/lookup.ts'
import { isFiniteNumber, isNonNegative, isPositive } from '../numbers.ts'
import { MIN_WALL_HEIGHT_M, withOpenings } from './model.ts'
import { fitsAmong, wallExtent } from './openings/fit.ts'
import { normalizeOpening, normalizeOpenings } from './openings/naming.ts'
import type { Building, BuildingVertex, EnvelopeCalculation, Levels, Wall, WallOpening } from './types.ts'

const FALLBACK_THICKNESS_MM = 200

type Stored = Record<string, unknown>

/** Repairs a stored building: whatever cannot be drawn, or refers to something that is gone, is dropped. */
export function normalizeBuilding(raw: unknown, levels: Levels): Building | undefined {
  if (!isStored(raw) || !Array.isArray(raw.vertices) || !Array.isArray(raw.walls)) return undefined
  const vertices = readList(raw.vertices, stored => readVertex(stored, levels))
  const walls = readList(raw.walls, stored => readWall(stored, vertices, levels))
  const building: Building = { vertices, walls }
  // An unknown value leaves the key unset instead of storing a default.
  if (raw.wallPresentation === 'sketch' || raw.wallPresentation === 'generated') {
    building.wallPresentation = raw.wallPresentation
  }
  const openings = Array.isArray(raw.openings) ? readList(raw.openings, readOpening) : []
  // Openings are admitted before `normalizeOpenings` sees them, so those that were dropped have no
  // part in it.
  return withOpenings(building, normalizeOpenings(admitOpenings(building, levels, openings)))
}

/**
 * Arrays pass as well; they fail later, when the fields they lack are checked.
 */
function isStored(value: unknown): value is Stored {
  return typeof value === 'object' && value !== null
}

/**
 * Entries that are not objects are skipped, and one the reader refuses disappears without stopping
 * the rest.
 */
function readList<Item>(list: unknown[], read: (stored: Stored) => Item | undefined): Item[] {
  return list.filter(isStored).flatMap(stored => read(stored) ?? [])
}

/**
 * An id that is not a text finds nothing, so callers need no type check of their own for
 * references.
 */
function referenced<Item extends { id: string }>(list: readonly Item[], id: unknown): Item | undefined {
  return typeof id === 'string' ? byId(list).get(id) : undefined
}

function readVertex({ id, levelId, position }: Stored, levels: Levels): BuildingVertex | undefined {
  const level = referenced(levels, levelId)
  if (typeof id !== 'string' || !level || !isStored(position)) return undefined
  const { x, y, z } = position
  if (!isFiniteNumber(x) || !isFiniteNumber(y) || !isFiniteNumber(z)) return undefined
  // The level decides the height. The stored z is replaced, though a vertex whose z is not a
  // finite number has already been refused.
  return { id, levelId: level.id, position: { x, y, z: level.elevationM } }
}

function readWall(stored: Stored, vertices: BuildingVertex[], levels: Levels): Wall | undefined {
  const start = referenced(vertices, stored.startVertexId)
  const end = referenced(vertices, stored.endVertexId)
  const base = referenced(levels, stored.baseLevelId)
  if (stored.kind !== 'exterior' || typeof stored.id !== 'string') return undefined
  // Both ends naming the same vertex would give a wall without length.
  if (!start || !end || start === end || !base) return undefined

  // A lost top level does not cost the wall: the field is left out, and the height then comes from
  // `heightM` or the default.
  const top = referenced(levels, stored.topLevelId)
  const { heightM, alignment, thermalResistance, massPerAreaKgM2, actualThicknessMm } = stored
  // Optional fields are spread in when they pass their check, so a refused value leaves no key
  // rather than an undefined one. The envelope calculation is cloned, so that the building shares
  // no nested objects with the raw input, but its contents are not checked.
  return {
    id: stored.id,
    kind: 'exterior',
    startVertexId: start.id,
    endVertexId: end.id,
    baseLevelId: base.id,
    ...(top && { topLevelId: top.id }),
    ...(isFiniteNumber(heightM) && heightM >= MIN_WALL_HEIGHT_M && { heightM }),
    thicknessMm: readThicknessMm(stored.thicknessMm),
    alignment: alignment === 'left' || alignment === 'right' ? alignment : 'center',
    ...(isPositive(thermalResistance) && { thermalResistance }),
    ...(isNonNegative(massPerAreaKgM2) && { massPerAreaKgM2 }),
    ...(isNonNegative(actualThicknessMm) && { actualThicknessMm }),
    ...(isStored(stored.envelopeCalculation) && {
      envelopeCalculation: structuredClone<unknown>(stored.envelopeCalculation) as EnvelopeCalculation,
    }),
  }
}

/**
 * Texts are converted, so '300' gives 300. A blank text becomes 0 and an unreadable one NaN, and
 * both end at the fallback.
 */
function readThicknessMm(stored: unknown): number {
  const value = typeof stored === 'string' ? Number(stored) : stored
  return isFiniteNumber(value) && value !== 0 ? wholeMillimetres(value) : FALLBACK_THICKNESS_MM
}

function wholeMillimetres(value: number): number {
  // Rounding alone would turn 0.4 into 0; the floor keeps it at 1.
  return Math.max(1, Math.round(value))
}

function readOpening(stored: Stored): WallOpening | undefined {
  const { id, kind, name, wallId, startOffsetM, sillHeightM, widthMm, heightMm, thermalResistance } = stored
  if (typeof id !== 'string' || typeof wallId !== 'string') return undefined
  if (kind !== 'window' && kind !== 'opening') return undefined
  if (!isFiniteNumber(startOffsetM) || !isFiniteNumber(sillHeightM)) return undefined
  // Sizes must be positive before rounding, so a negative width drops the opening, whereas a
  // negative offset or sill is moved to 0 below.
  if (!isPositive(widthMm) || !isPositive(heightMm)) return undefined
  return normalizeOpening({
    id,
    kind,
    ...(typeof name === 'string' && { name }),
    wallId,
    startOffsetM: Math.max(0, startOffsetM),
    sillHeightM: Math.max(0, sillHeightM),
    widthMm: wholeMillimetres(widthMm),
    heightMm: wholeMillimetres(heightMm),
    ...(isFiniteNumber(thermalResistance) && { thermalResistance }),
    ...(stored.fillVisible === false && { fillVisible: false }),
  })
}

/** Of two openings that overlap, the earlier one stays. */
function admitOpenings(building: Building, levels: Levels, openings: WallOpening[]): WallOpening[] {
  // Holds the openings admitted so far on each wall. One that was refused is not entered and
  // blocks nobody: with spans 0–1, 0.5–1.5 and 1.2–2.2 the second goes and the third stays.
  const admittedByWall = new Map<string, WallOpening[]>()
  return openings.filter(opening => {
    // There is no extent when the wall was dropped, and the opening goes with it.
    const extent = wallExtent(building, levels, opening.wallId)
    const neighbours = admittedByWall.get(opening.wallId) ?? []
    if (!extent || !fitsAmong(opening, extent, neighbours)) return false
    admittedByWall.set(opening.wallId, [...neighbours, opening])
    return true
  })
}
