/**
 * Finds the few places closest to a position and words them for a note. Distances are measured
 * along the sphere in kilometres and stay unrounded until the text is made, so the order does not
 * suffer from rounding.
 */
interface Position {
  latitude: number
  longitude: number
}

export interface Neighbour<Place> {
  place: Place
  distanceKm: number
}

const EARTH_RADIUS_KM = 6371
const RADIANS = Math.PI / 180
const NEIGHBOURS = 3

/** The three places nearest to a position, the nearest first. */
export function nearestPlaces<Place extends Position>(
  from: Position,
  places: readonly Place[],
): Neighbour<Place>[] {
  const nearest: Neighbour<Place>[] = []
  for (const place of places) {
    const distanceKm = greatCircleKm(from, place)
    // While fewer than three places are held, the limit is infinite. With 18, 32 and 40 km held, a
    // place at 35 pushes out the one at 40, and another at 40 is skipped, so the earlier of two
    // equals stays.
    if (distanceKm >= (nearest[NEIGHBOURS - 1]?.distanceKm ?? Number.POSITIVE_INFINITY)) continue
    nearest.push({ place, distanceKm })
    nearest.sort((a, b) => a.distanceKm - b.distanceKm).splice(NEIGHBOURS)
  }
  return nearest
}

export function neighboursText(neighbours: readonly Neighbour<{ locality: string }>[]): string {
  // Rounds to whole kilometres but never below one: 17.6 becomes 18, and 0.3 becomes 1 instead of
  // 0.
  return neighbours
    .map(({ place, distanceKm }) => `${place.locality} (${Math.max(1, Math.round(distanceKm))} км)`)
    .join(', ')
}

/** By the haversine formula. */
function greatCircleKm(a: Position, b: Position): number {
  const north = Math.sin(((b.latitude - a.latitude) * RADIANS) / 2)
  // Squaring the sine makes the 180th meridian harmless: longitudes 179.5 and -179.5 count as one
  // degree apart, not 359.
  const east = Math.sin(((b.longitude - a.longitude) * RADIANS) / 2)
  const haversine = north ** 2 + Math.cos(a.latitude * RADIANS) * Math.cos(b.latitude * RADIANS) * east ** 2
  return 2 * EARTH_RADIUS_KM * Math.asin(Math.sqrt(haversine))
}
