/*
 * Rewrites a settlement database into typed relational tables and accepts the result only if it
 * gives the same answers as the source. The source is read through its repository, written to a
 * work file in one transaction, and the work file is then opened through the same repository class
 * and compared row by row. Only after that does it take the name of the output, and a report with
 * hashes is written beside it. A later run with the same source and code finds that report and
 * returns it without converting again.
 */
import { createHash } from 'node:crypto'
import { existsSync, mkdirSync, readFileSync, renameSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { dirname, join, resolve } from 'node:path'
import { DatabaseSync } from 'node:sqlite'
import { placeSearchText } from '@marlox/climate-selector/search-text'
import type { SettlementPlace } from '@marlox/climate-selector/types'
import { SettlementRepository } from '../repository.ts'
import { createRelationalSchema, RelationalWriter } from '../storage/relational-data.ts'
import { hashFile } from './hash-file.ts'
import { runtimeDatabase, sourceDatabase } from './runtime-paths.ts'

/**
 * Stored beside the output with .json added to its name. The two input hashes and sha256 decide
 * whether the output can be reused; counts holds the sizes of the shared pools besides the rows of
 * the tables.
 */
interface NormalizationReport {
  format: 5
  schema: 5
  sourceHash: string
  implementationHash: string
  sourceBytes: number
  bytes: number
  sha256: string
  counts: Record<string, number>
  sizes: { name: string; bytes: number }[]
  comparison: string
  searchIndexes: string
  storage: string
}

type Say = (...words: unknown[]) => void
type Table = 'settlements' | 'records' | 'profiles' | 'normative'

interface SourceRow {
  /**
   * Text in any schema, even where the database stores the number of a pooled text.
   */
  version: string
  /** Code, or the id of a normative profile. */
  key: number | string
  /** Search identity and text, of settlements only. */
  rowId?: number
  /**
   * Null when the source already has schema 5, which keeps no such column.
   */
  searchText?: string
}

const TABLES: Table[] = ['settlements', 'records', 'profiles', 'normative']
/**
 * The settlement itself and its code are not listed, because derivedFields() treats them apart.
 */
const DERIVABLE = new Set(['id', 'locality', 'region', 'district', 'latitude', 'longitude', 'datasetVersion'])

/** Converts a settlement database of any schema to schema 5 and proves that every answer stays the same. */
export async function normalizeDatabase(
  sourcePath: string,
  outputPath: string,
  say: Say = console.log,
): Promise<NormalizationReport> {
  const source = resolve(sourcePath)
  const output = resolve(outputPath)
  if (source === output) {
    throw new Error('Normalization requires a separate output; original release stays readable')
  }
  const sourceHash = await hashFile(source)
  const implementationHash = hashImplementation()
  const earlier = await validReport(output, sourceHash, implementationHash)
  if (earlier) return earlier

  mkdirSync(dirname(output), { recursive: true })
  // Lies beside the output so that the rename stays within one folder. Remains of an interrupted
  // run are removed first, or the tables would be created in a file that already has them.
  const workFile = `${output}.normalizing`
  removeDatabase(workFile)
  let contents: Pick<NormalizationReport, 'counts' | 'sizes'>
  try {
    // The database id is made from the hashes of source and code, not from time or chance, so a
    // repeated conversion can give the same bytes.
    contents = convert(source, workFile, `${sourceHash}-sql5-${implementationHash}`, say)
    // convert() has closed the file and compared the contents by now, so the output name never
    // stands for a half-made database.
    renameSync(workFile, output)
  } catch (error) {
    removeDatabase(workFile)
    throw error
  }
  const report: NormalizationReport = {
    format: 5,
    schema: 5,
    sourceHash,
    implementationHash,
    sourceBytes: statSync(source).size,
    bytes: statSync(output).size,
    sha256: await hashFile(output),
    ...contents,
    comparison:
      'Every settlement, record, profile and normative response exactly compared including field order, revisions, missing values and search identity; foreign_key_check/integrity_check OK',
    searchIndexes: 'Not shipped; generated from names/aliases in a separate sidecar; no search_text column',
    storage:
      'Typed SQL columns; pooled text and shared rows; exact settlement identity derived through references; no JSON/BLOB payload',
  }
  // Written last: if the run stops before this, the next one finds no report that fits the output
  // and converts again.
  writeFileSync(`${output}.json`, JSON.stringify(report, null, 2))
  return report
}

function hashImplementation(): string {
  // Covers the text of the two files that shape the output, so that an edit to either makes
  // earlier outputs stale.
  const hash = createHash('sha256')
  for (const file of ['../storage/relational-data.ts', 'normalize.ts'])
    hash.update(readFileSync(join(import.meta.dirname, file)))
  return hash.digest('hex')
}

/** The report of an earlier run, if the output still is what that run made of the same source. */
async function validReport(
  output: string,
  sourceHash: string,
  implementationHash: string,
): Promise<NormalizationReport | undefined> {
  if (!existsSync(output) || !existsSync(`${output}.json`)) return undefined
  let report: NormalizationReport | null
  try {
    report = JSON.parse(readFileSync(`${output}.json`, 'utf8'))
  } catch {
    // An unreadable report counts as none and leads to a new conversion, not to a failure.
    return undefined
  }
  // The cheap comparisons come first; the output, which may be large, is hashed only if they hold.
  // The optional access also covers a report that parses to null.
  const same =
    report?.format === 5 &&
    report.sourceHash === sourceHash &&
    report.implementationHash === implementationHash
  return same && report?.sha256 === (await hashFile(output)) ? report : undefined
}

function removeDatabase(file: string): void {
  // SQLite would take a journal left by a broken run as belonging to the new file of the same
  // name, so both go together.
  for (const part of [file, `${file}-journal`]) rmSync(part, { force: true })
}

function convert(source: string, workFile: string, databaseId: string, say: Say) {
  using original = openRepository(source)
  const db = new DatabaseSync(workFile)
  try {
    db.exec(
      'pragma journal_mode = delete; pragma synchronous = full; pragma foreign_keys = on; begin immediate',
    )
    createRelationalSchema(db)
    // One writer serves the metadata and the four tables, so that texts and rows are shared across
    // them.
    const writer = new RelationalWriter(db)
    writeMetadata(db, writer, original.repository, databaseId)
    const counts = Object.fromEntries(
      TABLES.map(table => [table, writeTable(db, writer, original.repository, table, say)]),
    )
    // Vacuum cannot run inside a transaction, and the second connection below sees the rows only
    // once they are committed.
    db.exec('commit; pragma optimize; vacuum')
    const intact = db.prepare('pragma integrity_check').get()?.integrity_check === 'ok'
    // foreign_key_check returns a row for each violation, so getting any row at all means failure.
    if (!intact || db.prepare('pragma foreign_key_check').get()) throw new Error('Relational integrity')
    using converted = openRepository(workFile)
    for (const table of TABLES) compareTable(original.repository, converted.repository, table, say)
    // dbstat gives the pages of each table and index. Vacuum leaves no free pages, so the sums add
    // up to the size of the file.
    const sizes = db
      .prepare('select name, sum(pgsize) bytes from dbstat group by name order by bytes desc, name')
      .all()
      .map(({ name, bytes }) => ({ name: name as string, bytes: bytes as number }))
    const pools = {
      text_values: writer.texts.size,
      value_nodes: writer.nodes.size,
      value_shapes: writer.shapes.size,
    }
    return { counts: { ...counts, ...pools }, sizes }
  } finally {
    db.close()
  }
}

function openRepository(path: string) {
  const repository = new SettlementRepository(path)
  // Lets a using declaration close the repository when its block ends, also when a comparison
  // throws.
  return { repository, [Symbol.dispose]: () => repository.close() }
}

function writeMetadata(
  db: DatabaseSync,
  writer: RelationalWriter,
  source: SettlementRepository,
  databaseId: string,
): void {
  const add = db.prepare('insert into metadata (key, node) values (?, ?)')
  for (const { key } of source.db.prepare('select key from metadata').all()) {
    // These two entries describe how the source was stored. The compression entry is dropped, and
    // storage is written anew below.
    if (key === 'compression' || key === 'storage') continue
    const value = source.metadata(key as string)
    add.run(key as string, writer.write(key === 'schema' ? { ...(value as object), version: 5 } : value))
  }
  const storage = { format: 'typed-relational-v1', search: 'first-run-sidecar-v1', databaseId }
  add.run('storage', writer.write(storage))
}

function writeTable(
  db: DatabaseSync,
  writer: RelationalWriter,
  source: SettlementRepository,
  table: Table,
  say: Say,
): number {
  const add = db.prepare(
    table === 'settlements'
      ? 'insert into settlements (version, code, row_id, id, sp_id, node) values (?, ?, ?, ?, ?, ?)'
      : `insert into ${table} (version, ${table === 'normative' ? 'id' : 'code'}, node) values (?, ?, ?)`,
  )
  let count = 0
  for (const row of sourceRows(source, table)) {
    const version = writer.text(row.version)
    const value = answer(source, table, row) as object
    if (table === 'settlements') {
      const { id, spId } = value as SettlementPlace
      // A settlement without an spId gets a null column.
      const spKey = typeof spId === 'string' ? writer.text(spId) : null
      // The row id is carried over unchanged, because it is the identity that the search uses and
      // compareTable() checks.
      add.run(version, row.key, row.rowId as number, writer.text(id), spKey, writer.write(value))
    } else if (table === 'normative') {
      add.run(version, writer.text(row.key as string), writer.write(value))
    } else {
      // The settlement is looked up by the climate version and not by that of the row, since a
      // record can have a version of its own. Without a settlement there are no derived fields to
      // pass.
      const place = source.place(source.climate.version, row.key as number)
      add.run(version, row.key, writer.write(value, place && derivedFields(value, place)))
      if ((count + 1) % 25_000 === 0) say('SQL', table, count + 1, 'shared rows', writer.nodes.size)
    }
    count++
  }
  if (table === 'settlements') say('SQL settlements:', count)
  return count
}

/** Fields that only repeat the settlement, by the member that they repeat. */
export function derivedFields(value: object, place: SettlementPlace): Record<string, string> {
  const derived: Record<string, string> = {}
  for (const [name, member] of Object.entries(value)) {
    // An asterisk stands for the whole settlement. With a place of code 5, settlementCode: 5 gives
    // settlementCode: 'code', and region gives region: 'region' if the names are equal.
    const source = name === 'settlement' ? '*' : name === 'settlementCode' ? 'code' : name
    if (source !== '*' && source !== 'code' && !DERIVABLE.has(source)) continue
    if (source !== '*' && !Object.hasOwn(place, source)) continue
    const original = source === '*' ? place : place[source as keyof SettlementPlace]
    // Compared as JSON text, so the order of members counts too. A settlement with the same
    // members in another order is stored in full, or its answer would come back rearranged.
    if (JSON.stringify(member) === JSON.stringify(original)) derived[name] = source
  }
  return derived
}

function* sourceRows(source: SettlementRepository, table: Table): IterableIterator<SourceRow> {
  const { db, schema, sql } = source
  // Before schema 4 the identity is SQLite's implicit rowid; from then on it is a column.
  const rowId = schema < 4 ? 'rowid' : 'row_id'
  const searchText = schema < 5 ? 'search_text' : 'null'
  const rows = db.prepare(
    table === 'settlements'
      ? `select version, code key, ${rowId} rowId, ${searchText} searchText from settlements order by ${rowId}`
      : `select version, ${table === 'normative' ? 'id' : 'code'} key from ${table}`,
  )
  for (const row of rows.iterate()) {
    const { version, key, rowId, searchText } = row as unknown as SourceRow & { version: string | number }
    // When the repository has sql, texts are stored as numbers and are resolved here. Codes of
    // settlements are numbers by nature and must not pass through this, unlike the ids of
    // normative profiles.
    const text = (value: string | number) =>
      sql ? (sql.texts[value as number] as string) : (value as string)
    yield { version: text(version), key: table === 'normative' ? text(key) : key, rowId, searchText }
  }
}

/**
 * Reads through the repository for writing as well as for comparing, so what is proved equal is
 * what a caller would receive.
 */
function answer(repository: SettlementRepository, table: Table, { version, key }: SourceRow): unknown {
  if (table === 'settlements') return repository.place(version, key as number)
  if (table === 'normative') return repository.normative(key as string, version)
  return repository.row(table, version, key as number)
}

function compareTable(
  source: SettlementRepository,
  output: SettlementRepository,
  table: Table,
  say: Say,
): void {
  const rowIds = output.db.prepare('select row_id from settlements where version = ? and code = ?')
  let count = 0
  // Goes by the rows of the source: a row that was lost in the conversion fails here because its
  // answer differs.
  for (const row of sourceRows(source, table)) {
    const converted = answer(output, table, row)
    // Comparing the text makes the order of fields count as well as their values.
    if (JSON.stringify(answer(source, table, row)) !== JSON.stringify(converted)) {
      throw new Error(`Changed ${table}/${row.key}`)
    }
    if (table === 'settlements') {
      // An unknown version becomes null, which equals nothing in SQL, so no row is found and the
      // check below fails.
      const version = output.sql?.ids.get(row.version) ?? null
      if (rowIds.get(version, row.key)?.row_id !== row.rowId)
        throw new Error(`Changed search identity ${row.key}`)
      // The output has no search text, so it is computed from the converted names and must equal
      // what the source had stored. A schema 5 source has none to compare with.
      const changed =
        row.searchText !== null && placeSearchText(converted as SettlementPlace) !== row.searchText
      if (changed) throw new Error(`Changed search text ${row.key}`)
    }
    if (++count % 50_000 === 0) say('Exact comparison', table, count)
  }
}

if (import.meta.main) {
  // Both paths are optional arguments, the source first; one path alone replaces only the source.
  const [source = sourceDatabase, output = runtimeDatabase] = process.argv.slice(2)
  console.log(JSON.stringify(await normalizeDatabase(source, output)))
}
