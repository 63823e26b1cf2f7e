/*
 * Builds search indexes over 25 invented places and checks what is published, when, and whether a
 * repository accepts it. The databases are built once, while each test gets an index path of its
 * own, which the helper reads from a shared variable. Interrupted builds are made by aborting from
 * the progress callback, and working files are spoilt between two builds to see that the second
 * still ends well.
 */
import { copyFileSync, existsSync, readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { DatabaseSync } from 'node:sqlite'
import { beforeAll, beforeEach, expect, test } from 'vitest'
import { SettlementRepository } from '../repository.ts'
import { databasesOfEverySchema } from '../testing/databases.ts'
import { temporaryFolder } from '../testing/small-release.ts'
import { buildSearchIndex, type SearchIndexProgress } from './build-search-index.ts'

/**
 * The codes fall from 100 to 76 while the names count up. Every third place, beginning with the
 * first, lies in the other region, which makes nine of the 25.
 */
const listed = Array.from({ length: 25 }, (_, at) => ({
  code: 100 - at,
  locality: `Мосальск ${at}`,
  region: at % 3 ? 'Калужская область' : 'Орловская область',
}))
let databases: Record<number, string>
let database: string
let index: string

beforeAll(async () => {
  databases = await databasesOfEverySchema(listed)
  database = databases[5] as string
})

beforeEach(() => {
  // The folder "search" does not exist yet; the build has to make it.
  index = join(temporaryFolder(), 'search', 'index.sqlite')
})

/** What an index finds, and what it was built from. */
function content(path: string) {
  const db = new DatabaseSync(path, { readOnly: true })
  const found = ['мос', 'орловская', 'альск 2'].map(text =>
    db.prepare('select rowid from search where search match ?').all(`"${text}"`),
  )
  const tables = ['cache_identity', 'cache_progress', 'short_terms'].map(table =>
    db.prepare(`select * from ${table}`).all(),
  )
  db.close()
  return { found, tables }
}

function isAttached(path = database): boolean {
  const repository = new SettlementRepository(path, { searchIndex: index })
  repository.attachSearchIndex()
  const attached = repository.indexAttached
  // Has to hold with and without the index: the list ends at 12 of the 25 matches.
  expect(repository.search('мосальск').options).toHaveLength(12)
  repository.close()
  return attached
}

test('a build reports its batches and publishes a complete index', async () => {
  const progress: SearchIndexProgress[] = []
  // Compared at the end, as a build may not change the database that it reads.
  const before = readFileSync(database)
  const options = {
    batchSize: 10,
    pauseMs: 0,
    onProgress: (step: SearchIndexProgress) => progress.push(step),
  }
  expect(await buildSearchIndex(database, index, options)).toEqual({ status: 'ready', rows: 25 })
  // 25 rows in batches of 10 leave 5 for the third, and the finished index is reported by a call
  // of its own.
  expect(progress.map(({ status, rows }) => `${status} ${rows}`)).toEqual([
    'building 10',
    'building 20',
    'building 25',
    'ready 25',
  ])
  expect(readdirSync(dirname(index))).toEqual(['index.sqlite'])
  expect(isAttached()).toBe(true)
  const written = statSync(index).mtimeMs
  expect(await buildSearchIndex(database, index, options)).toEqual({ status: 'ready', rows: 25 })
  // The second build finds a fitting index, so it reports nothing and does not touch the file.
  expect(progress).toHaveLength(4)
  expect(statSync(index).mtimeMs).toBe(written)
  expect(readFileSync(database).equals(before)).toBe(true)
})

test('an interrupted build continues and ends with the same index', async () => {
  const uninterrupted = `${index}.whole`
  await buildSearchIndex(database, uninterrupted, { pauseMs: 0 })
  const progress: number[] = []
  for (let stops = 0; stops < 3; stops++) {
    const stop = new AbortController()
    const onProgress = ({ rows }: SearchIndexProgress) => {
      progress.push(rows)
      // Takes effect after the batch in hand has been saved, so each round adds exactly five rows.
      stop.abort()
    }
    const options = { batchSize: 5, pauseMs: 0, signal: stop.signal, onProgress }
    expect(await buildSearchIndex(database, index, options)).toEqual({
      status: 'paused',
      rows: 5 * (stops + 1),
      total: 25,
    })
    expect(existsSync(index)).toBe(false)
  }
  expect(progress).toEqual([5, 10, 15])
  await buildSearchIndex(database, index, { batchSize: 5, pauseMs: 0 })
  // One build used batches of 1000 and the other batches of 5, yet hits, progress and short terms
  // must be the same.
  expect(content(index)).toEqual(content(uninterrupted))
})

test.each([
  ['of another database', "update cache_identity set databaseId = 'other'"],
  ['without its progress', 'delete from cache_progress'],
  ['with more rows than there are', 'update cache_progress set rows = 26'],
  ['with foreign tables', 'drop table cache_identity'],
  ['that is no database', undefined],
])('a working file %s is built anew', async (_, sql) => {
  const stop = new AbortController()
  // Stops after one batch, which leaves a working file with 5 of the 25 rows to be spoilt.
  const options = { batchSize: 5, pauseMs: 0, signal: stop.signal, onProgress: () => stop.abort() }
  await buildSearchIndex(database, index, options)
  const workingFile = `${index}.building`
  if (sql) {
    const db = new DatabaseSync(workingFile)
    db.exec(sql)
    db.close()
  } else writeFileSync(workingFile, 'no database'.repeat(1000))
  const rows: number[] = []
  await buildSearchIndex(database, index, {
    batchSize: 25,
    pauseMs: 0,
    onProgress: step => rows.push(step.rows),
  })
  expect(rows).toEqual([25, 25])
  expect(isAttached()).toBe(true)
})

test('a published index of another database is not used, and replaced by the next build', async () => {
  // Has 24 settlements, so its identity differs at least in their number.
  const other = (await databasesOfEverySchema(listed.slice(1)))[5] as string
  await buildSearchIndex(other, index, { pauseMs: 0 })
  expect(isAttached()).toBe(false)
  await buildSearchIndex(database, index, { pauseMs: 0 })
  expect(isAttached()).toBe(true)
})

test('an index of the first format is used', async () => {
  await buildSearchIndex(database, index, { pauseMs: 0 })
  const db = new DatabaseSync(index)
  // The first format keeps the identity as JSON in a metadata table, which is made by hand here
  // from a new index.
  const identity = JSON.stringify({ ...db.prepare('select * from cache_identity').get(), format: 1 })
  db.exec('drop table cache_identity; drop table cache_progress; create table metadata (key text, json text)')
  db.prepare("insert into metadata values ('identity', ?)").run(identity)
  db.close()
  expect(isAttached()).toBe(true)
})

test('schemas 1 to 3 need no index, schema 4 can use one', async () => {
  expect(await buildSearchIndex(databases[2] as string, index)).toEqual({ status: 'embedded' })
  // The folder is made before the schema is looked at, so it exists but stays empty.
  expect(readdirSync(dirname(index))).toEqual([])
  expect(await buildSearchIndex(databases[4] as string, index, { pauseMs: 0 })).toEqual({
    status: 'ready',
    rows: 25,
  })
  expect(isAttached(databases[4])).toBe(true)
})

test('the index never takes the place of the database', async () => {
  const copy = join(temporaryFolder(), 'settlements.sqlite')
  copyFileSync(database, copy)
  await expect(buildSearchIndex(copy, copy)).rejects.toThrow(
    'Search index must be separate from reference data',
  )
  // A build deletes an unfit file at the index path, so the paths have to be compared before that.
  expect(existsSync(copy)).toBe(true)
})
