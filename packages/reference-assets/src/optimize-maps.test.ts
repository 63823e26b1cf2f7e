/*
 * Builds the maps once into a temporary folder and checks them by reading the written files back.
 * Categories are compared with the legends, and known places are looked up in the triangles. The
 * last test builds into the same folder again and expects what `beforeAll` left in `written`.
 */
import { mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { DOCUMENT_LINKS } from './document-links.ts'
import { layersOfSection, mapLayers } from './map-layers.ts'
import { mapProjection } from './map-plane.ts'
import { writeNormDocuments } from './norm-documents.ts'
import { optimizeMaps } from './optimize-maps.ts'
import { readPreparedMap } from './prepared-map.ts'

const folder = mkdtempSync(join(tmpdir(), 'reference-assets-'))
const layers = mapLayers('ru-1')
let written: ReturnType<typeof optimizeMaps>

beforeAll(() => {
  written = optimizeMaps(folder)
})
afterAll(() => rmSync(folder, { recursive: true }))

/**
 * The copy matters: a Node `Buffer` can be a view into a larger pool, while the parser needs a
 * buffer that holds this file's bytes and nothing else.
 */
const read = (file: string) => readPreparedMap(new Uint8Array(readFileSync(join(folder, file))).buffer)

/** The category that shows at a place: that of the last triangle drawn over it. */
async function categoryAt(layer: string, latitude: number, longitude: number): Promise<number | undefined> {
  const { fill } = await read(
    layers
      .find(({ id }) => id === layer)!
      .file.split('/')
      .at(-1)!,
  )
  const [x, y] = mapProjection(longitude, latitude)
  // A triangle takes nine numbers, x, y and category for each corner. The search runs from the end
  // because later triangles cover earlier ones.
  for (let at = fill.length - 9; at >= 0; at -= 9) {
    const corners = [0, 3, 6].map(i => [fill[at + i]! - x, fill[at + i + 1]! - y] as const)
    // With the place as origin, each cross product tells on which side of an edge it lies.
    const turns = corners.map(([ax, ay], i) => {
      const [bx, by] = corners[(i + 1) % 3]!
      return ax * by - bx * ay
    })
    // Equal signs all round mean inside, whichever way the corners run. Zero passes both checks,
    // so a place on an edge counts as covered.
    if (turns.every(turn => turn >= 0) || turns.every(turn => turn <= 0)) return fill[at + 2]
  }
  return undefined
}

test('each map lies where its layer says and uses only what its legend explains', async () => {
  const shared = await read('map-regions.kvz')
  expect([shared.sharedRegions, shared.fill.length, shared.zones.length]).toEqual([false, 0, 0])
  expect(shared.regions.length).toBeGreaterThan(0)
  expect(written.files.map(({ file }) => file)).toEqual([
    'map-regions.kvz',
    ...layers.map(({ file }) => file.replace('ru-1/maps/', '')),
  ])
  for (const { file, legend } of layers) {
    const { values, sharedRegions } = await read(file.replace('ru-1/maps/', ''))
    expect(sharedRegions).toBe(true)
    expect([...values].filter(value => !legend.some(entry => entry.value === value))).toEqual([])
  }
  expect(layersOfSection('seismic')).toEqual(['seismic-a', 'seismic-b', 'seismic-c'])
  expect(layersOfSection('moisture')).toEqual([])
})

// `undefined` means that no triangle covers the place, while 0 and -1 are categories that are
// drawn there.
test.each([
  ['light', 'Москва', 55.75, 37.62, 1],
  ['light', 'Якутск, south of its region’s line', 62.03, 129.73, 2],
  ['light', 'Батагай, north of it', 67.65, 134.64, 1],
  ['light', 'Билибино', 68.05, 166.45, 1],
  ['light', 'Уэлен, beyond 180°', 66.1, -170.5, 1],
  ['light', 'the Black Sea', 43.5, 35, undefined],
  ['seismic-a', 'between the listed places', 66, 100, 0],
  ['snow-towns', 'Москва', 55.75, 37.62, 2],
  ['snow', 'Москва, district III', 55.75, 37.62, 3],
  ['snow', 'Сковородино, on which the tables differ', 53.98, 123.94, -1],
  ['wind', 'Тольятти, district III after Ia, I and II', 53.53, 49.35, 4],
  ['ice', 'Иркутск, district II', 52.3, 104.3, 2],
])('the map "%s" at %s', async (layer, _, latitude, longitude, category) => {
  expect(await categoryAt(layer, latitude, longitude)).toBe(category)
})

test('equal builds give equal files', async () => {
  expect(optimizeMaps(folder)).toEqual(written)
  const documents = async () => {
    await writeNormDocuments(join(folder, 'documents'))
    return readdirSync(join(folder, 'documents')).map(file =>
      readFileSync(join(folder, 'documents', file), 'latin1'),
    )
  }
  const first = await documents()
  // A link such as `documents/sp22.pdf#page=3` is reduced to `sp22.pdf`, and the set below merges
  // links into the same document. A norm without a link fails the comparison just as a link
  // without a file does.
  const linked = Object.values(DOCUMENT_LINKS).map(link => link.replace(/^documents\/|#.*/g, ''))
  expect(readdirSync(join(folder, 'documents'))).toEqual([...new Set(linked), 'index.json'].sort())
  expect(await documents()).toEqual(first)
})
