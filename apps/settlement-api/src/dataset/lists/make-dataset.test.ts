/*
 * Checks a release built from the project's own lists. The hook before the tests builds it in a
 * temporary folder and reads the written shards back, so writing, splitting into files and parsing
 * are covered along with the contents. The tests share the manifest, records and profiles without
 * changing them; the last one builds a second release to compare manifests. Expected places,
 * values and distances come from the lists, so a change there can call for a change here.
 */
import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { validClimateProfile } from '@marlox/climate-selector'
import type { ReferenceManifest, SectionId, SettlementRecord } from '@marlox/climate-selector/reference-types'
import type { ClimateProfile } from '@marlox/climate-selector/types'
import { DISTRICT_PLACES, DISTRICT_VALUES } from '@marlox/reference-assets'
import { beforeAll, expect, test } from 'vitest'
import { temporaryFolder } from '../../testing/small-release.ts'
import { makeDataset } from './make-dataset.ts'

let manifest: ReferenceManifest
let records: SettlementRecord[]
let profiles: ClimateProfile[]

beforeAll(() => {
  const release = temporaryFolder()
  manifest = makeDataset(release, temporaryFolder())
  records = readShards(join(release, manifest.version, 'records'))
  // Profiles lie under the climate version, which does not depend on the digest that ends the
  // manifest version.
  profiles = readShards(join(release, 'climate', manifest.climateVersion, 'profiles'))
})

/**
 * A shard is an object keyed by settlement code, and a folder may list 10.json before 2.json. The
 * result is therefore not ordered by code, and the tests search it or sort before comparing.
 */
function readShards<Value>(folder: string): Value[] {
  return readdirSync(folder).flatMap(file =>
    Object.values<Value>(JSON.parse(readFileSync(join(folder, file), 'utf8'))),
  )
}

test('the place that the reference opens with is there', () => {
  expect(records.find(({ code }) => code === 162_525)?.settlement).toMatchObject({
    id: 'osm:n296970004',
    locality: 'Алеканово',
    region: 'Рязанская область',
    latitude: 54.6264236,
    longitude: 39.9789387,
  })
})

test('every climate can be calculated with and belongs to a place that says so', () => {
  expect(profiles.filter(profile => !validClimateProfile(profile))).toEqual([])
  const available = records.filter(({ settlement }) => settlement.available).map(({ code }) => code)
  // Without a comparator the codes sort as text, 1030 before 5. Both sides sort alike, so the
  // comparison holds and also shows a duplicate.
  expect(profiles.map(profile => profile.settlementCode).sort()).toEqual(available.sort())
})

test('every section names sources of the manifest, and every gap its reason', () => {
  const sources = new Set(manifest.sources.map(({ id }) => id))
  // A section is unfounded if it is missing yet has values or lacks a note, if it names no source,
  // or if a source id is not in the manifest.
  const unfounded = records.flatMap(({ sections }) =>
    Object.values(sections).filter(
      section =>
        (section.status === 'missing' && (section.values.length || !section.notes.length)) ||
        !section.sources.length ||
        section.sources.some(id => !sources.has(id)),
    ),
  )
  expect(unfounded).toEqual([])
  expect([...sources]).toEqual(expect.arrayContaining(['geonames', 'meteostat']))
})

function sectionOf(locality: string, id: SectionId) {
  return records.find(({ settlement }) => settlement.locality === locality)!.sections[id]!
}

// The pattern is matched against the notes of the values followed by those of the section, one per
// line. A pattern ending in a line break thus requires a further note, and the empty one for Ялта
// requires that there is none.
test.each<[string, SectionId, string, unknown[], RegExp]>([
  ['Сочи', 'snow', 'available', ['II', 1], /третьими лицами\n/],
  ['Иркутск', 'snow', 'available', ['II', 1.05], /По таблице К\.1/],
  ['Сызрань', 'snow', 'available', [1.55], /^По таблице К\.1$/],
  ['Киселёвск', 'snow', 'ambiguous', ['IV', null], /значение не установлено/],
  ['Владимир', 'snow', 'ambiguous', ['III / IV', 1.85], /район III или IV/],
  ['Котлас', 'snow', 'ambiguous', ['IV / V', '2 / 2,5'], /источники расходятся/],
  ['Тольятти', 'wind', 'available', ['III', 0.38], /третьими лицами\n/],
  ['Сочи', 'ice', 'available', ['IV', 15], /один источник/],
  ['Вельск', 'ice', 'available', ['I', 'не менее 3'], /один источник/],
  ['Алеканово', 'wind', 'ambiguous', ['I', 0.23], /Рязань \(18 км\), Рыбное \(32 км\), Спасск/],
  ['Алеканово', 'climate', 'missing', [], /Ближайшие пункты таблиц: Рязань \(18 км\), /],
  ['Сочи', 'road', 'ambiguous', ['III'], /Кубань.*толкование/],
  ['Ялта', 'road', 'available', ['IV'], /^$/],
])('%s, %s: %s %j', (locality, id, status, values, said) => {
  const section = sectionOf(locality, id)
  expect([section.status, section.values.map(({ value }) => value)]).toEqual([status, values])
  expect([...section.values.flatMap(({ note }) => note ?? []), ...section.notes].join('\n')).toMatch(said)
})

test('every listed district reaches its place, and no other place is sure of one', () => {
  for (const load of ['snow', 'wind', 'ice'] as const) {
    const position = ({ latitude, longitude }: { latitude: number; longitude: number }) =>
      `${latitude} ${longitude}`
    const listed = DISTRICT_PLACES.filter(place => place[load])
    const shown = records.filter(({ sections }) =>
      sections[load]!.values[0]?.note?.startsWith('Снят с карты'),
    )
    expect(shown.map(position).sort()).toEqual(listed.map(position).sort())

    const borrowed = records
      .map(({ sections }) => sections[load]!)
      .filter(({ values }) => values[0]?.note?.startsWith('По соседним'))
    expect(new Set(borrowed.map(({ status }) => status))).toEqual(new Set(['ambiguous']))
    // Such a note names three neighbours: "Рязань (18 км), Рыбное (32 км)" yields 18 and 32, and
    // the third place one more number. For each load the greatest distance must be exactly 80.
    const distances = borrowed.flatMap(({ notes }) => notes[0]!.match(/\d+(?= км)/g)!.map(Number))
    expect([distances.length, Math.max(...distances)]).toEqual([3 * borrowed.length, 80])
  }
})

test('the tables of the districts agree with the values that the list gives', () => {
  const differing = DISTRICT_PLACES.filter(place =>
    (
      [
        ['snow', 'sg'],
        ['wind', 'w0'],
        ['ice', 'b'],
      ] as const
    ).some(([load, name]) => {
      // A reading without a value of its own has nothing to compare and is passed over.
      const reading = place[load] as Record<string, string | number> | undefined
      return reading?.[name] !== undefined && reading[name] !== DISTRICT_VALUES[load][reading.district!]
    }),
  )
  expect(differing).toEqual([])
})

test('the coverage counts every place in every section', () => {
  const totals = Object.values(manifest.coverage).map(counts =>
    Object.values(counts).reduce((sum, count) => sum + count, 0),
  )
  // sections() builds nine sections while ten counts are expected here, each adding up to the
  // number of places.
  expect(totals).toEqual(Array(10).fill(manifest.total))
})

test('the same lists make the same release', () => {
  // The version in the manifest contains a digest of records, profiles and norm rows, so equal
  // manifests stand for equal contents too.
  expect(makeDataset(temporaryFolder(), temporaryFolder())).toEqual(manifest)
})
