/*
 * Derives from a building and its levels all that is needed to draw its walls and pick points on
 * them: meshes, opening panels, lookup maps, snap targets and bounds. Walls that cannot be drawn
 * are sorted out first; the rest have their corners mitred and are then turned into meshes. The
 * result is remembered per building object, so building and levels have to be replaced, not
 * altered in place, for a change to show.
 */
import { byId } from '../../document/lookup.ts'
import { pointAtRatio } from '../../point.ts'
import { openingsOf, openingsOfWall } from '../lookup.ts'
import { emptyBuilding, wallCenterline, wallFaceLines, wallHeightM, wallVertices } from '../model.ts'
import { direction2d } from '../plan-vectors.ts'
import type { Building, BuildingVertex, Levels, Wall } from '../types.ts'
import { type DrawnWall, mitreJoints } from './mitres.ts'
import type { BuildingGeometry, SnapTarget, WallMesh } from './types.ts'
import { wallMeshes } from './wall-meshes.ts'

/**
 * One shared object, so that calls without a building find the same cache entry each time.
 */
const NO_BUILDING = emptyBuilding()

/**
 * Held weakly, so an entry lasts no longer than its building. Each building keeps one result, for
 * the levels used last: alternating between two sets of levels builds anew every time.
 */
const lastBuilt = new WeakMap<Building, { levels: Levels; geometry: BuildingGeometry }>()

/** The same building and levels give the very same geometry, so callers need not keep it. */
export function buildBuildingGeometry(building: Building = NO_BUILDING, levels: Levels): BuildingGeometry {
  const last = lastBuilt.get(building)
  if (last?.levels === levels) return last.geometry
  const geometry = geometryOf(building, levels)
  lastBuilt.set(building, { levels, geometry })
  return geometry
}

function geometryOf(building: Building, levels: Levels): BuildingGeometry {
  const drawn = building.walls.flatMap(wall => drawnWall(wall, building, levels) ?? [])
  // Changes the corners inside drawn, so it has to run before the meshes and wallFacesById read
  // them. Walls left out above take no part in a joint.
  mitreJoints(drawn)
  const built = drawn.flatMap(
    entry =>
      wallMeshes(entry, wallHeightM(entry.wall, levels), openingsOfWall(building, entry.wall.id)) ?? [],
  )
  const meshes = built.map(({ body }) => body)
  const openingMeshes = built.flatMap(({ panels }) => panels)
  // The maps of wall ids by vertex and by level list drawn walls alone, whereas wallById holds
  // every wall of the building.
  const walls = drawn.map(({ wall }) => wall)
  return {
    meshes,
    meshByWallId: new Map(meshes.map(mesh => [mesh.wallId, mesh])),
    openings: openingsOf(building),
    openingById: byId(openingsOf(building)),
    openingMeshes,
    openingMeshById: new Map(openingMeshes.map(mesh => [mesh.openingId, mesh])),
    vertexById: byId(building.vertices),
    wallById: byId(building.walls),
    incidentWallIdsByVertexId: idsByKey(walls, wall => [wall.startVertexId, wall.endVertexId]),
    vertexIdsByLevelId: idsByKey(building.vertices, vertex => [vertex.levelId]),
    wallIdsByLevelId: idsByKey(walls, wall => [wall.baseLevelId]),
    centerlineByWallId: new Map(drawn.map(({ wall, centerline }) => [wall.id, centerline])),
    wallFacesById: new Map(
      drawn.map(({ wall, corners: { start, end } }) => [
        wall.id,
        { left: { start: start.left, end: end.left }, right: { start: start.right, end: end.right } },
      ]),
    ),
    snapTargets: [
      ...building.vertices.flatMap(vertex => vertexTarget(vertex, levels) ?? []),
      ...drawn.map(midpointTarget),
    ],
    bounds: boundsOf(meshes),
  }
}

/** A wall is drawn when it has a length and both its vertices lie on the level that it stands on. */
function drawnWall(wall: Wall, building: Building, levels: Levels): DrawnWall | undefined {
  const ends = wallVertices(building, wall)
  // A wall with missing ends is refused here too, since undefined does not equal its level id;
  // that is why ends can be read freely afterwards.
  if (ends?.start.levelId !== wall.baseLevelId || ends.end.levelId !== wall.baseLevelId) return undefined
  if (!byId(levels).has(wall.baseLevelId)) return undefined
  const centerline = wallCenterline(wall, building, levels)!
  const direction = direction2d(centerline.start, centerline.end)
  const corners = wallFaceLines(wall, centerline)
  return direction && corners && { wall, centerline, direction, corners }
}

/**
 * An item is listed under each of its keys, in the order of the items: a wall from v1 to v2
 * appears under both.
 */
function idsByKey<Item extends { id: string }>(
  items: readonly Item[],
  keysOf: (item: Item) => string[],
): Map<string, string[]> {
  const ids = new Map<string, string[]>()
  for (const item of items) {
    for (const key of keysOf(item)) {
      const listed = ids.get(key)
      if (listed) listed.push(item.id)
      else ids.set(key, [item.id])
    }
  }
  return ids
}

function vertexTarget({ id, levelId, position }: BuildingVertex, levels: Levels): SnapTarget | undefined {
  // A vertex on an unknown level has no height and so gets no target; the height is taken from the
  // level, not from the vertex.
  const level = byId(levels).get(levelId)
  if (!level) return undefined
  const point = { ...position, z: level.elevationM }
  return {
    id: `wall-vertex:${id}`,
    objectId: id,
    objectType: 'wall-vertex',
    kind: 'endpoint',
    point,
    levelId,
  }
}

function midpointTarget({ wall, centerline }: DrawnWall): SnapTarget {
  return {
    id: `wall-midpoint:${wall.id}`,
    objectId: wall.id,
    objectType: 'wall',
    kind: 'midpoint',
    point: pointAtRatio(centerline.start, centerline.end, 0.5),
    levelId: wall.baseLevelId,
  }
}

function boundsOf(meshes: WallMesh[]): BuildingGeometry['bounds'] {
  const min = { x: Infinity, y: Infinity, z: Infinity }
  const max = { x: -Infinity, y: -Infinity, z: -Infinity }
  for (const mesh of meshes) {
    for (const { x, y, z } of mesh.vertices) {
      min.x = Math.min(min.x, x)
      min.y = Math.min(min.y, y)
      min.z = Math.min(min.z, z)
      max.x = Math.max(max.x, x)
      max.y = Math.max(max.y, y)
      max.z = Math.max(max.z, z)
    }
  }
  // With no vertices the limits keep their starting values, Infinity above -Infinity, and the
  // bounds are undefined rather than infinite.
  return min.x <= max.x ? { min, max } : undefined
}
