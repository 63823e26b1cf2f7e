/*
 * Fills a search index in batches and publishes it by renaming a working file, so an unfinished
 * index never lies at the final path. A build first tries the index that is already there; only if
 * that does not fit does it continue or create the working file and read the source rows after the
 * stored cursor. Rows, short terms and cursor of a batch are committed together, which lets a
 * stopped build go on without gaps or doubles. Run directly, the module takes both paths from the
 * command line.
 */
import { existsSync, mkdirSync, renameSync, rmSync } from 'node:fs'
import { dirname, resolve } from 'node:path'
import { DatabaseSync } from 'node:sqlite'
import { setTimeout as wait } from 'node:timers/promises'
import { SettlementDatabase } from '../storage/settlement-database.ts'
import { attachSearchIndex, type IndexIdentity, indexIdentity, sameIdentity } from './search-index.ts'
import { type SearchRow, searchRows } from './search-rows.ts'
import { shortTerms } from './short-terms.ts'

export interface SearchIndexProgress {
  status: 'building' | 'ready'
  rows: number
  total: number
}

type SearchIndexResult =
  | { status: 'embedded' }
  | { status: 'ready'; rows: number }
  | { status: 'paused'; rows: number; total: number }

interface BuildOptions {
  /** Stops the build after the batch in hand; the next build continues there. */
  signal?: AbortSignal
  onProgress?: (progress: SearchIndexProgress) => void
  batchSize?: number
  pauseMs?: number
}

/**
 * How far the working file has got: cursor is the search identity of the last row added, rows the
 * number of rows added. The two differ where identities have gaps.
 */
interface Progress {
  cursor: number
  rows: number
}

/** Builds the search index of a database into a file of its own, which appears only when it is complete. */
export async function buildSearchIndex(
  databasePath: string,
  indexPath: string,
  options: BuildOptions = {},
): Promise<SearchIndexResult> {
  const database = resolve(databasePath)
  const index = resolve(indexPath)
  // Must come first, since an unfit file at the index path is deleted further down.
  if (database === index) throw new Error('Search index must be separate from reference data')
  mkdirSync(dirname(index), { recursive: true })
  const source = new SettlementDatabase(database)
  try {
    if (source.schema < 4) return { status: 'embedded' }
    const identity = indexIdentity(source)
    if (attachSearchIndex(source, index)) return { status: 'ready', rows: identity.settlements }
    rmSync(index, { force: true })
    return await build(source, identity, index, options)
  } finally {
    source.close()
  }
}

async function build(
  source: SettlementDatabase,
  identity: IndexIdentity,
  index: string,
  { signal, onProgress, batchSize = 1000, pauseMs = 5 }: BuildOptions,
): Promise<SearchIndexResult> {
  const total = identity.settlements
  const workingFile = `${index}.building`
  const db = openWorkingFile(workingFile, identity)
  try {
    prepareWorkingFile(db, identity)
    let progress = readProgress(db) ?? { cursor: 0, rows: 0 }
    const addRows = rowWriter(db)
    source.db.exec('pragma temp_store = memory')
    const rows = searchRows(source.db, source.sql, progress.cursor)
    // The signal is looked at only between batches. If it comes with the last batch, the result is
    // paused with all rows counted, and the next build has only to finish the file.
    for (let ended = false; !ended && !signal?.aborted; ) {
      const batch: SearchRow[] = []
      while (!ended && batch.length < batchSize) {
        const next = rows.next()
        if (next.done) ended = true
        else batch.push(next.value)
      }
      // Reached when the rows end exactly with a batch, such as 25 rows in batches of 25, or when
      // a continued build has none left.
      if (!batch.length) break
      progress = addRows(batch, progress)
      onProgress?.({ status: 'building', rows: progress.rows, total })
      // The database calls block the thread, so this pause is where other work, such as a timer
      // that aborts the signal, gets its turn.
      await wait(pauseMs)
    }
    if (signal?.aborted) return { status: 'paused', rows: progress.rows, total }
    if (progress.rows !== total) throw new Error('Incomplete search index')
    // Runs outside a transaction, as vacuum demands. The check follows because this step rewrites
    // the file.
    db.exec("insert into search (search) values ('optimize'); pragma optimize; vacuum")
    if (db.prepare('pragma integrity_check').get()?.integrity_check !== 'ok')
      throw new Error('Search index integrity')
  } finally {
    db.close()
  }
  // Comes after the close and stays within one folder, so the index appears whole in a single
  // step.
  renameSync(workingFile, index)
  onProgress?.({ status: 'ready', rows: total, total })
  return { status: 'ready', rows: total }
}

/** The working file of an interrupted build of the same index, or a new one. */
function openWorkingFile(path: string, identity: IndexIdentity): DatabaseSync {
  const earlier = existsSync(path) ? continueWorkingFile(path, identity) : undefined
  if (earlier) return earlier
  // A journal left behind would be taken for that of the new file, so it has to go too.
  for (const file of [path, `${path}-journal`]) rmSync(file, { force: true })
  return new DatabaseSync(path, { timeout: 1000 })
}

