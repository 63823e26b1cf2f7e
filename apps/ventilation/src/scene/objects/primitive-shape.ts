/*
 * Makes the geometries of primitives, and the keys that tell when one can be shared or kept. A
 * cylinder is made with height 1 and stretched by its object, so `shapeKey` leaves its length out
 * and `geometryKey` adds it. Keys and shapes take their sizes from the same helpers, so an omitted
 * size and its written-out default give equal keys.
 */
import { distance3d } from '@marlox/ventilation-core'
import {
  BoxGeometry,
  BufferGeometry,
  CylinderGeometry,
  OctahedronGeometry,
  PlaneGeometry,
  SphereGeometry,
} from 'three'
import { modelToScene } from '../axes.ts'
import type { ScenePrimitive } from '../primitives/primitive.ts'

function radiusOf({ kind, radius }: ScenePrimitive): number {
  return radius ?? (kind === 'cylinder' ? 0.05 : 0.2)
}

function sidesOf({ kind, width, height, depth }: ScenePrimitive): number[] {
  return [width, height, depth].map(side => side ?? (kind === 'plane' ? 1 : 0.2))
}

/** Equal for primitives that can share one geometry. */
export function shapeKey(primitive: ScenePrimitive): string {
  const { kind, geometryVersion, vertices = [], indices = [] } = primitive
  switch (kind) {
    case 'mesh':
      // The version stands for all the vertices and indices, so it must change with them and
      // differ between different meshes. Without it, every coordinate goes into the key.
      return `mesh:${geometryVersion ?? `${vertices.map(({ x, y, z }) => `${x},${y},${z}`).join(';')}:${indices}`}`
    case 'box':
    case 'plane':
      return [kind, ...sidesOf(primitive)].join(':')
    default:
      return `${kind}:${radiusOf(primitive)}`
  }
}

/** Equal for as long as a primitive keeps its form. */
export function geometryKey(primitive: ScenePrimitive): string {
  const { kind, start, end } = primitive
  if (kind !== 'cylinder') return shapeKey(primitive)
  // Radius 0.05 from (1, 2, 3) to (1, 6, 3) gives 'cylinder:0.05:4.000000'. Six decimals keep
  // rounding noise from counting as a new length when a duct is moved.
  return `${shapeKey(primitive)}:${(start && end ? distance3d(start, end) : 0).toFixed(6)}`
}

export function createShape(primitive: ScenePrimitive): BufferGeometry {
  const shape = bareShape(primitive)
  // A ray is tried against these before it is tried against the triangles.
  shape.computeBoundingSphere()
  shape.computeBoundingBox()
  return shape
}

function bareShape(primitive: ScenePrimitive): BufferGeometry {
  const radius = radiusOf(primitive)
  const [width, height, depth] = sidesOf(primitive)
  switch (primitive.kind) {
    case 'cylinder':
      return new CylinderGeometry(radius, radius, 1, 16)
    case 'sphere':
      return new SphereGeometry(radius, 20, 16)
    case 'octahedron':
      return new OctahedronGeometry(radius)
    case 'plane':
      return new PlaneGeometry(width, height)
    case 'box':
      return new BoxGeometry(width, height, depth)
    case 'mesh': {
      const { vertices = [], indices = [] } = primitive
      const shape = new BufferGeometry().setFromPoints(vertices.map(modelToScene))
      // Without indices, every three vertices in a row form a triangle.
      if (indices.length > 0) shape.setIndex([...indices])
      shape.computeVertexNormals()
      return shape
    }
  }
}
