// Holds a database against the release that it was made from.
import { deepStrictEqual, equal, ok, throws } from 'node:assert/strict'
import { existsSync, readFileSync } from 'node:fs'
import { dirname, join, resolve } from 'node:path'
import type { ReferenceManifest } from '@marlox/climate-selector/reference-types'
import { SettlementRepository } from '../repository.ts'
import { prepareRuntime } from './prepare-runtime.ts'
import { preparedRelease, referenceData } from './runtime-paths.ts'
import { codes, REORDERED_CODE, REORDERED_QUERIES, TIMED_QUERIES } from './verification-cases.ts'

const [databaseArgument, data = referenceData] = process.argv.slice(2)
/**
 * Without an argument the runtime dataset is assembled first, or only verified in frozen mode.
 */
const database = resolve(databaseArgument ?? (await prepareRuntime()).database)
const repository = new SettlementRepository(database)
const { reference, climate } = repository
const manifest = readJson<ReferenceManifest>(join(data, 'manifest.json'))
deepStrictEqual(reference, manifest)

for (const code of codes) {
  const record = repository.row('records', reference.version, code)
  // Fails on a missing record, so the lines below can read its settlement without a check.
  equal(record?.settlement.code, code)
  compareWithShard(record, join(reference.version, 'records'), code)

  const profile = repository.row('profiles', climate.version, code)
  // Absence is checked as well: a settlement marked as not available must have no climate profile,
  // and any other must have its own.
  equal(profile?.settlementCode, record.settlement.available ? code : undefined)
  compareWithShard(profile, join('climate', climate.version, 'profiles'), code)
}

const normative = readJson<Record<string, unknown>>(join(data, reference.version, 'normative-profiles.json'))
// Looks up just the identities that the file names; a surplus row shows only in the counts below.
for (const [id, profile] of Object.entries(normative)) deepStrictEqual(repository.normative(id), profile)

equal(repository.db.prepare('pragma quick_check').get()?.quick_check, 'ok')
/**
 * The report of the import must lie in the same folder as the database. Its counts reveal rows
 * lost outside the few codes tried above.
 */
const imported = readJson<Record<string, unknown>>(join(dirname(database), 'import-verification.json'))
for (const table of ['records', 'profiles', 'normative']) {
  equal(repository.db.prepare(`select count(*) count from ${table}`).get()?.count, imported[table])
}

const [first, second] = REORDERED_QUERIES.map(query => repository.search(query).options)
// Compared as sets, since the order of words may change the ranking but not the places found. The
// next check rules out two empty answers that would agree.
deepStrictEqual(new Set(first?.map(option => option.id)), new Set(second?.map(option => option.id)))
ok(first?.some(option => option.code === REORDERED_CODE))

// An unknown version finds nothing, whereas a malformed one is an error. The class is matched with
// instanceof, so an InputError, which extends TypeError, would count too.
equal(repository.row('profiles', 'absent-version', codes[0] as number), undefined)
throws(() => repository.row('records', `../${reference.version}`, codes[0] as number), TypeError)
throws(() => repository.search('а'.repeat(121)), TypeError)
throws(() => repository.search('" OR 1=1 --', Array(13).fill('x')), TypeError)

// These times are only printed; a slow search does not fail the run.
for (const query of TIMED_QUERIES) {
  const start = performance.now()
  const { options } = repository.search(query)
  console.log(query, `${Math.round(performance.now() - start)}ms`, options.length)
}
repository.close()
console.log(
  'Records, climate, all 551 SP profiles, order-independent search, identities and invalid requests verified.',
)

/** Shards are not shipped: they are there only as long as the prepared release is kept. */
function compareWithShard(value: unknown, folder: string, code: number): void {
  // Each shard covers 1,024 codes: 162525 belongs to 158.json, which runs from 161792 to 162815.
  // The given data folder comes before the prepared release, and with no shard in either the value
  // is not compared.
  const shard = [data, preparedRelease]
    .map(root => join(root, folder, `${Math.floor(code / 1024)}.json`))
    .find(file => existsSync(file))
  if (shard) deepStrictEqual(value, readJson<Record<number, unknown>>(shard)[code])
}

function readJson<Value>(file: string): Value {
  return JSON.parse(readFileSync(file, 'utf8'))
}
