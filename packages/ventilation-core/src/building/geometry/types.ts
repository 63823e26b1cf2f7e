import type { Point3 } from '../../point.ts'
import type { Line3 } from '../plan-vectors.ts'
import type { BuildingVertex, OpeningKind, Wall, WallOpening, WallSide } from '../types.ts'

/** A closed body whose triangles wind counter-clockwise seen from outside. */
export interface SolidMesh {
  vertices: Point3[]
  indices: number[]
  /** So many vertices at the head of the list lie at the base. */
  footprintVertexCount: number
}

export interface WallMesh extends SolidMesh {
  wallId: string
  /** Start right, end right, end left, start left: the mitred corners at the base. */
  footprint: Point3[]
  /** Equal texts mean equal meshes, so the scene need not build one again. */
  geometryVersion: string
}

/** The flat panel in the middle of an opening: lower start, lower end, upper end, upper start. */
export interface OpeningMesh {
  openingId: string
  kind: OpeningKind
  wallId: string
  vertices: Point3[]
  indices: number[]
  geometryVersion: string
}

export interface SnapTarget {
  id: string
  objectId: string
  objectType: 'wall-vertex' | 'wall'
  kind: 'endpoint' | 'midpoint'
  point: Point3
  levelId: string
}

/** What the scene and the tools need of the building. It is remembered and shared: read it only. */
export interface BuildingGeometry {
  meshes: readonly WallMesh[]
  meshByWallId: ReadonlyMap<string, WallMesh>
  /** All of them, also those that do not fit and are not drawn. */
  openings: readonly WallOpening[]
  openingById: ReadonlyMap<string, WallOpening>
  openingMeshes: readonly OpeningMesh[]
  openingMeshById: ReadonlyMap<string, OpeningMesh>
  vertexById: ReadonlyMap<string, BuildingVertex>
  wallById: ReadonlyMap<string, Wall>
  incidentWallIdsByVertexId: ReadonlyMap<string, readonly string[]>
  vertexIdsByLevelId: ReadonlyMap<string, readonly string[]>
  wallIdsByLevelId: ReadonlyMap<string, readonly string[]>
  centerlineByWallId: ReadonlyMap<string, Line3>
  /** The two face lines after mitring, at the base. */
  wallFacesById: ReadonlyMap<string, Record<WallSide, Line3>>
  snapTargets: readonly SnapTarget[]
  bounds?: { min: Point3; max: Point3 }
}
