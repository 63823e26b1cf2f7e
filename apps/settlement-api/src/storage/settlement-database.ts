/*
 * Opens a settlement database read-only and hides how its schema stores values. Lookups fetch
 * either a node number, which the relational reader of schema 5 turns into a value, or text or
 * bytes, which are decoded by schema. The constructor works in a fixed order: the reader or
 * dictionaries first, then the two manifests, whose versions later lookups fall back on, then the
 * checks of the storage format. Malformed identities throw, while well-formed ones without a row
 * give undefined.
 */
import { DatabaseSync, type StatementSync } from 'node:sqlite'
import { inflateRawSync } from 'node:zlib'
import type {
  ClimateManifest,
  ReferenceManifest,
  SettlementRecord,
} from '@marlox/climate-selector/reference-types'
import type { ClimateProfile, NormativeProfile, SettlementPlace } from '@marlox/climate-selector/types'
import { InputError } from '../input-error.ts'
import { RelationalReader } from './relational-data.ts'
import { SharedReader, unpack } from './shared-data.ts'

type ValueTable = 'records' | 'profiles'
type Stored = string | Uint8Array

/**
 * Deflate refers back at most 32 KiB, so the start of a longer dictionary could not be used.
 */
const LARGEST_DICTIONARY = 32_768
const LARGEST_CODE = 0xffffffff

/** Whether a version, revision or id that comes from outside is well formed. */
export function safeRevision(value: unknown): value is string {
  // Only ASCII letters, digits, "_" and "-" pass: an id such as osm:n7 fails because of its colon.
  return typeof value === 'string' && /^[A-Za-z0-9_-]{1,80}$/.test(value)
}

/** Reads one settlement database of any schema. */
export class SettlementDatabase {
  readonly db: DatabaseSync
  readonly schema: number
  readonly reference: ReferenceManifest
  readonly climate: ClimateManifest
  /** Of schema 5. */
  readonly sql?: RelationalReader
  /** Of schema 4. */
  readonly shared?: SharedReader
  /** Of schema 3. */
  readonly dictionaries?: Record<ValueTable, Uint8Array>
  /**
   * Keyed by SQL text, so each distinct query is prepared once.
   */
  #statements = new Map<string, StatementSync>()

  constructor(path: string) {
    this.db = new DatabaseSync(path, { readOnly: true })
    // If any step fails, the file is closed again before the error goes on to the caller.
    try {
      // The file never changes: one open transaction saves a lock for every small lookup.
      this.db.exec('pragma query_only = on; pragma busy_timeout = 1000; begin deferred')
      this.schema = (this.db.prepare('pragma user_version').get() as { user_version: number }).user_version
      if (!(this.schema >= 1 && this.schema <= 5)) throw new Error('Unsupported database schema')
      // Must be set before the first metadata() call, which in schema 5 reads nodes through it.
      if (this.schema === 5) this.sql = new RelationalReader(this.db)
      if (this.schema === 3) this.dictionaries = readDictionaries(this.metadata('compression'))
      this.reference = this.#manifest('reference')
      this.climate = this.#manifest('climate')
      if (this.schema === 5) this.#checkStorage('typed-relational-v1', 'Unsupported relational storage')
      if (this.schema === 4) {
        this.#checkStorage('shared-json-v1', 'Unsupported normalized storage')
        // Comes after the climate manifest, because the callback looks places up in that version.
        this.shared = new SharedReader(this.db, code => this.place(this.climate.version, code))
      }
    } catch (error) {
      this.db.close()
      throw error
    }
  }

  /** A settlement of a climate version. */
  place(version: string, code: number): SettlementPlace | undefined {
    const stored = this.#stored('settlements', version, 'code', code)
    if (stored === undefined) return undefined
    return typeof stored === 'number' ? (this.sql?.read(stored) as SettlementPlace) : this.decodePlace(stored)
  }

  decodePlace(json: Stored): SettlementPlace {
    // Schema 4 packs settlements as bytes; the older schemas keep them as JSON text.
    if (this.shared) return this.shared.decode(unpack(json as Uint8Array)) as SettlementPlace
    return JSON.parse(json as string)
  }

  decodeNormative(json: string): NormativeProfile {
    // Normative profiles are JSON text in schema 4 as well, so they are parsed without unpacking.
    const value = JSON.parse(json)
    return this.shared ? (this.shared.decode(value) as NormativeProfile) : value
  }

  metadata(key: string): unknown {
    const row = this.#prepared(`select ${this.#valueColumn} value from metadata where key = ?`).get(key)
    if (!row) return undefined
    return this.sql ? this.sql.read(row.value as number) : JSON.parse(row.value as string)
  }

