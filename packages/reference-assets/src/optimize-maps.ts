/*
 * Turns the zones of each map layer into a gzipped file for display and reports on the result. The
 * region borders go once into a shared file, so the layer files carry none and are marked
 * `sharedRegions`. Sizes and hashes gathered while writing feed `rendering.json`, and the caller
 * gets the file list with its fingerprint.
 */
import { hash } from 'node:crypto'
import { mkdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { gzipSync } from 'node:zlib'
import { mapLayers } from './map-layers.ts'
import { districtZones, lightZones, seismicZones, snowTownZones, type Zones } from './map-zones.ts'
import { formatPreparedMap, SHARED_REGIONS_FILE } from './prepared-map.ts'
import { borders } from './regions.ts'

interface MapFile {
  file: string
  bytes: number
  sha256: string
}

/**
 * Keyed by layer id. A layer that `mapLayers` returns without an entry here makes the build throw.
 */
const zonesOfLayer: Record<string, () => Zones> = {
  'seismic-a': () => seismicZones('a'),
  'seismic-b': () => seismicZones('b'),
  'seismic-c': () => seismicZones('c'),
  snow: () => districtZones('snow'),
  'snow-towns': snowTownZones,
  wind: () => districtZones('wind'),
  ice: () => districtZones('ice'),
  light: lightZones,
}

const noFloats = new Float32Array()

/** Writes the prepared maps of all layers, with a report of them, into a folder. */
export function optimizeMaps(target: string): { files: MapFile[]; fingerprint: string } {
  mkdirSync(target, { recursive: true })
  // Size and hash describe the compressed bytes as they lie on disk; `originalSha256` below covers
  // the content before compression.
  const write = (file: string, content: Uint8Array): MapFile => {
    const bytes = gzipSync(content)
    writeFileSync(join(target, file), bytes)
    return { file, bytes: bytes.length, sha256: hash('sha256', bytes) }
  }
  // Two levels of flattening turn each segment into four numbers in a row: x and y of its start,
  // then of its end.
  const regions = new Float32Array(borders.flatMap(border => border.segments).flat(2))
  const shared = write(
    SHARED_REGIONS_FILE,
    formatPreparedMap({ fill: noFloats, zones: noFloats, regions, sharedRegions: false }),
  )
  const maps = mapLayers('').map(layer => {
    const { fill, zones } = zonesOfLayer[layer.id]!()
    const content = formatPreparedMap({
      fill: new Float32Array(fill),
      zones: new Float32Array(zones),
      regions: noFloats,
      sharedRegions: true,
    })
    return {
      id: layer.id,
      originalSha256: hash('sha256', content),
      ...write(layer.file.split('/').at(-1)!, content),
      triangles: fill.length / 9,
      edges: zones.length / 4,
      categories: layer.legend.map(({ value }) => value).filter(value => hasCategory(fill, value)),
    }
  })
  const files = [shared, ...maps.map(({ file, bytes, sha256 }) => ({ file, bytes, sha256 }))]
  // The hash depends on the order of the files as well as on their content, so the shared file has
  // to stay first.
  const fingerprint = hash('sha256', files.map(file => file.sha256).join('\n'))
  const report = {
    format: 'KVZ2/gzip',
    purpose: 'display-only',
    fingerprint,
    databaseChanged: false,
    outputBytes: files.reduce((sum, file) => sum + file.bytes, 0),
    files,
    regions: { segments: regions.length / 4 },
    maps,
  }
  writeFileSync(join(target, 'rendering.json'), `${JSON.stringify(report, null, 2)}\n`)
  return { files, fingerprint }
}

/**
 * Looks only at indices 2, 5, 8 and so on, since a coordinate may happen to equal a category.
 */
function hasCategory(fill: number[], value: number): boolean {
  return fill.some((category, i) => i % 3 === 2 && category === value)
}
