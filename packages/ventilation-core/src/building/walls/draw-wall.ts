import { levelAbove, nextLevelName, STOREY_HEIGHT_M } from '../../document/levels.ts'
import type { Level, ProjectFile } from '../../document/types.ts'
import { roundToMm } from '../../numbers.ts'
import type { Line3 } from '../plan-vectors.ts'
import type { Wall } from '../types.ts'
import { addBuildingVertex } from './vertex-grid.ts'
import { addWallRun, type WallRun } from './wall-run.ts'

/**
 * The building and the levels after one stroke of the wall tool, for its preview and for its commit alike.
 * The walls reach up to the next level; on the highest one that level is made for them.
 */
export function drawWall(
  project: Pick<ProjectFile, 'building' | 'floors'>,
  level: Level,
  { start, end }: Line3,
  { thicknessMm, alignment }: Pick<Wall, 'thicknessMm' | 'alignment'>,
): WallRun & { floors: Level[] } {
  const z = level.elevationM
  const above = levelAbove(project, z)
  const top = above ?? {
    id: crypto.randomUUID(),
    name: nextLevelName(project),
    elevationM: roundToMm(z + STOREY_HEIGHT_M),
  }
  const { building, vertexId } = addBuildingVertex(project.building, { ...start, z }, level.id)
  const template = { baseLevelId: level.id, topLevelId: top.id, thicknessMm, alignment }
  return {
    ...addWallRun(building, vertexId, { ...end, z }, template),
    floors: above ? project.floors : [...project.floors, top],
  }
}