  row(table: 'records', version: string | undefined, code: number): SettlementRecord | undefined
  row(table: 'profiles', version: string | undefined, code: number): ClimateProfile | undefined
  row(
    table: ValueTable,
    version: string | undefined,
    code: number,
  ): SettlementRecord | ClimateProfile | undefined
  row(table: ValueTable, version: string | undefined, code: number) {
    // The types do not hold at run time, and the table name becomes part of the SQL text, so it is
    // compared with the two known names.
    const known = table === 'records' || table === 'profiles'
    if (!known || !safeRevision(version) || !Number.isInteger(code) || code < 1 || code > LARGEST_CODE)
      throw new InputError('Invalid identity')
    const stored = this.#stored(table, version, 'code', code)
    if (stored === undefined) return undefined
    // The settlement supplies the derived fields; reading a record that has some fails without it.
    if (typeof stored === 'number') return this.sql?.read(stored, this.place(this.climate.version, code))
    return this.#decodeValue(table, stored)
  }

  normative(id: string | undefined, revision: string = this.reference.version): NormativeProfile | undefined {
    if (!safeRevision(id) || !safeRevision(revision)) throw new InputError('Invalid identity')
    const stored = this.#stored('normative', revision, 'id', id)
    return stored === undefined ? undefined : this.#normativeValue(stored)
  }

  /** Every normative profile of the current reference version. */
  normativeProfiles(): NormativeProfile[] {
    const version = this.sql ? this.sql.ids.get(this.reference.version) : this.reference.version
    const sql = `select ${this.#valueColumn} value from normative where version = ?`
    // In SQL nothing equals null, so a version that the text pool lacks gives an empty list.
    const rows = this.#prepared(sql).all(version ?? null)
    return rows.map(({ value }) => this.#normativeValue(value as number | string))
  }

  close(): void {
    this.db.close()
  }

  #normativeValue(stored: number | Stored): NormativeProfile {
    if (typeof stored === 'number') return this.sql?.read(stored) as NormativeProfile
    return this.decodeNormative(stored as string)
  }

  get #valueColumn(): string {
    return this.schema === 5 ? 'node' : 'json'
  }

  #prepared(sql: string): StatementSync {
    let statement = this.#statements.get(sql)
    if (!statement) {
      statement = this.db.prepare(sql)
      this.#statements.set(sql, statement)
    }
    return statement
  }

  /** The node (schema 5) or the encoded text of a row. */
  #stored(
    table: string,
    version: string,
    key: 'code' | 'id',
    value: number | string,
  ): number | Stored | undefined {
    const textId = (text: string) => (this.sql ? this.sql.ids.get(text) : text)
    const versionKey = textId(version)
    const rowKey = typeof value === 'string' ? textId(value) : value
    // In schema 5 a text without an id occurs in no row, so the query can be spared.
    if (versionKey === undefined || rowKey === undefined) return undefined
    // For a record in schema 5 this becomes "select node value from records where version = ? and
    // code = ?".
    const sql = `select ${this.#valueColumn} value from ${table} where version = ? and ${key} = ?`
    return this.#prepared(sql).get(versionKey, rowKey)?.value as number | Stored | undefined
  }

  #decodeValue(table: ValueTable, stored: Stored): unknown {
    if (this.shared) return this.shared.decode(unpack(stored as Uint8Array))
    // Schema 1 holds plain JSON as bytes. What remains below is raw deflate: schema 2 without a
    // dictionary, schema 3 with the one for its table.
    if (this.schema === 1) return JSON.parse(Buffer.from(stored).toString())
    const dictionary = this.dictionaries?.[table]
    return JSON.parse(inflateRawSync(stored as Uint8Array, dictionary && { dictionary }).toString())
  }

  #manifest<Manifest>(key: string): Manifest {
    const manifest = this.metadata(key)
    if (!manifest) throw new Error(`Not a settlement database: no ${key} metadata`)
    return manifest as Manifest
  }

  #checkStorage(format: string, failure: string): void {
    // A file without any storage entry fails in the same way as one with another format.
    if ((this.metadata('storage') as { format?: string } | undefined)?.format !== format)
      throw new Error(failure)
  }
}

function readDictionaries(compression: unknown): Record<ValueTable, Uint8Array> {
  // Absent metadata becomes an empty object and so ends in the error for unsupported compression.
  const { format, records, profiles } = (compression ?? {}) as Record<string, string | undefined>
  if (format !== 'deflate-raw-dictionary-v1') throw new Error('Unsupported database compression')
  const decode = (text = '') => {
    const dictionary = Buffer.from(text, 'base64')
    // A dictionary must have between 1 and 32,768 bytes; both are checked on opening, not at the
    // first lookup.
    if (!dictionary.length || dictionary.length > LARGEST_DICTIONARY)
      throw new Error('Invalid database dictionary')
    return dictionary
  }
  return { records: decode(records), profiles: decode(profiles) }
}
