import type { Point3 } from '../../point.ts'
import { emptyBuilding } from '../model.ts'
import { coincideInPlan, PLAN_TOLERANCE_M } from '../plan-vectors.ts'
import type { Building, BuildingVertex } from '../types.ts'

/** Vertices by id and by cell. A cell is one plan tolerance wide, so a match lies in it or beside it. */
export interface VertexIndex {
  byId: Map<string, BuildingVertex>
  byCell: Map<string, string[]>
}

const CELL_STEPS = [-1, 0, 1]

function vertexCellKey(levelId: string, x: number, y: number, stepX = 0, stepY = 0): string {
  return `${levelId}:${Math.floor(x / PLAN_TOLERANCE_M) + stepX}:${Math.floor(y / PLAN_TOLERANCE_M) + stepY}`
}

export function indexVertices(vertices: readonly BuildingVertex[]): VertexIndex {
  const index: VertexIndex = { byId: new Map(), byCell: new Map() }
  for (const vertex of vertices) enter(index, vertex)
  return index
}

/** The id of the level's vertex at the point. A new one is appended in place: pass a working copy. */
export function findOrAddVertex(
  building: Building,
  point: Point3,
  levelId: string,
  index?: VertexIndex,
): string {
  const candidates = index ? verticesAround(index, point, levelId) : building.vertices
  const found = candidates.find(
    vertex => vertex.levelId === levelId && coincideInPlan(vertex.position, point),
  )
  if (found) return found.id

  const vertex = { id: crypto.randomUUID(), levelId, position: { x: point.x, y: point.y, z: point.z } }
  building.vertices.push(vertex)
  if (index) enter(index, vertex)
  return vertex.id
}

export function addBuildingVertex(
  building: Building | undefined,
  point: Point3,
  levelId: string,
): { building: Building; vertexId: string } {
  const copy = workingCopy(building)
  return { building: copy, vertexId: findOrAddVertex(copy, point, levelId) }
}

/** A building with lists of its own. The records in them are shared: replace one, never change it. */
export function workingCopy(building = emptyBuilding()): Building {
  const copy = { ...building, vertices: [...building.vertices], walls: [...building.walls] }
  if (building.openings) copy.openings = [...building.openings]
  return copy
}

function enter(index: VertexIndex, vertex: BuildingVertex): void {
  const key = vertexCellKey(vertex.levelId, vertex.position.x, vertex.position.y)
  index.byId.set(vertex.id, vertex)
  index.byCell.set(key, [...(index.byCell.get(key) ?? []), vertex.id])
}

function verticesAround(index: VertexIndex, { x, y }: Point3, levelId: string): BuildingVertex[] {
  return CELL_STEPS.flatMap(stepX =>
    CELL_STEPS.flatMap(stepY => index.byCell.get(vertexCellKey(levelId, x, y, stepX, stepY)) ?? []),
  ).map(id => index.byId.get(id)!)
}
