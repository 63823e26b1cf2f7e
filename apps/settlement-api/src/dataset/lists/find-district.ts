import { DISTRICT_PLACES, type DistrictPlace, type Load } from '@marlox/reference-assets'
import { type Neighbour, nearestPlaces } from './nearest-places.ts'

/** The district of a place, or its alternatives, and how it is known. */
export type FoundDistrict = { districts: string[]; inTableK?: boolean } & (
  | { basis: 'copies' | 'one-copy' | 'variants' }
  | { basis: 'neighbours'; neighbours: Neighbour<DistrictPlace>[] }
)

/** Within this reach the neighbours' district is wrong for 0.5 to 1.8 % of the listed places themselves. */
const REACH_KM = 80

/** Some places have a namesake in their region. */
type Identity = Pick<DistrictPlace, 'locality' | 'region' | 'latitude' | 'longitude'>

const keyOf = ({ locality, region, latitude, longitude }: Identity) =>
  [locality, region, latitude, longitude].join('|')

const listedByKey = new Map(DISTRICT_PLACES.map(place => [keyOf(place), place]))
const listedByLoad: Record<Load, DistrictPlace[]> = {
  snow: DISTRICT_PLACES.filter(place => place.snow),
  wind: DISTRICT_PLACES.filter(place => place.wind),
  ice: DISTRICT_PLACES.filter(place => place.ice),
}

/** The district that the list gives for the place itself. */
export function ownDistrict(place: Identity, load: Load): FoundDistrict | undefined {
  const reading = listedByKey.get(keyOf(place))?.[load]
  if (!reading) return undefined
  const inTableK = reading.tableK
  if (reading.variants) return { basis: 'variants', districts: reading.variants, inTableK }
  return { basis: reading.copies > 1 ? 'copies' : 'one-copy', districts: [reading.district], inTableK }
}

/** The district of the three nearest listed places, if they are near and agree. */
export function neighboursDistrict(place: Identity, load: Load): FoundDistrict | undefined {
  const neighbours = nearestPlaces(place, listedByLoad[load])
  const district = neighbours[0]?.place[load]?.district
  const agree = neighbours.every(
    ({ place, distanceKm }) => distanceKm <= REACH_KM && place[load]?.district === district,
  )
  return district && agree ? { basis: 'neighbours', districts: [district], neighbours } : undefined
}
