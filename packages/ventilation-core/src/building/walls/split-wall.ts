import { endOffsetM } from '../openings/fit.ts'
import { PLAN_TOLERANCE_M, planDistance } from '../plan-vectors.ts'
import type { Building, BuildingVertex, Wall, WallOpening } from '../types.ts'

/**
 * Cuts a wall of a working copy, in place, at a vertex that lies on it. The first part keeps the wall's id;
 * the second is appended and returned.
 */
export function splitWallAtVertex(
  building: Building,
  wall: Wall,
  vertexId: string,
  wallIndexById: Map<string, number>,
  vertexById: ReadonlyMap<string, BuildingVertex>,
): Wall | undefined {
  const position = wallIndexById.get(wall.id)
  if (position === undefined || vertexId === wall.startVertexId || vertexId === wall.endVertexId)
    return undefined

  const second = { ...wall, id: crypto.randomUUID(), startVertexId: vertexId }
  building.walls[position] = { ...wall, endVertexId: vertexId }
  wallIndexById.set(second.id, building.walls.push(second) - 1)

  const [start, cut, end] = [wall.startVertexId, vertexId, wall.endVertexId].map(id => vertexById.get(id))
  if (building.openings && start && cut && end) {
    const firstM = planDistance(start.position, cut.position)
    const secondM = Math.max(0, planDistance(start.position, end.position) - firstM)
    building.openings = building.openings.map(opening =>
      opening.wallId === wall.id ? openingAfterSplit(opening, firstM, secondM, second.id) : opening,
    )
  }
  return second
}

function openingAfterSplit(
  opening: WallOpening,
  firstM: number,
  secondM: number,
  secondId: string,
): WallOpening {
  if (opening.startOffsetM >= firstM - PLAN_TOLERANCE_M) {
    return { ...opening, wallId: secondId, startOffsetM: Math.max(0, opening.startOffsetM - firstM) }
  }
  if (endOffsetM(opening) <= firstM + PLAN_TOLERANCE_M) return opening

  // It stands on the cut and goes to the longer part; where neither holds it, the later re-fit refuses the edit.
  const widthM = opening.widthMm / 1000
  if (firstM >= widthM && firstM >= secondM) return { ...opening, startOffsetM: firstM - widthM }
  if (secondM >= widthM) return { ...opening, wallId: secondId, startOffsetM: 0 }
  return opening
}
