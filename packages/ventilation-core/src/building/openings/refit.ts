import { clamp } from '../../numbers.ts'
import { openingsOf } from '../lookup.ts'
import { emptyBuilding, withOpenings } from '../model.ts'
import { PLAN_TOLERANCE_M } from '../plan-vectors.ts'
import type { Building, Levels, WallOpening } from '../types.ts'
import {
  endOffsetM,
  fitsAmong,
  headHeightM,
  liesWithinHeight,
  liesWithinLength,
  type WallExtent,
  wallExtent,
} from './fit.ts'
import { moveOpeningAlongChain } from './move.ts'
import { normalizeOpenings, openingDisplayName, openingKindGenitive } from './naming.ts'
import { type RefusedEdit, refusedEdit } from './outcome.ts'

/** With the openings that had to move, as they stand now. */
type Refit = { ok: true; building: Building; displaced: WallOpening[] } | RefusedEdit

/**
 * After walls have changed, moves each opening that no longer fits where it is to the nearest place where it does. None
 * is ever dropped. One that a partition has passed stays, as an opening of the next wall.
 */
export function validateBuildingOpenings(building: Building | undefined, levels: Levels): Refit {
  const openings = normalizeOpenings(openingsOf(building)).map(opening => {
    const extent = wallExtent(building, levels, opening.wallId)
    if (!extent || liesWithinLength(opening, extent)) return opening
    const passed = moveOpeningAlongChain(building, levels, opening, opening.wallId, 0, 0)
    return passed.valid ? passed.opening : opening
  })
  const extents = new Map<WallOpening, WallExtent>()
  for (const opening of openings) {
    const extent = wallExtent(building, levels, opening.wallId)
    if (!extent) return refusedEdit(building, 'Проём потерял связанную стену')
    if (
      opening.widthMm / 1000 > extent.lengthM + PLAN_TOLERANCE_M ||
      opening.heightMm / 1000 > extent.heightM + PLAN_TOLERANCE_M
    ) {
      return refusedEdit(building, `Стена меньше размещённого ${openingKindGenitive(opening)}`)
    }
    extents.set(opening, extent)
  }

  const stands = (opening: WallOpening) =>
    liesWithinLength(opening, extents.get(opening)!) && liesWithinHeight(opening, extents.get(opening)!)
  const { standing = [], displaced = [] } = Object.groupBy(openings, opening =>
    stands(opening) ? 'standing' : 'displaced',
  )
  // Only where there is no other room do those that could stay make way.
  const places =
    placeInTurn([...standing, ...displaced], extents) ?? placeInTurn([...displaced, ...standing], extents)
  if (!places) return refusedEdit(building, 'Окна не помещаются после изменения стены')

  const refitted = openings.map(opening => places.get(opening)!)
  return {
    ok: true,
    // The very same building keeps its remembered geometry, as when only ducts were moved.
    building:
      building && openingsOf(building).every((opening, index) => opening === refitted[index])
        ? building
        : withOpenings(building ?? emptyBuilding(), refitted),
    displaced: refitted.filter((opening, index) => opening !== openings[index]),
  }
}

/** Names what had to move. An opening's name is that of its type, which several may bear. */
export function displacedNotice(displaced: readonly WallOpening[]): string | undefined {
  if (displaced.length === 0) return undefined
  const names = [...Map.groupBy(displaced, openingDisplayName)].map(([name, { length }]) =>
    length > 1 ? `${name} (${length} шт.)` : name,
  )
  return `Не помещалось и сдвинуто: ${names.join(', ')}`
}

/** Where each opening goes when those before it have been placed; nothing when one finds no room. */
function placeInTurn(
  openings: WallOpening[],
  extents: ReadonlyMap<WallOpening, WallExtent>,
): Map<WallOpening, WallOpening> | undefined {
  const places = new Map<WallOpening, WallOpening>()
  const placedByWall = new Map<string, WallOpening[]>()
  for (const opening of openings) {
    const extent = extents.get(opening)!
    const neighbours = placedByWall.get(opening.wallId) ?? []
    const place = fitsAmong(opening, extent, neighbours) ? opening : nearestPlace(opening, extent, neighbours)
    if (!place) return undefined
    places.set(opening, place)
    placedByWall.set(opening.wallId, [...neighbours, place])
  }
  return places
}

function nearestPlace(
  opening: WallOpening,
  extent: WallExtent,
  neighbours: WallOpening[],
): WallOpening | undefined {
  const widthM = opening.widthMm / 1000
  const heightM = opening.heightMm / 1000
  const offsets = candidatePositions(
    opening.startOffsetM,
    extent.lengthM - widthM,
    neighbours.flatMap(other => [other.startOffsetM - widthM, endOffsetM(other)]),
  )
  const sills =
    opening.kind === 'opening'
      ? [0]
      : candidatePositions(
          opening.sillHeightM,
          extent.heightM - heightM,
          neighbours.flatMap(other => [other.sillHeightM - heightM, headHeightM(other)]),
        )

  let nearest: WallOpening | undefined
  let nearestDistance = Number.POSITIVE_INFINITY
  for (const startOffsetM of offsets) {
    for (const sillHeightM of sills) {
      const distance = Math.hypot(startOffsetM - opening.startOffsetM, sillHeightM - opening.sillHeightM)
      if (distance >= nearestDistance) continue
      const moved = { ...opening, startOffsetM, sillHeightM }
      if (!fitsAmong(moved, extent, neighbours)) continue
      nearest = moved
      nearestDistance = distance
    }
  }
  return nearest
}

/** Where it is, against either edge of the wall, or against a neighbour. */
function candidatePositions(current: number, room: number, besideNeighbours: number[]): Set<number> {
  const limit = Math.max(0, room)
  return new Set([current, 0, limit, ...besideNeighbours].map(position => clamp(position, 0, limit)))
}
