/*
 * Turns a plan outline into an upright solid with a bottom, a top and sides. The outline is tidied
 * and made counter-clockwise first, because the ear clipping that cuts the caps relies on that
 * direction, as does the winding of the faces.
 */
import { coincideInPlan, type PlanVector, planCross, planDifference } from '../plan-vectors.ts'
import type { SolidMesh } from './types.ts'

/**
 * One square millimetre. It is compared with turn, which is twice an area, so an ear must exceed
 * half of that.
 */
export const AREA_TOLERANCE_M2 = 1e-6

type Triangle = [number, number, number]

/** Above 0 for a counter-clockwise polygon. */
export function signedArea(points: readonly PlanVector[]): number {
  // Fans out from the first point; in a concave polygon the surplus triangles count negative and
  // cancel. Fewer than three points give 0.
  let doubled = 0
  for (let next = 2; next < points.length; next++)
    doubled += turn(points[0]!, points[next - 1]!, points[next]!)
  return doubled / 2
}

/** Ear clipping of a counter-clockwise polygon; no triangles when it cannot be cut. */
export function triangulatePolygon(points: readonly PlanVector[]): Triangle[] {
  if (points.length < 3) return []
  const inPlay = points.map((_, index) => index)
  const triangleAt = (corner: number): Triangle => [
    inPlay.at(corner - 1)!,
    inPlay[corner]!,
    inPlay[(corner + 1) % inPlay.length]!,
  ]
  const triangles: Triangle[] = []
  while (inPlay.length > 3) {
    const ear = inPlay.findIndex((_, corner) => isEar(points, triangleAt(corner), inPlay))
    if (ear < 0) return []
    triangles.push(triangleAt(ear))
    inPlay.splice(ear, 1)
  }
  // With three indices left, corner 1 takes in all of them in order, so n points give n - 2
  // triangles.
  return [...triangles, triangleAt(1)]
}

export function extrudeFootprint(points: readonly PlanVector[], baseZ: number, heightM: number): SolidMesh {
  const ring = points.filter((point, index) => index === 0 || !coincideInPlan(point, points[index - 1]!))
  if (ring.length > 2 && coincideInPlan(ring[0]!, ring.at(-1)!)) ring.pop()
  // The filter made a new array, so turning it round leaves the caller's points as they were.
  if (signedArea(ring) < 0) ring.reverse()

  const top = ring.length
  // The bottom swaps b and c to face down; the top uses the same cut, moved on by the ring's
  // length.
  const caps = triangulatePolygon(ring).flatMap(([a, b, c]) => [a, c, b, top + a, top + b, top + c])
  const sides = ring.flatMap((_, from) => {
    const to = (from + 1) % top
    return [from, to, top + to, from, top + to, top + from]
  })
  return {
    vertices: [baseZ, baseZ + heightM].flatMap(z => ring.map(({ x, y }) => ({ x, y, z }))),
    indices: [...caps, ...sides],
    footprintVertexCount: top,
  }
}

function isEar(points: readonly PlanVector[], triangle: Triangle, inPlay: number[]): boolean {
  const [a, b, c] = [points[triangle[0]]!, points[triangle[1]]!, points[triangle[2]]!]
  // Points on an edge count as inside, so an ear that merely touches another corner is not cut.
  const contains = (point: PlanVector) =>
    Math.min(turn(a, b, point), turn(b, c, point), turn(c, a, point)) >= -AREA_TOLERANCE_M2
  return (
    turn(a, b, c) > AREA_TOLERANCE_M2 &&
    !inPlay.some(index => !triangle.includes(index) && contains(points[index]!))
  )
}

/** Twice the area of the triangle, above 0 when the way a, b, c turns left. */
function turn(a: PlanVector, b: PlanVector, c: PlanVector): number {
  return planCross(planDifference(b, a), planDifference(c, a))
}
