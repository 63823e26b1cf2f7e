/*
 * Turns a prepared release of JSON files into one SQLite database plus a JSON report beside it.
 * importDataset checks the manifests, fills a temporary database in a single transaction, and
 * renames it only after the counts and SQLite's integrity check pass. The record and profile
 * importers draw on readShards, which also collects file digests in the shared sourceHashes
 * object, and store values through comparedInsert, which reads each one back. Shard order matters,
 * because it decides the row ids that tie settlements to their search entries.
 */
import { hash } from 'node:crypto'
import {
  existsSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  renameSync,
  statSync,
  writeFileSync,
} from 'node:fs'
import { dirname, join, relative, resolve, sep } from 'node:path'
import { DatabaseSync } from 'node:sqlite'
import { deflateRawSync, inflateRawSync } from 'node:zlib'
import type {
  ClimateManifest,
  ReferenceManifest,
  SettlementRecord,
} from '@marlox/climate-selector/reference-types'
import { placeSearchText } from '@marlox/climate-selector/search-text'
import type { ClimateProfile, NormativeProfile, SettlementPlace } from '@marlox/climate-selector/types'
import { shortTerms } from '../search/short-terms.ts'
import { hashFile } from './hash-file.ts'
import { workspace } from './runtime-paths.ts'

interface ImportReport {
  file: string
  bytes: number
  sha256: string
  referenceVersion: string
  climateVersion: string
  records: number
  profiles: number
  normative: number
  comparison: string
  sourceHashes: Record<string, string>
}

type Say = (...words: unknown[]) => void

/**
 * An import with any other number of normative profiles is refused as incomplete.
 */
const NORMATIVE_PROFILES = 551

/** Writes a prepared release into a new database in which every value reads back exactly as it came. */
export async function importDataset(
  source: string,
  output: string,
  say: Say = console.log,
): Promise<ImportReport> {
  const root = resolve(source)
  const file = resolve(output)
  const temporary = `${file}.tmp`
  // A failed import leaves its .tmp file behind, so that path stays refused until someone removes
  // the file.
  if (existsSync(file) || existsSync(temporary))
    throw new Error('Output exists; choose a new candidate path.')
  mkdirSync(dirname(file), { recursive: true })
  const reference = readJson<ReferenceManifest>(root, 'manifest.json')
  const climate = readJson<ClimateManifest>(root, 'climate/manifest.json')
  // Checked before the database is opened, so mismatched manifests leave no .tmp file.
  if (reference.climateVersion !== climate.version) throw new Error('Release mismatch')

  const db = new DatabaseSync(temporary)
  let summary: Omit<ImportReport, 'file' | 'bytes' | 'sha256' | 'comparison'>
  try {
    // Must precede the transaction: SQLite cannot change the journal mode inside one.
    createSchema(db)
    // An error before the commit leaves the transaction open, and closing the database rolls it
    // back.
    db.exec('begin immediate')
    const sourceHashes: Record<string, string> = {}
    const addMetadata = db.prepare('insert into metadata (key, json) values (?, ?)')
    addMetadata.run('reference', JSON.stringify(reference))
    addMetadata.run('climate', JSON.stringify(climate))
    const records = importRecords(db, join(root, reference.version, 'records'), reference, sourceHashes)
    say('Imported and compared records:', records)
    const profiles = importProfiles(
      db,
      join(root, 'climate', climate.version, 'profiles'),
      climate,
      sourceHashes,
    )
    const normative = importNormative(db, join(root, reference.version), reference)
    // The counts must agree with both manifests. With 6 records, for example, reference.total and
    // climate.settlements must both be 6; a shard lacking one entry gives 5 and stops the import.
    const complete =
      records === reference.total &&
      records === climate.settlements &&
      profiles === climate.availableProfiles &&
      normative === NORMATIVE_PROFILES
    if (!complete) throw new Error('Incomplete import')
    const versions = { referenceVersion: reference.version, climateVersion: climate.version }
    summary = { ...versions, records, profiles, normative, sourceHashes }
    // Written after the imports because it holds their counts, yet still inside the transaction.
    addMetadata.run('schema', JSON.stringify({ version: 2, ...summary }))
    db.exec("insert into search (search) values ('optimize'); commit; pragma optimize")
    if (db.prepare('pragma integrity_check').get()?.integrity_check !== 'ok')
      throw new Error('SQLite integrity')
  } finally {
    // Runs on failure too, and comes before the rename so that no open handle remains on the file
    // being moved.
    db.close()
  }
  // Only a database that passed the checks above gets the final name.
  renameSync(temporary, file)
  // The digests are split off so that they come last in the report, after the short fields.
  const { sourceHashes, ...counts } = summary
  const report: ImportReport = {
    file: relative(workspace, file).replaceAll(sep, '/'),
    bytes: statSync(file).size,
    sha256: await hashFile(file),
    ...counts,
    comparison: 'Every imported record/profile JSON compared byte-for-byte after canonical serialization',
    sourceHashes,
  }
  writeFileSync(`${file}.json`, JSON.stringify(report, null, 2))
  // The message gives the number of source files in place of their digests.
  say(JSON.stringify({ ...report, sourceHashes: Object.keys(sourceHashes).length }))
  return report
}

/**
 * Trigram search cannot match fewer than three characters, so shorter terms have their own table,
 * keyed by term and row id. The settlements table keeps its implicit rowid beside its composite
 * key, and search and short_terms refer to that rowid. user_version equals the schema version
 * noted in the metadata.
 */
