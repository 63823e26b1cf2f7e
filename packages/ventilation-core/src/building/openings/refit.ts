import { clamp } from '../../numbers.ts'
import { openingsOf } from '../lookup.ts'
import { emptyBuilding, withOpenings } from '../model.ts'
import { PLAN_TOLERANCE_M } from '../plan-vectors.ts'
import type { Building, Levels, WallOpening } from '../types.ts'
import { endOffsetM, fitsAmong, headHeightM, type WallExtent, wallExtent } from './fit.ts'
import { normalizeOpenings, openingKindGenitive } from './naming.ts'
import { type BuildingEdit, refusedEdit } from './outcome.ts'

/** After walls have changed, moves each opening to the nearest place where it fits. None is ever dropped. */
export function validateBuildingOpenings(building: Building | undefined, levels: Levels): BuildingEdit {
  const accepted: WallOpening[] = []
  const acceptedByWall = new Map<string, WallOpening[]>()
  for (const opening of normalizeOpenings(openingsOf(building))) {
    const extent = wallExtent(building, levels, opening.wallId)
    if (!extent) return refusedEdit(building, 'Проём потерял связанную стену')
    if (
      opening.widthMm / 1000 > extent.lengthM + PLAN_TOLERANCE_M ||
      opening.heightMm / 1000 > extent.heightM + PLAN_TOLERANCE_M
    ) {
      return refusedEdit(building, `Стена меньше размещённого ${openingKindGenitive(opening)}`)
    }
    const neighbours = acceptedByWall.get(opening.wallId) ?? []
    const placed = fitsAmong(opening, extent, neighbours)
      ? opening
      : nearestPlace(opening, extent, neighbours)
    if (!placed) return refusedEdit(building, 'Окна не помещаются после изменения стены')
    accepted.push(placed)
    acceptedByWall.set(opening.wallId, [...neighbours, placed])
  }
  // The very same building keeps its remembered geometry, as when only ducts were moved.
  if (building && openingsOf(building).every((opening, index) => opening === accepted[index])) {
    return { ok: true, building }
  }
  return { ok: true, building: withOpenings(building ?? emptyBuilding(), accepted) }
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
