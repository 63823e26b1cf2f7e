/*
 * Joins the JSON lists into a release: one record per settlement, a climate profile for those
 * bound to a row of the norm, and a manifest that describes both. The records are built first,
 * then counted, then hashed, because the version that names the folders comes from the digest of
 * the contents. Both target folders are deleted and rewritten only after everything has been
 * computed, so a list that cannot be read leaves the earlier output in place.
 */
import { hash } from 'node:crypto'
import { mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import type { ReferenceManifest, SettlementRecord } from '@marlox/climate-selector/reference-types'
import type { ClimateProfile, NormativeProfile, SettlementPlace } from '@marlox/climate-selector/types'
import { mapLayers } from '@marlox/reference-assets'
import { preparedRelease, referenceData, workspace } from '../runtime-paths.ts'
import { coverage } from './coverage.ts'
import { lightCoefficientRows } from './light-coefficients.ts'
import type { ListedClimate, ListedRoadZone, ListedSettlement } from './listed-settlement.ts'
import { sections } from './sections.ts'
import { sources } from './sources.ts'

/** Of the lists in the data folder: change it with them. */
const DATE = '20261226'
/** Links and drafts of the calculators name it: a new one makes them ask for climates that are gone. */
const CLIMATE_VERSION = 'ru-20261226-v1'
/**
 * Decides which file holds a code. It is published in the manifest as shardSize, since a reader
 * needs the same divisor to find a record.
 */
const SHARD_SIZE = 1024

/**
 * Writes the prepared release that the import reads, and the reference's own data, from the lists in
 * the data folder.
 */
export function makeDataset(
  releaseFolder = preparedRelease,
  referenceFolder = referenceData,
): ReferenceManifest {
  const settlements = readList<ListedSettlement>('settlements.json')
  const climates = readList<ListedClimate>('sp131-climate.json')
  // The edition stays out of the release. Rows are keyed by id, the value that a settlement refers
  // to by spId; of two rows with one id the later would win.
  const normative = Object.fromEntries(climates.map(({ edition: _, ...climate }) => [climate.id, climate]))
  const surroundings = {
    stations: settlements.filter(({ spId }) => spId),
    roadZones: readList<ListedRoadZone>('road-zones.json'),
  }
  // Filled while the records are mapped below, so it is complete only after that and must not be
  // counted earlier.
  const profiles = new Map<number, ClimateProfile>()
  const records = settlements.map((listed): SettlementRecord => {
    // A settlement without an spId, or with one that no row has, gets no climate: its place says
    // available: false and no profile is written.
    const climate = listed.spId ? normative[listed.spId] : undefined
    const place = settlementPlace(listed, climate !== undefined)
    const profile = climate && climateProfile(place, climate)
    if (profile) profiles.set(listed.code, profile)
    return {
      code: listed.code,
      latitude: listed.latitude,
      longitude: listed.longitude,
      settlement: place,
      sections: Object.fromEntries(
        sections(listed, profile, surroundings).map(section => [section.id, section]),
      ),
    }
  })

  const counts = coverage(records, profiles)
  // The map layers depend on the version, which is not known yet, so they are made with an empty
  // one here and replaced in the manifest. A section counts as incomplete as soon as one place
  // lacks it.
  const content = {
    geographyVersion: `ru-places-${DATE}`,
    climateVersion: CLIMATE_VERSION,
    total: records.length,
    shardSize: SHARD_SIZE,
    sources,
    layers: mapLayers(''),
    coverage: counts,
    capitals: settlements
      .filter(({ capital }) => capital)
      .map(({ code, locality: name, latitude, longitude }) => ({ code, name, latitude, longitude })),
    readiness: 'review',
    incompleteSections: Object.entries(counts)
      .filter(([, statuses]) => statuses.missing)
      .map(([id]) => id),
    lightCoefficientRows,
  }
  // The profiles are spread into pairs because JSON.stringify turns a Map into {}, which would
  // hide their changes from the digest. A change in any of the four parts gives another version.
  const digest = hash('sha256', JSON.stringify([content, records, [...profiles], normative]))
  const version = `ru-reference-${DATE}-${digest.slice(0, 12)}`
  const manifest = { version, ...content, layers: mapLayers(version) }
  const climate = { version: CLIMATE_VERSION, settlements: records.length, availableProfiles: profiles.size }
  // The spread brings in the climate version as version, which is why the version of the manifest
  // has a name of its own here.
  const audit = {
    referenceVersion: manifest.version,
    ...climate,
    normative: climates.length,
    coverage: counts,
  }

  // The whole folder goes, since shards of another version lie under another name and would
  // otherwise remain beside the new ones.
  rmSync(releaseFolder, { recursive: true, force: true })
  writeJson(join(releaseFolder, 'manifest.json'), manifest)
  writeJson(join(releaseFolder, 'climate/manifest.json'), climate)
  const recordsByCode = new Map(records.map(record => [record.code, record]))
  writeShards(join(releaseFolder, manifest.version, 'records'), recordsByCode)
  writeShards(join(releaseFolder, 'climate', CLIMATE_VERSION, 'profiles'), profiles)
  writeJson(join(releaseFolder, manifest.version, 'normative-profiles.json'), normative)

  // This copy holds the manifest, the audit and the norm rows, but no records or profiles.
  rmSync(referenceFolder, { recursive: true, force: true })
  writeJson(join(referenceFolder, 'manifest.json'), manifest)
  writeJson(join(referenceFolder, 'audit.json'), audit)
  writeJson(join(referenceFolder, manifest.version, 'manifest.json'), manifest)
  writeJson(join(referenceFolder, manifest.version, 'normative-profiles.json'), normative)
  return manifest
}

function settlementPlace(listed: ListedSettlement, available: boolean): SettlementPlace {
  const { code, id, spId, locality, aliases, region, district, latitude, longitude, population } = listed
  return withoutAbsent({
    code,
    id,
    spId,
    locality,
    aliases,
    region,
    district,
    latitude,
    longitude,
    population,
    datasetVersion: CLIMATE_VERSION,
    available,
  })
}

/** The climate row of the norm that is bound to the settlement. */
function climateProfile(place: SettlementPlace, climate: NormativeProfile): ClimateProfile {
  // The members of the place come after the row of the norm and replace its id, name and
  // coordinates. If the place has no district, the undefined member still displaces that of the
  // norm and is then dropped.
  const { id, locality, region, district, latitude, longitude } = place
  return withoutAbsent({
    settlementCode: place.code,
    datasetVersion: CLIMATE_VERSION,
    ...climate,
    sourceKind: 'sp' as const,
    id,
    locality,
    region,
    district,
    latitude,
    longitude,
  })
}

/**
 * Removes members that are undefined and keeps null, so that an object in memory has the same
 * members as after a trip through JSON.
 */
function withoutAbsent<Value extends object>(value: Value): Value {
  return Object.fromEntries(Object.entries(value).filter(([, member]) => member !== undefined)) as Value
}

function writeShards(folder: string, values: ReadonlyMap<number, object>): void {
  const shards = new Map<number, Record<number, object>>()
  for (const [code, value] of values) {
    // Code 162525 divided by 1024 gives 158.7, so it goes to 158.json, which covers 161792 to
    // 162815. A range without codes gets no file.
    const number = Math.floor(code / SHARD_SIZE)
    const shard = shards.get(number) ?? {}
    shard[code] = value
    shards.set(number, shard)
  }
  for (const [number, shard] of shards) writeJson(join(folder, `${number}.json`), shard)
}

/**
 * The type is asserted and not checked: a list of another shape passes here and shows up only
 * where its members are used.
 */
function readList<Item>(file: string): Item[] {
  return JSON.parse(readFileSync(join(workspace, 'data', file), 'utf8'))
}

function writeJson(file: string, value: unknown): void {
  mkdirSync(dirname(file), { recursive: true })
  writeFileSync(file, JSON.stringify(value))
}

if (import.meta.main) {
  const { version, total } = makeDataset()
  console.log(JSON.stringify({ version, total }))
}
