/*
 * Applies the section planes in two ways: as three.js planes for the renderer, and as polygons cut
 * here in model coordinates. Both take their bounds from `sectionPlaneRange`, where an undefined
 * bound means no cut on that side.
 */
import { type Point3, pointAtRatio, type SectionPlanes, sectionPlaneRange } from '@marlox/ventilation-core'
import { Plane, Vector3 } from 'three'

/** The renderer's planes for the section planes that are switched on, the bottom one first. */
export function clippingSet(sectionPlanes?: SectionPlanes): Plane[] {
  const { minM, maxM } = sectionPlaneRange(sectionPlanes)
  const planes: Plane[] = []
  // A plane keeps the points where normal · p + constant >= 0, and scene y is the model's height.
  // So minM = 2 keeps y - 2 >= 0, and maxM = 5 keeps 5 - y >= 0.
  if (minM !== undefined) planes.push(new Plane(new Vector3(0, 1, 0), -minM))
  if (maxM !== undefined) planes.push(new Plane(new Vector3(0, -1, 0), maxM))
  return planes
}

/** Sutherland–Hodgman, against one horizontal plane. */
function clipPolygonAtElevation(polygon: Point3[], elevationM: number, keep: 'above' | 'below'): Point3[] {
  const isInside = ({ z }: Point3) => (keep === 'above' ? z >= elevationM - 1e-6 : z <= elevationM + 1e-6)
  const clipped: Point3[] = []
  for (const [index, a] of polygon.entries()) {
    const b = polygon[(index + 1) % polygon.length]!
    if (isInside(a)) clipped.push(a)
    // An edge from z = 0 to z = 4 cut at 1 gets its new corner at ratio 0.25. The second test
    // avoids dividing by almost nothing when a nearly level edge straddles the tolerance.
    if (isInside(a) !== isInside(b) && Math.abs(b.z - a.z) >= 1e-9)
      clipped.push({ ...pointAtRatio(a, b, (elevationM - a.z) / (b.z - a.z)), z: elevationM })
  }
  return clipped
}

function clipPolygonToSectionPlanes(polygon: readonly Point3[], sectionPlanes?: SectionPlanes): Point3[] {
  const { minM, maxM } = sectionPlaneRange(sectionPlanes)
  let clipped = [...polygon]
  if (minM !== undefined) clipped = clipPolygonAtElevation(clipped, minM, 'above')
  if (maxM !== undefined) clipped = clipPolygonAtElevation(clipped, maxM, 'below')
  return clipped
}

/** What the section planes leave of each triangle of a mesh; nothing, for one that they cut away. */
export function clipTriangles(
  { vertices, indices }: { vertices: readonly Point3[]; indices: readonly number[] },
  sectionPlanes?: SectionPlanes,
): Point3[][] {
  const polygons: Point3[][] = []
  for (let first = 0; first < indices.length; first += 3) {
    const triangle = indices.slice(first, first + 3).map(index => vertices[index]!)
    // Pushed even when empty, so that polygon i still belongs to the triangle that starts at
    // indices[3 * i].
    polygons.push(clipPolygonToSectionPlanes(triangle, sectionPlanes))
  }
  return polygons
}
