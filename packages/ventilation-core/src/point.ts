import { clamp } from './numbers.ts'

/** A point or vector in metres: x and y in plan, z up as an absolute elevation. */
export interface Point3 {
  x: number
  y: number
  z: number
}

export function addPoints(a: Point3, b: Point3): Point3 {
  return { x: a.x + b.x, y: a.y + b.y, z: a.z + b.z }
}

export function subtractPoints(a: Point3, b: Point3): Point3 {
  return { x: a.x - b.x, y: a.y - b.y, z: a.z - b.z }
}

export function dot3d(a: Point3, b: Point3): number {
  return a.x * b.x + a.y * b.y + a.z * b.z
}

export function length3d(vector: Point3): number {
  return Math.sqrt(dot3d(vector, vector))
}

export function crossProduct(a: Point3, b: Point3): Point3 {
  return { x: a.y * b.z - a.z * b.y, y: a.z * b.x - a.x * b.z, z: a.x * b.y - a.y * b.x }
}

export function distance3d(a: Point3, b: Point3): number {
  return Math.hypot(a.x - b.x, a.y - b.y, a.z - b.z)
}

export function pointAtRatio(start: Point3, end: Point3, ratio: number): Point3 {
  return {
    x: start.x + (end.x - start.x) * ratio,
    y: start.y + (end.y - start.y) * ratio,
    z: start.z + (end.z - start.z) * ratio,
  }
}

/** The point of the span that lies nearest to `point`; a span without length gives its start. */
export function closestPointOnSegment(
  point: Point3,
  start: Point3,
  end: Point3,
): { point: Point3; ratio: number } {
  const span = subtractPoints(end, start)
  const lengthSquared = dot3d(span, span)
  const ratio =
    lengthSquared < 1e-9 ? 0 : clamp(dot3d(subtractPoints(point, start), span) / lengthSquared, 0, 1)
  return { point: pointAtRatio(start, end, ratio), ratio }
}

/** The coordinates alone, to be kept in a document: a caller's point may carry more, and may change later. */
export function plainPoint({ x, y, z }: Point3): Point3 {
  return { x, y, z }
}