function createSchema(db: DatabaseSync): void {
  db.exec(`
    pragma journal_mode = delete;
    pragma synchronous = full;
    create table metadata (key text primary key, json text not null) strict;
    create table settlements (
      version text not null, code integer not null, id text not null, sp_id text, json text not null,
      search_text text not null, primary key (version, code)
    ) strict;
    create index settlement_id on settlements (version, id);
    create index settlement_sp on settlements (version, sp_id);
    create table records (
      version text not null, code integer not null, json blob not null, primary key (version, code)
    ) strict;
    create table profiles (
      version text not null, code integer not null, json blob not null, primary key (version, code)
    ) strict;
    create table normative (
      version text not null, id text not null, json text not null, primary key (version, id)
    ) strict;
    create virtual table search using fts5 (text, tokenize = 'trigram');
    create table short_terms (
      term text not null, row_id integer not null, primary key (term, row_id)
    ) strict;
    pragma user_version = 2;
  `)
}

function importRecords(
  db: DatabaseSync,
  folder: string,
  reference: ReferenceManifest,
  sourceHashes: Record<string, string>,
): number {
  const addSettlement = db.prepare(
    'insert into settlements (version, code, id, sp_id, json, search_text) values (?, ?, ?, ?, ?, ?)',
  )
  const addText = db.prepare('insert into search (rowid, text) values (?, ?)')
  // A term that occurs twice for one place would break the primary key; the repeat is ignored.
  const addTerm = db.prepare('insert or ignore into short_terms (term, row_id) values (?, ?)')
  const addRecord = comparedInsert(db, 'records')
  let count = 0
  for (const [key, record] of readShards<SettlementRecord>(folder, 'records', sourceHashes)) {
    const place = record.settlement as SettlementPlace & { code: number }
    const { code, latitude, longitude } = record
    // A record without a settlement fails at the code comparison, before the coordinates are read.
    const same = place?.code === code && place.latitude === latitude && place.longitude === longitude
    if (code !== Number(key) || !same) throw new Error(`Identity mismatch ${key}`)
    const text = placeSearchText(place)
    // Settlements are stored under the climate version, but the records below under the reference
    // version; lookups must use the matching one. A missing spId becomes null because node:sqlite
    // does not bind undefined.
    const { lastInsertRowid: rowId } = addSettlement.run(
      reference.climateVersion,
      code,
      place.id,
      place.spId ?? null,
      JSON.stringify(place),
      text,
    )
    // The search row takes the settlement's row id, its only link back to the place.
    addText.run(rowId, text)
    for (const term of shortTerms(text)) addTerm.run(term, rowId)
    if (!addRecord(reference.version, code, record)) throw new Error(`Record changed ${key}`)
    count++
  }
  return count
}

function importProfiles(
  db: DatabaseSync,
  folder: string,
  { version }: ClimateManifest,
  sourceHashes: Record<string, string>,
): number {
  const addProfile = comparedInsert(db, 'profiles')
  let count = 0
  for (const [key, profile] of readShards<ClimateProfile>(folder, 'profiles', sourceHashes)) {
    const code = Number(key)
    // The shard key, the profile's own code and the manifest's version must all agree, or a
    // profile could be filed under the wrong settlement or release.
    if (profile.settlementCode !== code || profile.datasetVersion !== version) {
      throw new Error(`Profile identity ${key}`)
    }
    if (!addProfile(version, code, profile)) throw new Error(`Profile changed ${key}`)
    count++
  }
  return count
}

/**
 * These profiles are kept as plain JSON text, not compressed. The result is the number of entries
 * in the file, which importDataset holds against the required count.
 */
function importNormative(db: DatabaseSync, folder: string, { version }: ReferenceManifest): number {
  const add = db.prepare('insert into normative (version, id, json) values (?, ?, ?)')
  const profiles = Object.entries(
    readJson<Record<string, NormativeProfile>>(folder, 'normative-profiles.json'),
  )
  for (const [id, profile] of profiles) add.run(version, id, JSON.stringify(profile))
  return profiles.length
}

/** Inserts a value and tells whether it reads back as the same text. */
function comparedInsert(db: DatabaseSync, table: 'records' | 'profiles') {
  // SQL cannot bind a table name, so it is put into the text; the parameter's type limits it to
  // two names.
  const insert = db.prepare(`insert into ${table} (version, code, json) values (?, ?, ?)`)
  const select = db.prepare(`select json from ${table} where version = ? and code = ?`)
  return (version: string, code: number, value: object): boolean => {
    const text = JSON.stringify(value)
    // Raw deflate has no header or checksum, so readers must use the raw inflate as well.
    insert.run(version, code, deflateRawSync(text))
    return inflateRawSync(select.get(version, code)?.json as Uint8Array).toString() === text
  }
}

/** Values of all shards by code, ascending within each; notes the digest of every file read. */
function* readShards<Value>(
  folder: string,
  kind: string,
  sourceHashes: Record<string, string>,
): IterableIterator<[code: string, value: Value]> {
  const files = readdirSync(folder).filter(name => name.endsWith('.json'))
  // Names sort as strings, so 10.json comes before 2.json. Another order would give the
  // settlements other row ids.
  for (const file of files.sort()) {
    const bytes = readFileSync(join(folder, file))
    // The digest covers the same bytes that are parsed. As a generator, this fills sourceHashes
    // only as far as the caller iterates.
    sourceHashes[`${kind}/${file}`] = hash('sha256', bytes)
    const shard: Record<string, Value> = JSON.parse(bytes.toString())
    yield* Object.entries(shard).sort(([a], [b]) => Number(a) - Number(b))
  }
}

function readJson<Value>(folder: string, file: string): Value {
  return JSON.parse(readFileSync(join(folder, file), 'utf8'))
}

if (import.meta.main) {
  const [source = '.local/settlements/prepared', output = '.local/settlements/candidate.sqlite'] =
    process.argv.slice(2)
  await importDataset(source, output)
}
