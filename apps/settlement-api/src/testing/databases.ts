/*
 * Produces the same small release as five SQLite files, one for each schema from 1 to 5, in one
 * temporary folder. Schema 2 comes from the importer and schema 5 from normalizing it; 1, 3 and 4
 * are converted back from schema 2 by copying its tables and rewriting their json column. The
 * caller gets the paths keyed by schema number.
 */
import { join } from 'node:path'
import { DatabaseSync } from 'node:sqlite'
import { deflateRawSync, inflateRawSync } from 'node:zlib'
import { importDataset } from '../dataset/import.ts'
import { normalizeDatabase } from '../dataset/normalize.ts'
import { pack, SharedWriter } from '../storage/shared-data.ts'
import { type Listed, temporaryFolder, writeRelease } from './small-release.ts'

const quietly = () => {}

/** The same release as a database of each schema, by schema. */
export async function databasesOfEverySchema(places?: readonly Listed[]): Promise<Record<number, string>> {
  const folder = temporaryFolder()
  const path = (schema: number) => join(folder, `schema-${schema}.sqlite`)
  // This file must be complete first: every other schema is made from it.
  await importDataset(writeRelease(places), path(2), quietly)
  await normalizeDatabase(path(2), path(5), quietly)
  for (const schema of [1, 3, 4]) convertBack(path(2), path(schema), schema)
  return Object.fromEntries([1, 2, 3, 4, 5].map(schema => [schema, path(schema)]))
}

/** Writes an early schema as releases of its time had it. */
function convertBack(source: string, target: string, schema: number): void {
  const db = new DatabaseSync(target)
  db.prepare('attach database ? as source').run(source)
  db.exec('pragma synchronous = off; begin; create table metadata as select * from source.metadata')
  // Records and profiles of the source are raw deflate without a dictionary, whereas its
  // settlements and normative profiles are plain JSON text.
  const text = (json: unknown) => inflateRawSync(json as Uint8Array).toString()
  if (schema === 4) {
    db.exec('create table shared_data (id integer primary key, json blob)')
    db.exec('create table settlements as select rowid row_id, * from source.settlements')
    db.exec('create table normative as select * from source.normative')
    const writer = new SharedWriter(db)
    const places = new Map<number, object>()
    // Settlements go before records and profiles, because this pass fills the map against which
    // their settlement member is compared.
    rewrite(db, 'settlements', ({ code, json }) => {
      places.set(code as number, JSON.parse(json as string))
      return pack(writer.encode(JSON.parse(json as string)))
    })
    // Normative profiles stay readable text, though long strings in them become references.
    rewrite(db, 'normative', ({ json }) => JSON.stringify(writer.encode(JSON.parse(json as string))))
    for (const table of ['records', 'profiles']) {
      db.exec(`create table ${table} as select * from source.${table}`)
      rewrite(db, table, ({ code, json }) =>
        pack(writer.record(JSON.parse(text(json)), places.get(code as number) as object)),
      )
    }
    // The server derives the name of the search index file from databaseId, so a database of
    // schema 4 must have one.
    const storage = { format: 'shared-json-v1', databaseId: 'schema-4' }
    db.prepare("insert into metadata values ('storage', ?)").run(JSON.stringify(storage))
  } else {
    for (const table of ['settlements', 'records', 'profiles', 'normative', 'short_terms']) {
      db.exec(`create table ${table} as select * from source.${table}`)
    }
    db.exec("create virtual table search using fts5 (text, tokenize = 'trigram')")
    // Taking over the rowid lets a search hit lead back to its settlement.
    db.exec('insert into search (rowid, text) select rowid, search_text from settlements')
    // Text that deflate may refer back to from the first byte. Inflating needs the same bytes, so
    // schema 3 stores both dictionaries as base64 in its metadata.
    const dictionaries = {
      records: Buffer.from('"settlement":{"code":'),
      profiles: Buffer.from('"coldFiveDayC":-'),
    }
    for (const table of ['records', 'profiles'] as const) {
      const dictionary = dictionaries[table]
      // Schema 1 keeps the JSON as plain text; schema 3 compresses it with the table's dictionary.
      rewrite(db, table, ({ json }) =>
        schema === 1 ? text(json) : deflateRawSync(text(json), { dictionary }),
      )
    }
    const compression = {
      format: 'deflate-raw-dictionary-v1',
      records: dictionaries.records.toString('base64'),
      profiles: dictionaries.profiles.toString('base64'),
    }
    if (schema === 3)
      db.prepare("insert into metadata values ('compression', ?)").run(JSON.stringify(compression))
  }
  // The version is set last, once all tables are committed.
  db.exec(`commit; pragma user_version = ${schema}`)
  db.close()
}

function rewrite(
  db: DatabaseSync,
  table: string,
  json: (row: Record<string, unknown>) => string | Uint8Array,
): void {
  const update = db.prepare(`update ${table} set json = ? where rowid = ?`)
  // All rows are fetched before the first update, so no query is still open on the table being
  // changed.
  for (const row of db.prepare(`select rowid, * from ${table}`).all())
    update.run(json(row), row.rowid as number)
}
