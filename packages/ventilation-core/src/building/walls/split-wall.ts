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

/** It keeps its place, even where it stands on the cut: then it belongs to the longer part that holds it. */
function openingAfterSplit(
  opening: WallOpening,
  firstM: number,
  secondM: number,
  secondId: string,
): WallOpening {
  const widthM = opening.widthMm / 1000
  const behindCutM = opening.startOffsetM - firstM
  if (behindCutM >= -PLAN_TOLERANCE_M)
    return { ...opening, wallId: secondId, startOffsetM: Math.max(0, behindCutM) }
  const staysInFirst =
    endOffsetM(opening) <= firstM + PLAN_TOLERANCE_M ||
    (firstM >= widthM && firstM >= secondM) ||
    secondM < widthM
  return staysInFirst ? opening : { ...opening, wallId: secondId, startOffsetM: behindCutM }
}
