import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { validClimateProfile } from '@marlox/climate-selector'
import type { ReferenceManifest, SettlementRecord } from '@marlox/climate-selector/reference-types'
import type { ClimateProfile } from '@marlox/climate-selector/types'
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
  profiles = readShards(join(release, 'climate', manifest.climateVersion, 'profiles'))
})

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
  expect(profiles.map(profile => profile.settlementCode).sort()).toEqual(available.sort())
})

test('every value names a source of the manifest, and every gap its reason', () => {
  const sources = new Set(manifest.sources.map(({ id }) => id))
  const unfounded = records.flatMap(({ sections }) =>
    Object.values(sections).filter(section =>
      section.status === 'missing'
        ? section.values.length || !section.notes.length
        : !section.sources.length || section.sources.some(id => !sources.has(id)),
    ),
  )
  expect(unfounded).toEqual([])
  expect([...sources]).toEqual(expect.arrayContaining(['geonames', 'meteostat']))
})

test('the coverage counts every place in every section', () => {
  const totals = Object.values(manifest.coverage).map(counts =>
    Object.values(counts).reduce((sum, count) => sum + count, 0),
  )
  expect(totals).toEqual(Array(10).fill(manifest.total))
})

test('the same lists make the same release', () => {
  expect(makeDataset(temporaryFolder(), temporaryFolder())).toEqual(manifest)
})
