/*
 * Turns values into tagged lists and back, keeping repeated content once in the table shared_data.
 * A list starts with its tag: 'a' before items, 'o' before alternating keys and values, 'r' before
 * a row id, 'p' before a settlement code. The writer encodes inner values before outer ones, so a
 * row refers only to rows that already exist. The reader follows the references down again and
 * takes settlements from a callback.
 */
import type { DatabaseSync, StatementSync } from 'node:sqlite'
import { deflateRawSync, inflateRawSync } from 'node:zlib'
import { setMember } from './set-member.ts'

/** Storage of records as JSON in which long texts and recurring subtrees are references to shared rows. */

type Encoded = null | number | boolean | string | Encoded[]

const SHARED_TEXT_BYTES = 48
const MOST_CACHED_ROWS = 16_384
const DEEPEST_LEVEL = 100

export function pack(value: unknown): Uint8Array {
  return deflateRawSync(JSON.stringify(value))
}

export function unpack(bytes: Uint8Array): unknown {
  return JSON.parse(inflateRawSync(bytes).toString())
}

export class SharedWriter {
  /**
   * Ids by the JSON text of the encoded content. Objects with the same members in another order
   * therefore get separate rows.
   */
  #ids = new Map<string, number>()
  #nextId = 1
  #insert: StatementSync

  constructor(db: DatabaseSync) {
    // Rows of an earlier run are loaded first, so equal content reuses them and new ids start
    // above the largest.
    for (const { id, json } of db.prepare('select id, json from shared_data').iterate()) {
      this.#ids.set(JSON.stringify(unpack(json as Uint8Array)), id as number)
      this.#nextId = Math.max(this.#nextId, (id as number) + 1)
    }
    this.#insert = db.prepare('insert into shared_data (id, json) values (?, ?)')
  }

  /** Reference to the row that holds the content. */
  share(encoded: Encoded): Encoded {
    const key = JSON.stringify(encoded)
    let id = this.#ids.get(key)
    if (id === undefined) {
      id = this.#nextId++
      this.#insert.run(id, pack(encoded))
      this.#ids.set(key, id)
    }
    return ['r', id]
  }

  encode(value: unknown, shared = false): Encoded {
    if (typeof value !== 'object' || value === null) {
      const long = typeof value === 'string' && Buffer.byteLength(value) >= SHARED_TEXT_BYTES
      return long ? this.share(value) : (value as Encoded)
    }
    // Arrays need a tag too, or a list such as ['r', 1] in the data would read as a reference.
    const encoded: Encoded = Array.isArray(value)
      ? ['a', ...value.map(item => this.encode(item, shared))]
      : ['o', ...Object.entries(value).flatMap(([key, member]) => [key, this.encode(member, shared)])]
    return shared ? this.share(encoded) : encoded
  }

  /** A record or profile of a settlement; the settlement itself becomes a reference. */
  record(value: object, place: object): Encoded {
    const placeText = JSON.stringify(place)
    const encoded: Encoded[] = ['o']
    for (const [key, member] of Object.entries(value)) {
      // Equal text means the same members in the same order. The reference carries the record's
      // own code, so the reader's lookup of that code must give this very settlement.
      const isPlace = key === 'settlement' && JSON.stringify(member) === placeText
      encoded.push(
        key,
        isPlace ? ['p', (value as { code: number }).code] : this.encode(member, key === 'sections'),
      )
    }
    return encoded
  }
}

export class SharedReader {
  /**
   * Holds rows still encoded, so decoding one twice builds separate objects and arrays.
   */
  #rows = new Map<number, unknown>()
  #row: StatementSync
  #place: (code: number) => unknown

  constructor(db: DatabaseSync, place: (code: number) => unknown) {
    this.#row = db.prepare('select json from shared_data where id = ?')
    this.#place = place
  }

  decode(value: unknown, depth = 0): unknown {
    // References count as levels as well, so a row that leads back to itself ends in this error. A
    // shared array uses two levels, one for the reference and one for itself.
    if (depth > DEEPEST_LEVEL) throw new Error('Invalid shared data nesting')
    if (!Array.isArray(value)) return value
    const [tag, second] = value
    if (tag === 'p' && value.length === 2) {
      const place = this.#place(second)
      if (!place) throw new Error('Missing settlement reference')
      return place
    }
    if (tag === 'r' && value.length === 2 && Number.isSafeInteger(second) && second > 0)
      return this.decode(this.#content(second), depth + 1)
    if (tag === 'a') return value.slice(1).map(item => this.decode(item, depth + 1))
    // The tag and whole pairs make an odd length; ['o'] alone is an empty object.
    if (tag === 'o' && value.length % 2 === 1) {
      const result = {}
      for (let at = 1; at < value.length; at += 2) {
        if (typeof value[at] !== 'string') throw new Error('Invalid shared object key')
        // Plain assignment would treat the key __proto__ as the prototype, not as a member.
        setMember(result, value[at], this.decode(value[at + 1], depth + 1))
      }
      return result
    }
    throw new Error('Invalid shared data encoding')
  }

  #content(id: number): unknown {
    if (this.#rows.has(id)) return this.#rows.get(id)
    const row = this.#row.get(id)
    if (!row) throw new Error(`Missing shared data reference ${id}`)
    const content = unpack(row.json as Uint8Array)
    // A Map iterates in order of insertion, so the row cached longest ago goes, however recently
    // it was read.
    if (this.#rows.size >= MOST_CACHED_ROWS) this.#rows.delete(this.#rows.keys().next().value as number)
    this.#rows.set(id, content)
    return content
  }
}
