/*
 * Decides whether an index file belongs to an open database. The expected identity is put together
 * from the repository and compared with the one stored in the file, once that is attached as
 * search_index. On a failure the file is detached again and the answer is false.
 */
import { existsSync } from 'node:fs'
import type { DatabaseSync } from 'node:sqlite'
import { pathToFileURL } from 'node:url'
import type { SettlementRepository } from './repository.ts'

/** What an index must have been built from to serve a database. */
export interface IndexIdentity {
  format: number
  databaseId: string
  referenceVersion: string
  climateVersion: string
  settlements: number
}

export const indexFormat = 2

export function indexIdentity(repository: SettlementRepository, format = indexFormat): IndexIdentity {
  const { databaseId } = repository.metadata('storage') as { databaseId: string }
  const { settlements } = repository.db.prepare('select count(*) settlements from settlements').get() as {
    settlements: number
  }
  return {
    format,
    databaseId,
    referenceVersion: repository.reference.version,
    climateVersion: repository.climate.version,
    settlements,
  }
}

/**
 * Members that only the first identity has are ignored; a missing value or one of another type
 * makes them differ.
 */
export function sameIdentity(a: Partial<IndexIdentity> | undefined, b: IndexIdentity): boolean {
  return a !== undefined && Object.entries(b).every(([key, value]) => a[key as keyof IndexIdentity] === value)
}

/** Attaches a complete index of the repository's database; any other file is left alone. */
export function attachSearchIndex(repository: SettlementRepository, path: string): boolean {
  const { db } = repository
  // Answered before the try, because the failure path below also rolls back an open transaction.
  if (!existsSync(path)) return false
  try {
    db.prepare('attach database ? as search_index').run(`${pathToFileURL(path).href}?mode=ro`)
    // The expected identity takes over the format found, so a file of format 1 is not refused for
    // its format alone.
    const { identity, format } = readIdentity(db)
    if (!sameIdentity(identity, indexIdentity(repository, format))) throw new Error('Wrong search index')
    return true
  } catch {
    // Nothing can be detached inside a transaction.
    for (const step of ['rollback', 'detach database search_index', 'begin deferred']) {
      // Each step may fail without stopping the next: rollback throws when no transaction is open,
      // and the file must be detached all the same.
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
