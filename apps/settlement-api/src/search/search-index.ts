import { existsSync } from 'node:fs'
import type { DatabaseSync } from 'node:sqlite'
import { pathToFileURL } from 'node:url'
import type { SettlementDatabase } from '../storage/settlement-database.ts'

/** What an index must have been built from to serve a database. */
export interface IndexIdentity {
  format: number
  databaseId: string
  referenceVersion: string
  climateVersion: string
  settlements: number
}

const INDEX_FORMAT = 2

export function indexIdentity(database: SettlementDatabase, format = INDEX_FORMAT): IndexIdentity {
  const { databaseId } = database.metadata('storage') as { databaseId: string }
  const { settlements } = database.db.prepare('select count(*) settlements from settlements').get() as {
    settlements: number
  }
  return {
    format,
    databaseId,
    referenceVersion: database.reference.version,
    climateVersion: database.climate.version,
    settlements,
  }
}

export function sameIdentity(a: Partial<IndexIdentity> | undefined, b: IndexIdentity): boolean {
  return a !== undefined && Object.entries(b).every(([key, value]) => a[key as keyof IndexIdentity] === value)
}

/** Attaches a complete index of the database; any other file is left alone. */
export function attachSearchIndex(database: SettlementDatabase, path: string): boolean {
  const { db } = database
  if (!existsSync(path)) return false
  try {
    db.prepare('attach database ? as search_index').run(`${pathToFileURL(path).href}?mode=ro`)
    const { identity, format } = readIdentity(db)
    if (!sameIdentity(identity, indexIdentity(database, format))) throw new Error('Wrong search index')
    return true
  } catch {
    // Nothing can be detached inside a transaction.
    for (const step of ['rollback', 'detach database search_index', 'begin deferred']) {
      try {
        db.exec(step)
      } catch {}
    }
    return false
  }
}

function readIdentity(db: DatabaseSync): { identity: Partial<IndexIdentity>; format: number } {
  const table = db.prepare(
    "select 1 from search_index.sqlite_schema where type = 'table' and name = 'cache_identity'",
  )
  if (table.get())
    return { identity: { ...db.prepare('select * from search_index.cache_identity').get() }, format: 2 }
  const row = db.prepare("select json from search_index.metadata where key = 'identity'").get()
  return { identity: JSON.parse(row?.json as string), format: 1 }
}

/** Search identities that an attached index gives for the words, unless it gives more than `most` or is damaged. */
export function findInIndex(db: DatabaseSync, words: readonly string[], most: number): number[] | undefined {
  try {
    for (const { sql, value } of indexQueries('search_index', words)) {
      const rows = db.prepare(`${sql} limit ${most + 1}`).all(value)
      if (rows.length <= most) return rows.map(row => row.row_id as number)
    }
  } catch {
    // Without it the search takes longer, and finds the same.
  }
  return undefined
}

/** Queries for the search identities that an index holds for the words; single letters are in no index. */
export function indexQueries(
  index: 'main' | 'search_index',
  words: readonly string[],
): { sql: string; value: string }[] {
  // Both tables count whole characters, a word's length counts those beyond U+FFFF twice.
  const indexed = words.filter(word => word.length > 1 && !/[\ud800-\udfff]/.test(word))
  const long = indexed.filter(word => word.length > 2)
  const short = indexed.filter(word => word.length === 2)
  const queries = short.map(value => ({
    sql: `select row_id from ${index}.short_terms where term = ?`,
    value,
  }))
  if (long.length) {
    const value = long.map(word => `"${word}"`).join(' AND ')
    queries.unshift({ sql: `select rowid as row_id from ${index}.search where search match ?`, value })
  }
  return queries
}
