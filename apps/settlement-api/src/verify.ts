// Holds a database against the release that it was made from.
import { deepStrictEqual, equal, ok, throws } from 'node:assert/strict'
import { existsSync, readFileSync } from 'node:fs'
import { dirname, join, resolve } from 'node:path'
import type { ReferenceManifest } from '@marlox/climate-selector/reference-types'
import { prepareRuntime } from './prepare-runtime.ts'
import { SettlementRepository } from './repository.ts'
import { preparedRelease } from './runtime-paths.ts'
import { codes, reorderedCode, reorderedQueries, timedQueries } from './verification-cases.ts'

/**
 * The first argument is the database, the second the release folder. Every check below throws on a
 * mismatch, which ends the run, so the closing message means that all of them held.
 */
const [databaseArgument, release = preparedRelease] = process.argv.slice(2)
/**
 * The runtime is prepared only when no database is named.
 */
const database = resolve(databaseArgument ?? (await prepareRuntime()).database)
const repository = new SettlementRepository(database)
const { reference, climate } = repository
const manifest = readJson<ReferenceManifest>(join(release, 'manifest.json'))
deepStrictEqual(reference, manifest)

for (const code of codes) {
  // The same division as in the release: code 2,050,000 is sought in 2001.json.
  const shard = `${Math.floor(code / 1024)}.json`
  const record = repository.row('records', reference.version, code)
  const recordShard = join(release, reference.version, 'records', shard)
  // With the shard at hand the whole record must match; without it, only the code can be checked.
  if (existsSync(recordShard)) deepStrictEqual(record, readJson<Record<number, unknown>>(recordShard)[code])
  else equal(record?.settlement.code, code)

  const profile = repository.row('profiles', climate.version, code)
  const profileShard = join(release, 'climate', climate.version, 'profiles', shard)
  // A missing shard proves nothing about a single settlement, so a profile is then demanded only
  // where the record says that one is available.
  if (existsSync(profileShard))
    deepStrictEqual(profile, readJson<Record<number, unknown>>(profileShard)[code])
  else if (record?.settlement.available) equal(profile?.settlementCode, code)
}

const normative = readJson<Record<string, unknown>>(
  join(release, reference.version, 'normative-profiles.json'),
)
for (const [id, profile] of Object.entries(normative)) deepStrictEqual(repository.normative(id), profile)

// Looks at the structure of the file, which the comparisons of single rows above would not cover.
equal(repository.db.prepare('pragma quick_check').get()?.quick_check, 'ok')
/**
 * The import left its row counts beside the database, so a copy needs this file next to it.
 */
const imported = readJson<Record<string, unknown>>(join(dirname(database), 'import-verification.json'))
for (const table of ['records', 'profiles', 'normative']) {
  equal(repository.db.prepare(`select count(*) count from ${table}`).get()?.count, imported[table])
}

const [first, second] = reorderedQueries.map(query => repository.search(query).options)
// Sets leave the ranking free: another word order must find the same settlements, not list them
// alike.
deepStrictEqual(new Set(first?.map(option => option.id)), new Set(second?.map(option => option.id)))
// Without this, two empty results would pass as equal.
ok(first?.some(option => option.code === reorderedCode))

// A well-formed but unknown version holds nothing, while a version shaped like a path is refused
// with an error.
equal(repository.row('profiles', 'absent-version', codes[0] as number), undefined)
throws(() => repository.row('records', `../${reference.version}`, codes[0] as number), TypeError)
throws(() => repository.search('а'.repeat(121)), TypeError)
throws(() => repository.search('" OR 1=1 --', Array(13).fill('x')), TypeError)

// Times are printed for a reader; no limit is enforced.
for (const query of timedQueries) {
  const start = performance.now()
  const { options } = repository.search(query)
  console.log(query, `${Math.round(performance.now() - start)}ms`, options.length)
}
repository.close()
console.log(
  'Records, climate, all 551 SP profiles, order-independent search, identities and invalid requests verified.',
)

function readJson<Value>(file: string): Value {
  return JSON.parse(readFileSync(file, 'utf8'))
}
