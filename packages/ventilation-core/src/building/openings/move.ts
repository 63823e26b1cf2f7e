/*
 * Moves openings to new places, either one along a chain of walls in line or several at once.
 * Sliding works in the chain's own coordinate, finds the wall that holds the whole opening and
 * converts back to an offset on that wall. It gives back a placement to inspect, whereas the group
 * move gives back an edited building or a refusal. Both leave the rules of the wall to
 * validateOpeningPlacement.
 */
import { findWall, openingsOf } from '../lookup.ts'
import { emptyBuilding, withOpenings } from '../model.ts'
import { PLAN_TOLERANCE_M } from '../plan-vectors.ts'
import type { Building, Levels, WallOpening } from '../types.ts'
import { chainCoordinate, chainWalls, collinearWallChain, runsWithChain } from '../walls/chain.ts'
import { openingFits } from './fit.ts'
import { normalizeOpening, normalizeOpenings, openingKindLabel } from './naming.ts'
import { type BuildingEdit, refusedEdit } from './outcome.ts'
import {
  missingWallPlacement,
  type OpeningPlacement,
  openingChainSpan,
  validateOpeningPlacement,
} from './placement.ts'

/** Slides an opening along the chain of `chainWallId`. It crosses a joint as a whole and never stands on one. */
export function moveOpeningAlongChain(
  building: Building | undefined,
  levels: Levels,
  source: WallOpening,
  chainWallId: string,
  deltaM: number,
  deltaZ: number,
  excludedOpeningIds: readonly string[] = [source.id],
): OpeningPlacement {
  const opening = normalizeOpening(source)
  const chain = collinearWallChain(building, levels, chainWallId)
  const wall = findWall(building, opening.wallId)
  const span = building && chain && wall && openingChainSpan(opening, wall, building, levels, chain)
  if (!building || !chain || !span) return missingWallPlacement(opening)

  const start = span.start + deltaM
  const end = span.end + deltaM
  // Both edges must lie on the same wall. A wall drawn against the chain has its start at the
  // larger coordinate, hence the minimum and maximum. Going past either end of the chain finds no
  // wall and gives the same refusal as a joint.
  const target = chainWalls(building, levels, chain).find(({ centerline }) => {
    const ends = [chainCoordinate(chain, centerline.start), chainCoordinate(chain, centerline.end)]
    return start >= Math.min(...ends) - PLAN_TOLERANCE_M && end <= Math.max(...ends) + PLAN_TOLERANCE_M
  })
  if (!target) {
    const message = `${openingKindLabel(opening)} не может пересекать стык стены`
    return { opening, valid: false, reason: 'joint', message, chain }
  }

  const wallStart = chainCoordinate(chain, target.centerline.start)
  const forward = runsWithChain(chain, target.centerline)
  // An offset counts from the wall's own start. On a reversed wall starting at 12, an opening from
  // 8.7 to 9.7 has its far edge nearest that start, so the offset is 12 − 9.7 = 2.3.
  const moved = {
    ...opening,
    wallId: target.wall.id,
    startOffsetM: forward ? start - wallStart : wallStart - end,
    sillHeightM: opening.sillHeightM + deltaZ,
  }
  // The endpoint swaps on a reversed wall so that the distance is still measured towards the start
  // of the chain.
  return validateOpeningPlacement(building, levels, moved, forward ? 'start' : 'end', excludedOpeningIds)
}

/** Sets the new places of a group at once, so that its members do not block each other on the way. */
export function moveOpenings(
  building: Building | undefined,
  levels: Levels,
  openings: readonly WallOpening[],
): BuildingEdit {
  const moved = openings.map(normalizeOpening)
  if (moved.length === 0) return refusedEdit(building, 'Проёмы не выбраны')

  const movedIds = moved.map(opening => opening.id)
  const isMoved = new Set(movedIds)
  const others = normalizeOpenings(openingsOf(building)).filter(opening => !isMoved.has(opening.id))
  const trial = withOpenings(building ?? emptyBuilding(), [...others, ...moved])
  for (const opening of moved) {
    // With the whole group excluded, this tests each member against the wall and the openings that
    // stay. The fit test below ignores just the member itself and so finds clashes within the
    // group.
    const placement = validateOpeningPlacement(trial, levels, opening, 'start', movedIds)
    if (!placement.valid) return refusedEdit(building, placement.message)
    if (!openingFits(trial, levels, opening)) {
      return refusedEdit(building, 'Проёмы пересекаются или не помещаются в стене')
    }
  }
  return { ok: true, building: trial, opening: moved[0] }
}
