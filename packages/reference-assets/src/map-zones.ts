/*
 * Turns listed places and region outlines into flat number arrays for drawing the maps. Seismic,
 * district and snow-town maps share `placeZones`, which lays discs over a neutral ground; the
 * light map fills whole regions instead, cuts some along a parallel and adds dividing lines. All
 * of it works in the plane of `mapProjection`, where y is the negative latitude, so comparisons
 * with a latitude negate y.
 */
import earcut from 'earcut'
import settlements from '../../../data/settlements.json' with { type: 'json' }
import { DISTRICT_PLACES, type Load } from './load-districts.ts'
import { BELOW_SIX_POINTS, districtCategory, SNOW_CLASSES_KPA, UNLISTED } from './map-layers.ts'
import { mapProjection } from './map-plane.ts'
import { borders, type Point, regions, type Segment } from './regions.ts'

/**
 * Both arrays are flat: `fill` takes x, y and category for each corner, nine numbers a triangle,
 * and `zones` takes x and y for both ends of a line, four numbers.
 */
export interface Zones {
  /** Triangles with their category, in the order of drawing. */
  fill: number[]
  zones: number[]
}

interface Place {
  region: string
  latitude: number
  longitude: number
  snow?: { sg: number }
  seismic?: { a: number | null; b: number | null; c: number | null }
  light?: { group: number }
}

const places = settlements as Place[]

/** Regions in which the norm draws a line along a parallel, with its latitude. */
const PARALLELS: Record<string, number> = {
  'Красноярский край': 63,
  'Республика Саха (Якутия)': 63,
  'Хабаровский край': 55,
}

/** Discs of one category for each place that a norm lists. */
export function seismicZones(map: 'a' | 'b' | 'c'): Zones {
  const listed = places.filter(place => place.seismic)
  // A listed place with `null` for this map gets category 5, not the 0 of the ground.
  return placeZones(listed, 0.13, place => place.seismic![map] ?? BELOW_SIX_POINTS)
}

export function districtZones(load: Load): Zones {
  const listed = DISTRICT_PLACES.filter(place => place[load])
  return placeZones(listed, 0.2, place => districtCategory(load, place[load]!.district))
}

export function snowTownZones(): Zones {
  const listed = places.filter(place => place.snow)
  // An `sg` of 1.2 first fits under 1.5 at index 1, which makes category 2; the infinite last
  // bound takes whatever exceeds 2.5.
  return placeZones(listed, 0.3, place => 1 + SNOW_CLASSES_KPA.findIndex(most => place.snow!.sg <= most))
}

/** Regions, some of them in two parts, filled by the group that the norm gives them. */
export function lightZones(): Zones {
  const listed = places.filter(place => place.light)
  const groups = new Map(listed.map(place => [partOf(place.region, place.latitude), place.light!.group]))
  const groupAt = (region: string, latitude: number) => groups.get(partOf(region, latitude)) ?? UNLISTED
  const fill = regions.flatMap(({ name, polygons }) => {
    const latitude = PARALLELS[name]
    if (latitude === undefined) return polygons.flatMap(polygon => triangles(polygon, groupAt(name, 0)))
    // Latitudes 90 and 0 merely stand for the two sides of the parallel when the group is looked
    // up.
    return polygons.flatMap(polygon => [
      ...triangles(cutAlong(polygon, latitude, 'north'), groupAt(name, 90)),
      ...triangles(cutAlong(polygon, latitude, 'south'), groupAt(name, 0)),
    ])
  })
  const zones = borders.flatMap(border =>
    border.segments.filter(([from]) => {
      // A border is drawn where its regions differ in group. A region cut by a parallel may differ
      // above and below it, so each segment is judged by the latitude of its start.
      const sides = new Set(border.regions.map(region => groupAt(region, -from[1])))
      return sides.size > 1
    }),
  )
  const lines = regions.flatMap(({ name, polygons }) =>
    PARALLELS[name] === undefined ? [] : parallelWithin(polygons.flat(), PARALLELS[name]),
  )
  return { fill, zones: [...zones, ...lines].flat(2) }
}

function partOf(region: string, latitude: number): string {
  const parallel = PARALLELS[region]
  return parallel === undefined ? region : `${region}, ${latitude > parallel ? 'север' : 'юг'}`
}

function placeZones<Listed extends Pick<Place, 'latitude' | 'longitude'>>(
  listed: Listed[],
  radius: number,
  category: (place: Listed) => number,
): Zones {
  const ground = regions.flatMap(({ polygons }) => polygons.flatMap(polygon => triangles(polygon, UNLISTED)))
  // Where discs overlap, the greater value must show.
  const discs = listed
    .toSorted((a, b) => category(a) - category(b))
    .flatMap(place => disc(mapProjection(place.longitude, place.latitude), radius, category(place)))
  return { fill: [...ground, ...discs], zones: [] }
}

function disc([x, y]: Point, radius: number, category: number): number[] {
  const corners = Array.from({ length: 12 }, (_, i): Point => {
    const angle = (i * Math.PI) / 6
    return [x + radius * Math.cos(angle), y + radius * Math.sin(angle)]
  })
  return triangles([corners], category)
}

function triangles(polygon: Point[][], category: number): number[] {
  // `cutAlong` leaves a ring empty when it lies wholly on the other side; such rings must go
  // before the holes are counted.
  const rings = polygon.filter(ring => ring.length > 2)
  const points = rings.flat()
  // Earcut wants the point index at which each hole begins: rings of 5, 4 and 3 points give 5 and
  // 9.
  const holes = rings.slice(0, -1).map((_, i) => rings.slice(0, i + 1).flat().length)
  return earcut(points.flat(), holes).flatMap(index => [...points[index]!, category])
}

/** The part of a polygon on one side of a parallel. */
function cutAlong(polygon: Point[][], latitude: number, side: 'north' | 'south'): Point[][] {
  const isInside = ([, y]: Point) => (side === 'north' ? -y > latitude : -y <= latitude)
  return polygon.map(ring =>
    ring.flatMap((point, i) => {
      // For the first point, index -1 is the last one, which closes the ring.
      const previous = ring.at(i - 1)!
      const crossing = isInside(point) === isInside(previous) ? [] : [crossingOf([previous, point], latitude)]
      return isInside(point) ? [...crossing, point] : crossing
    }),
  )
}

/** The stretches of a parallel that lie within rings. */
function parallelWithin(rings: Point[][], latitude: number): Segment[] {
  const crossings = rings
    .flatMap(ring => ring.map((point, i): Segment => [ring.at(i - 1)!, point]))
    .filter(([from, to]) => -from[1] > latitude !== -to[1] > latitude)
    .map(segment => crossingOf(segment, latitude))
    .sort((a, b) => a[0] - b[0])
  // From west to east the crossings alternate between entering and leaving, so the first pairs
  // with the second, the third with the fourth. Rings of holes take part too, which leaves their
  // gaps open. A closed ring crosses the parallel an even number of times, so none is left over.
  return Array.from({ length: crossings.length / 2 }, (_, i) => [crossings[2 * i]!, crossings[2 * i + 1]!])
}

function crossingOf([from, to]: Segment, latitude: number): Point {
  // The ends lie on different sides of the parallel, so the divisor is not zero. From y -60 to -66
  // at latitude 63 the share is -3 / -6 = 0.5.
  const share = (-latitude - from[1]) / (to[1] - from[1])
  return [from[0] + share * (to[0] - from[0]), -latitude]
}