/**
 * Serves a new file and a continued one alike. The search table keeps no copy of the text, so a
 * hit gives only its rowid, and its trigrams find nothing for fewer than three characters.
 */
function prepareWorkingFile(db: DatabaseSync, identity: IndexIdentity): void {
  db.exec(`
    pragma journal_mode = delete;
    pragma synchronous = full;
    pragma cache_size = -65536;
    create table if not exists cache_identity (
      format integer primary key check (format = 2), databaseId text not null, referenceVersion text not null,
      climateVersion text not null, settlements integer not null
    ) strict;
    create table if not exists cache_progress (
      id integer primary key check (id = 1), cursor integer not null, rows integer not null
    ) strict;
    create virtual table if not exists search using fts5 (text, content = '', tokenize = 'trigram');
    create table if not exists short_terms (
      term text not null, row_id integer not null, primary key (term, row_id)
    ) strict, without rowid;
  `)
  db.prepare(
    `insert or replace into cache_identity (format, databaseId, referenceVersion, climateVersion, settlements)
     values ($format, $databaseId, $referenceVersion, $climateVersion, $settlements)`,
  ).run({ ...identity })
}

/** Nothing if the file is damaged or holds something else; a file in use by another build is left alone. */
function continueWorkingFile(path: string, identity: IndexIdentity): DatabaseSync | undefined {
  const db = new DatabaseSync(path, { timeout: 1000 })
  try {
    const tables = db.prepare("select name from sqlite_schema where type = 'table'").all()
    // An empty file has nothing that contradicts the identity and is filled like a new one.
    if (!tables.length) return db
    const known = tables.some(table => table.name === 'cache_identity')
    if (known && sameIdentity({ ...db.prepare('select * from cache_identity').get() }, identity)) {
      // A missing progress row gives -1 for both, which isCount refuses, so the index is built
      // anew.
      const { rows = -1, cursor = -1 } = readProgress(db) ?? {}
      if (isCount(rows) && rows <= identity.settlements && isCount(cursor)) return db
    }
  } catch (error) {
    // Other errors fall through to the close and give undefined, after which the caller deletes
    // the file. A file in use must not be deleted, so its error is passed on.
    if (isInUse(error)) {
      db.close()
      throw error
    }
  }
  db.close()
  return undefined
}

function readProgress(db: DatabaseSync): Progress | undefined {
  const row = db.prepare('select cursor, rows from cache_progress where id = 1').get()
  return row as unknown as Progress | undefined
}

function isCount(value: unknown): boolean {
  return Number.isInteger(value) && (value as number) >= 0
}

function isInUse(error: unknown): boolean {
  // The SQLite codes for busy and locked; an error without a code counts as 0 and is neither.
  return [5, 6].includes((error as { errcode?: number }).errcode ?? 0)
}

function rowWriter(db: DatabaseSync) {
  const addText = db.prepare('insert into search (rowid, text) values (?, ?)')
  // Unfolds one JSON object for the whole batch: {"мо":[17,19]} becomes the pairs мо, 17 and мо,
  // 19. A pair that is there already is passed over.
  const addTerms = db.prepare(
    `insert or ignore into short_terms (term, row_id)
     select terms.key, row_ids.value from json_each(?) terms, json_each(terms.value) row_ids`,
  )
  const saveProgress = db.prepare('insert or replace into cache_progress (id, cursor, rows) values (1, ?, ?)')

  /** Adds a batch and the progress made by it in one transaction. */
  return (batch: readonly SearchRow[], before: Progress): Progress => {
    // Relies on row ids that rise within and between batches. After 10 rows, a batch of 10 that
    // ends with id 31 gives cursor 31 and 20 rows.
    const progress = { cursor: batch.at(-1)?.row_id ?? before.cursor, rows: before.rows + batch.length }
    db.exec('begin immediate')
    try {
      const terms: Record<string, number[]> = {}
      for (const { row_id, search_text } of batch) {
        addText.run(row_id, search_text)
        for (const term of shortTerms(search_text)) {
          terms[term] ??= []
          terms[term].push(row_id)
        }
      }
      addTerms.run(JSON.stringify(terms))
      saveProgress.run(progress.cursor, progress.rows)
      db.exec('commit')
    } catch (error) {
      // Some errors make SQLite end the transaction itself; another rollback would then throw and
      // hide the first error.
      if (db.isTransaction) db.exec('rollback')
      throw error
    }
    return progress
  }
}

if (import.meta.main) {
  const [database, index] = process.argv.slice(2)
  if (!database || !index) throw new Error('Usage: build-search-index <database> <index>')
  const result = await buildSearchIndex(database, index, {
    onProgress(progress) {
      if (progress.status === 'ready' || progress.rows % 25_000 === 0) console.log(JSON.stringify(progress))
    },
  })
  console.log(JSON.stringify(result))
}
