import outlines from '../data/regions.json' with { type: 'json' }
import { mapProjection } from './map-plane.ts'

export type Point = [x: number, y: number]
export type Segment = [from: Point, to: Point]

/** One subject of the federation in the plane of the maps. */
interface Region {
  name: string
  /** The first ring of a polygon is its outline, the others are holes. */
  polygons: Point[][][]
}

/** A piece of outline with the regions on its sides. */
interface Border {
  segments: Segment[]
  regions: string[]
}

const arcs: Point[][] = outlines.arcs.map(arc =>
  Array.from({ length: arc.length / 2 }, (_, i) => mapProjection(arc[2 * i]!, arc[2 * i + 1]!)),
)

export const regions: readonly Region[] = outlines.regions.map(({ name, polygons }) => ({
  name,
  polygons: polygons.map(rings => rings.map(ringPoints)),
}))

export const borders: readonly Border[] = arcs.map((points, arc) => ({
  segments: segmentsOf(points).filter(segment => !liesOnSeam(segment)),
  regions: outlines.regions
    .filter(({ polygons }) => polygons.flat(2).some(index => index === arc || index === ~arc))
    .map(({ name }) => name),
}))

function ringPoints(ring: number[]): Point[] {
  return ring.flatMap(index => (index < 0 ? arcs[~index]!.toReversed() : arcs[index]!).slice(1))
}

function segmentsOf(points: Point[]): Segment[] {
  return points.slice(1).map((point, i) => [points[i]!, point])
}

/** The source cuts the regions at 180° east; the maps run on. */
function liesOnSeam([from, to]: Segment): boolean {
  const [seam] = mapProjection(180, 0)
  return Math.abs(from[0] - seam) < 0.01 && Math.abs(to[0] - seam) < 0.01
}
