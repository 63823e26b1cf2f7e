import { findWall } from '../lookup.ts'
import { movedInPlan, type PlanVector } from '../plan-vectors.ts'
import type { Building } from '../types.ts'

/**
 * Moves walls in plan; a wall that shares a vertex with one of them stretches. When nothing moves, the very
 * same building comes back.
 */
export function translateWalls(
  building: Building | undefined,
  wallIds: readonly string[],
  delta: PlanVector,
): Building | undefined {
  if (!building || (delta.x === 0 && delta.y === 0)) return building
  const walls = wallIds.flatMap(id => findWall(building, id) ?? [])
  if (walls.length === 0) return building

  const moved = new Set(walls.flatMap(wall => [wall.startVertexId, wall.endVertexId]))
  const vertices = building.vertices.map(vertex =>
    moved.has(vertex.id) ? { ...vertex, position: movedInPlan(vertex.position, delta, 1) } : vertex,
  )
  return { ...building, vertices }
}
