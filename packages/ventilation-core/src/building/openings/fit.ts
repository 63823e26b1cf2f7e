/*
 * Answers whether an opening fits on its wall: inside the wall's length and height and clear of
 * the other openings. Widths and heights are in millimetres but offsets and sills in metres, so
 * the edge helpers convert before anything is compared. Comparisons allow a small plan tolerance,
 * which keeps rounding errors from refusing an opening that ends flush.
 */
import { findWall, openingsOfWall } from '../lookup.ts'
import { wallHeightM, wallLengthM } from '../model.ts'
import { PLAN_TOLERANCE_M } from '../plan-vectors.ts'
import type { Building, Levels, WallOpening } from '../types.ts'
import { normalizeOpening } from './naming.ts'

/** The rectangle of a wall's elevation, in which its openings must lie. */
export interface WallExtent {
  lengthM: number
  heightM: number
}

/**
 * Undefined stands for a missing building or wall, or for a wall whose length cannot be told;
 * openingFits treats that as not fitting.
 */
export function wallExtent(
  building: Building | undefined,
  levels: Levels,
  wallId: string,
): WallExtent | undefined {
  const wall = findWall(building, wallId)
  if (!building || !wall) return undefined
  const lengthM = wallLengthM(building, wall)
  return lengthM === undefined ? undefined : { lengthM, heightM: wallHeightM(wall, levels) }
}

export function endOffsetM(opening: WallOpening): number {
  return opening.startOffsetM + opening.widthMm / 1000
}

export function headHeightM(opening: WallOpening): number {
  return opening.sillHeightM + opening.heightMm / 1000
}

/**
 * The lower bound of 1 mm keeps out an empty opening, which would pass the range test.
 */
export function liesWithinLength(opening: WallOpening, { lengthM }: WallExtent): boolean {
  return opening.widthMm >= 1 && liesWithin(opening.startOffsetM, endOffsetM(opening), lengthM)
}

export function liesWithinHeight(opening: WallOpening, { heightM }: WallExtent): boolean {
  return opening.heightMm >= 1 && liesWithin(opening.sillHeightM, headHeightM(opening), heightM)
}

/**
 * A NaN makes both comparisons false, so it counts as outside.
 */
function liesWithin(from: number, to: number, limit: number): boolean {
  return from >= -PLAN_TOLERANCE_M && to <= limit + PLAN_TOLERANCE_M
}

/** Openings that only touch do not overlap. */
export function openingsOverlap(a: WallOpening, b: WallOpening): boolean {
  // Both the horizontal and the vertical ranges must overlap, so openings may stand one above the
  // other. Ranges 1 to 2 m and 2 to 3 m merely touch: 2 is not below 2 minus the tolerance.
  return (
    a.startOffsetM < endOffsetM(b) - PLAN_TOLERANCE_M &&
    b.startOffsetM < endOffsetM(a) - PLAN_TOLERANCE_M &&
    a.sillHeightM < headHeightM(b) - PLAN_TOLERANCE_M &&
    b.sillHeightM < headHeightM(a) - PLAN_TOLERANCE_M
  )
}

/**
 * The wall of the neighbours is not compared, so the caller must pass those of one wall. The
 * ignored id lets an opening be tried against a list that still holds its former self.
 */
export function fitsAmong(
  opening: WallOpening,
  extent: WallExtent,
  neighbours: readonly WallOpening[],
  ignoredOpeningId = opening.id,
): boolean {
  return (
    liesWithinLength(opening, extent) &&
    liesWithinHeight(opening, extent) &&
    !neighbours.some(other => other.id !== ignoredOpeningId && openingsOverlap(opening, other))
  )
}

export function openingFits(
  building: Building | undefined,
  levels: Levels,
  opening: WallOpening,
  ignoredOpeningId = opening.id,
): boolean {
  const extent = wallExtent(building, levels, opening.wallId)
  const neighbours = openingsOfWall(building, opening.wallId)
  return extent !== undefined && fitsAmong(normalizeOpening(opening), extent, neighbours, ignoredOpeningId)
}
