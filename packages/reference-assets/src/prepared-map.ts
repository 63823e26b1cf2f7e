/** A thematic map as its file holds it, ready for the graphics card. */
export interface PreparedMap {
  /** Triangles: three corners of x, y and category. */
  fill: Float32Array
  /** Boundaries between zones: x and y of both ends. */
  zones: Float32Array
  /** Boundaries of the administrative regions: x and y of both ends. */
  regions: Float32Array
  /** The region boundaries lie in a file that all maps of the folder share. */
  sharedRegions: boolean
}

export interface ParsedMap extends PreparedMap {
  /** The categories that occur. */
  values: Set<number>
}

export const SHARED_REGIONS_FILE = 'map-regions.kvz'

const OWN_REGIONS_MAGIC = 0x4b565a31 // KVZ1
const SHARED_REGIONS_MAGIC = 0x4b565a32 // KVZ2
const HEADER_BYTES = 16

/** The arrays of the result lie in place over the given bytes. */
export function parsePreparedMap(bytes: ArrayBuffer): ParsedMap {
  if (bytes.byteLength < HEADER_BYTES || bytes.byteLength % 4) throw new Error('Invalid prepared map')
  const header = new DataView(bytes, 0, HEADER_BYTES)
  const [magic, fillCount, zoneCount, regionCount] = [0, 4, 8, 12].map(at => header.getUint32(at, true)) as [
    number,
    number,
    number,
    number,
  ]
  const sharedRegions = magic === SHARED_REGIONS_MAGIC
  if (
    !(sharedRegions ? regionCount === 0 : magic === OWN_REGIONS_MAGIC) ||
    fillCount % 9 ||
    zoneCount % 4 ||
    regionCount % 4 ||
    bytes.byteLength !== HEADER_BYTES + 4 * (fillCount + zoneCount + regionCount)
  ) {
    throw new Error('Invalid prepared map format')
  }
  const floats = new Float32Array(bytes, HEADER_BYTES)
  if (!floats.every(Number.isFinite)) throw new Error('Invalid map coordinates')
  const fill = floats.subarray(0, fillCount)
  const values = new Set<number>()
  for (let i = 2; i < fill.length; i += 3) values.add(fill[i]!)
  return {
    fill,
    zones: floats.subarray(fillCount, fillCount + zoneCount),
    regions: floats.subarray(fillCount + zoneCount),
    sharedRegions,
    values,
  }
}

/** Parses the content of a map file, compressed or not. */
export async function readPreparedMap(bytes: ArrayBuffer): Promise<ParsedMap> {
  const [first, second] = new Uint8Array(bytes)
  if (first !== 0x1f || second !== 0x8b) return parsePreparedMap(bytes)
  const content = new Response(bytes).body!.pipeThrough(new DecompressionStream('gzip'))
  return parsePreparedMap(await new Response(content).arrayBuffer())
}

export function formatPreparedMap({ fill, zones, regions, sharedRegions }: PreparedMap): Uint8Array {
  const bytes = new Uint8Array(HEADER_BYTES + 4 * (fill.length + zones.length + regions.length))
  const header = new DataView(bytes.buffer)
  const magic = sharedRegions ? SHARED_REGIONS_MAGIC : OWN_REGIONS_MAGIC
  for (const [i, value] of [magic, fill.length, zones.length, regions.length].entries()) {
    header.setUint32(4 * i, value, true)
  }
  const floats = new Float32Array(bytes.buffer, HEADER_BYTES)
  floats.set(fill)
  floats.set(zones, fill.length)
  floats.set(regions, fill.length + zones.length)
  return bytes
}

/** Where the prepared file of a layer lies, from the path that the manifest gives. */
export function preparedMapPath(file: string): string {
  return file.replace('/maps/', '/maps-v2/')
}
