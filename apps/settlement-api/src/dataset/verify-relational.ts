// Holds a schema-5 database against another database of the same release: same answers, measured.
import { deepStrictEqual, equal, ok } from 'node:assert/strict'
import { mkdirSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { join, resolve } from 'node:path'
import type { SettlementSearchResult } from '@marlox/climate-selector/types'
import { SettlementRepository } from '../repository.ts'
import { buildSearchIndex } from '../search/build-search-index.ts'
import { payloadColumns } from './payload-columns.ts'
import { runtimeDatabase, sourceDatabase } from './runtime-paths.ts'
import { COMPARED_QUERIES } from './verification-cases.ts'

/**
 * The first argument is the database under test, the second the one whose answers count as right.
 */
const [database = runtimeDatabase, baselineDatabase = sourceDatabase] = process.argv.slice(2)
const output = resolve('.local/relational-verification')
const index = join(output, 'search.sqlite')
mkdirSync(output, { recursive: true })
// An index of an earlier run would serve the searches that are to run without one.
rmSync(index, { force: true })

const checks: string[] = []
const baseline = new SettlementRepository(baselineDatabase)
/**
 * The index path is given although the file was just removed, so the first searches run without an
 * index and attachSearchIndex can pick it up later.
 */
const relational = new SettlementRepository(database, { searchIndex: index })
try {
  checkStorage()
  // Up to four identities that the baseline really finds, and a fixed one of another kind, to be
  // looked up as recent choices with an empty query.
  const recent = [
    ...baseline
      .search('Гжель')
      .options.slice(0, 4)
      .map(option => option.id),
    'sp131-moscow',
  ]
  // The zero in indexedMs is filled in after the index has been built, when the same queries run
  // again.
  const queries = COMPARED_QUERIES.map(query => {
    const { result, elapsedMs } = comparedSearch(query)
    return { query, unindexedMs: elapsedMs, options: result.options.length, indexedMs: 0 }
  })
  // Confirms that the times just taken belong to searches without an index.
  equal(relational.indexAttached, false)
  comparedSearch('', recent)
  checks.push('identical unindexed search and recent identities')

  const timings = { baseline: timeReads(baseline), relational: timeReads(relational) }

  const start = performance.now()
  const built = await buildSearchIndex(database, index, {
    pauseMs: 0,
    onProgress(progress) {
      // Reports the end and every 50,000th row, and drops the progress in between.
      if (progress.status === 'ready' || progress.rows % 50_000 === 0) console.log(JSON.stringify(progress))
    },
  })
  const elapsedMs = performance.now() - start
  equal(built.status, 'ready')

  // The repository was opened before this file existed, so the finished index has to be attached
  // explicitly before the second round.
  relational.attachSearchIndex()
  for (const entry of queries) entry.indexedMs = comparedSearch(entry.query).elapsedMs
  ok(relational.indexAttached)
  comparedSearch('', recent)
  checks.push('identical indexed search and recent identities')

  const report = JSON.stringify(
    {
      database,
      baseline: baselineDatabase,
      queries,
      checks,
      timings,
      index: { ...built, bytes: statSync(index).size, elapsedMs },
    },
    null,
    2,
  )
  // Reached only when all checks have passed; a failed comparison goes straight to closing both
  // databases, and no new report is written.
  writeFileSync(join(output, 'report.json'), report)
  console.log(report)
} finally {
  baseline.close()
  relational.close()
}

/**
 * A sound database answers integrity_check with the single word ok, while foreign_key_check gives
 * one row per violation, so there no row at all is the good result.
 */
function checkStorage(): void {
  const { db, schema, reference, climate } = relational
  equal(schema, 5)
  deepStrictEqual(payloadColumns(db), [])
  equal(db.prepare('pragma integrity_check').get()?.integrity_check, 'ok')
  equal(db.prepare('pragma foreign_key_check').get(), undefined)
  deepStrictEqual(reference, baseline.reference)
  deepStrictEqual(climate, baseline.climate)
  checks.push('no JSON/BLOB/search strings; SQL integrity and foreign keys; exact manifests')
}

function comparedSearch(
  query: string,
  recent: string[] = [],
): { result: SettlementSearchResult; elapsedMs: number } {
  const start = performance.now()
  const result = relational.search(query, recent)
  const elapsedMs = performance.now() - start
  // The baseline runs after the clock has stopped, so its time is not counted. The comparison
  // includes the order of the options, and the query serves as the message on failure.
  deepStrictEqual(result, baseline.search(query, recent), query)
  return { result, elapsedMs }
}

/** Times of reads that no cache has seen, from the middle of a full dataset. */
function timeReads(repository: SettlementRepository) {
  // The codes come from the baseline whichever repository is timed, so both read the same rows.
  // With 150,000 profiles the reading starts at offset 130,000, with 10,000 at 9,600, and with
  // fewer than 400 at 0.
  const { count } = baseline.db.prepare('select count(*) count from profiles').get() as { count: number }
  const codes = baseline.db
    .prepare('select code from profiles order by code limit 400 offset ?')
    .all(Math.max(0, Math.min(130_000, count - 400)))
    .map(row => row.code as number)
  const time = (read: (code: number) => unknown) => {
    const times = codes.map(code => {
      const start = performance.now()
      // A missing row ends the run, so a quick miss cannot pass for a quick read.
      ok(read(code), String(code))
      return performance.now() - start
    })
    times.sort((a, b) => a - b)
    // With 400 sorted times these are the entries at index 200 and 380.
    return { medianMs: times[Math.floor(times.length * 0.5)], p95Ms: times[Math.floor(times.length * 0.95)] }
  }
  return {
    records: time(code => repository.row('records', repository.reference.version, code)),
    profiles: time(code => repository.row('profiles', repository.climate.version, code)),
  }
}
