/*
 * Finds walls and openings by id and groups openings by wall; a missing building acts like an
 * empty one.
 */
import { byId, remembered } from '../document/lookup.ts'
import type { Building, Wall, WallOpening } from './types.ts'

/**
 * One shared array for every empty answer, so callers that compare by reference see no change
 * between two empty results.
 */
const NO_OPENINGS: readonly WallOpening[] = []

const openingsByWall = remembered((openings: readonly WallOpening[]) =>
  Map.groupBy(openings, opening => opening.wallId),
)

export function findWall(building: Building | undefined, wallId: string): Wall | undefined {
  return byId(building?.walls).get(wallId)
}

export function findOpening(building: Building | undefined, openingId: string): WallOpening | undefined {
  return byId(building?.openings).get(openingId)
}

export function openingsOf(building: Building | undefined): readonly WallOpening[] {
  return building?.openings ?? NO_OPENINGS
}

export function openingsOfWall(building: Building | undefined, wallId: string): readonly WallOpening[] {
  return openingsByWall(openingsOf(building)).get(wallId) ?? NO_OPENINGS
}
