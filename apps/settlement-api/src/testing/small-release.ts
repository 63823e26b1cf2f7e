/*
 * Writes a small release into a temporary folder, in the layout that the importer and the
 * verification read. Each listed settlement gives a record, and every second one a climate profile
 * as well; both are gathered into shards by code before anything is written. Values are computed
 * from the position in the list, so each run gives the same content. The folders are removed after
 * the tests of the importing file, which is why this module works only under the test runner.
 */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import type { SettlementPlace } from '@marlox/climate-selector/types'
import { afterAll } from 'vitest'

export const referenceVersion = 'ru-reference-20260101-0123456789ab'
export const climateVersion = 'ru-20260101-v1'

export type Listed = Partial<SettlementPlace> & { code: number; locality: string }

/**
 * The codes cover several shards: 17 and 18 fall into 0, 1030 and 1031 into 1, 2,050,000 into
 * 2001, and the largest 32-bit code into 4,194,303. Two names differ only in ё and е, and two
 * others share their beginning, so that search has near matches to tell apart.
 */
export const places: Listed[] = [
  { code: 17, locality: 'Орёл', region: 'Орловская область', spId: 'sp131-0001-orel', population: 303_169 },
  { code: 18, locality: 'Орел', region: 'Пермский край', district: 'Усольский район' },
  { code: 1030, locality: 'Гжель', region: 'Московская область', district: 'Раменский городской округ' },
  { code: 1031, locality: 'Гжелка', region: 'Московская область', aliases: ['Новая Гжель', 'пос. Речной'] },
  { code: 2_050_000, locality: 'Мосальск', region: 'Калужская область', population: 4000 },
  { code: 4_294_967_295, locality: 'Ростов-на-Дону', region: 'Ростовская область', population: 1_130_000 },
]

const folders: string[] = []
// Registered on import, so it runs once for each test file that loads this module, also when tests
// fail.
afterAll(() => {
  for (const folder of folders) rmSync(folder, { recursive: true, force: true })
})

/** A new folder that lasts as long as the file's tests. */
export function temporaryFolder(): string {
  const folder = mkdtempSync(join(tmpdir(), 'marlox-settlements-'))
  folders.push(folder)
  return folder
}

/** Writes a release of a few settlements, half of them with a climate; gives its folder. */
export function writeRelease(listed: readonly Listed[] = places, normative = 551): string {
  const folder = temporaryFolder()
  const write = (file: string, value: unknown) => {
    mkdirSync(dirname(join(folder, file)), { recursive: true })
    writeFileSync(join(folder, file), JSON.stringify(value))
  }
  const shards = { records: {} as Shards, profiles: {} as Shards }
  const add = (kind: 'records' | 'profiles', code: number, value: object) => {
    // A shard holds 1024 consecutive codes: 1030 / 1024 rounds down to 1. Readers of a release
    // must divide in the same way.
    const number = Math.floor(code / 1024)
    // Spreading the shard keeps the settlements added to it before; the first one starts from
    // undefined, which spreads to nothing.
    shards[kind][number] = { ...shards[kind][number], [code]: value }
  }
  let profiles = 0
  listed.forEach((given, at) => {
    const { code } = given
    // Positions 0, 2 and 4 have a climate, so the default list gives three profiles for six
    // records.
    const available = at % 2 === 0
    // Defaults stand before the given members and yield to them; availability stands after them,
    // so a listed value cannot contradict whether a profile is written.
    const place = {
      id: `osm:n${code}`,
      region: '',
      latitude: 50 + at / 7,
      longitude: 40 - at / 3,
      datasetVersion: climateVersion,
      ...given,
      available,
    }
    // Read from the merged place, so that given coordinates also reach the record and the profile.
    const { latitude, longitude } = place
    add('records', code, { code, latitude, longitude, settlement: place, sections: sections(at) })
    if (!available) return
    profiles++
    // The first profile bears another locality than its settlement, so a conversion that took the
    // name from the settlement would show.
    add('profiles', code, {
      settlementCode: code,
      datasetVersion: climateVersion,
      ...climate(at),
      id: place.id,
      locality: at === 0 ? 'Орёл (город)' : place.locality,
      latitude,
      longitude,
      sourceKind: 'era5',
    })
  })
  write('manifest.json', {
    version: referenceVersion,
    climateVersion,
    total: listed.length,
    layers: [],
    sources: [],
  })
  const manifest = { version: climateVersion, settlements: listed.length, availableProfiles: profiles }
  write('climate/manifest.json', manifest)
  for (const [number, shard] of Object.entries(shards.records)) {
    write(`${referenceVersion}/records/${number}.json`, shard)
  }
  for (const [number, shard] of Object.entries(shards.profiles)) {
    write(`climate/${climateVersion}/profiles/${number}.json`, shard)
  }
  write(`${referenceVersion}/normative-profiles.json`, normativeProfiles(normative))
  return folder
}

type Shards = Record<number, Record<number, object>>

function sections(at: number) {
  // Both sections carry this same text, which is longer than 48 bytes, so shared storage writes it
  // once and refers to it twice.
  const note = 'Снеговой район определяется по карте, а не по таблице норм.'
  return {
    snow: {
      id: 'snow',
      status: 'available',
      values: [{ label: 'Sg', value: at / 10, unit: 'кПа' }],
      notes: [note],
    },
    wind: {
      id: 'wind',
      status: 'missing',
      values: [{ label: 'w0', value: null }],
      sources: [],
      notes: [note],
    },
  }
}

function climate(at: number) {
  // Falls by one degree per position and stays negative, as the compression dictionary for
  // profiles expects.
  return {
    coldFiveDayC: -26 - at,
    monthlyMeanTemperatureC: [-7.8, -6.9, -1.3, 6.5, 13.3, 17, 19.1, 17, 11.3, 5.2, -0.8, -5.2],
  }
}

function normativeProfiles(count: number) {
  const names = [
    ['orel', 'Орёл', 'Орловская область'],
    ['mosal-sk', 'Мосальск', 'Калужская область'],
  ]
  const profiles = Array.from({ length: count }, (_, at) => {
    // Past the two named stations the defaults apply: position 0 gives sp131-0001-orel, position 2
    // gives sp131-0003-stancia-2.
    const [name = `stancia-${at}`, locality = `Станция ${at}`, region = 'Саха'] = names[at] ?? []
    const id = `sp131-${String(at + 1).padStart(4, '0')}-${name}`
    return [id, { id, locality, region, country: 'Россия', ...climate(at) }]
  })
  return Object.fromEntries(profiles)
}
