import { type ParsedMap, readPreparedMap, SHARED_REGIONS_FILE } from '@marlox/reference-assets/prepared-map'

export const MAP_NOT_LOADED = 'Карта не загрузилась. Выберите её ещё раз.'

/** Region boundaries by the address of the file that the maps of its folder share. */
export type SharedRegions = Map<string, Promise<Float32Array>>

/** Loads a map with its region boundaries. */
export async function loadPreparedMap(
  address: string,
  shared: SharedRegions,
  fetcher: typeof fetch = fetch,
): Promise<ParsedMap> {
  const map = await fetchMap(address, fetcher)
  if (!map.sharedRegions) return map
  const sharedAddress = address.slice(0, address.lastIndexOf('/') + 1) + SHARED_REGIONS_FILE
  let regions = shared.get(sharedAddress)
  if (!regions) {
    regions = fetchSharedRegions(sharedAddress, fetcher)
    shared.set(sharedAddress, regions)
  }
  try {
    return { ...map, regions: await regions }
  } catch (error) {
    if (shared.get(sharedAddress) === regions) shared.delete(sharedAddress)
    throw error
  }
}

async function fetchMap(address: string, fetcher: typeof fetch): Promise<ParsedMap> {
  const response = await fetcher(address)
  if (!response.ok) throw new Error(MAP_NOT_LOADED)
  return readPreparedMap(await response.arrayBuffer())
}

async function fetchSharedRegions(address: string, fetcher: typeof fetch): Promise<Float32Array> {
  const { sharedRegions, fill, zones, regions } = await fetchMap(address, fetcher)
  if (sharedRegions || fill.length || zones.length || !regions.length) {
    throw new Error('Invalid shared map boundaries')
  }
  return regions
}
