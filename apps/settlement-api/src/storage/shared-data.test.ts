/*
 * Checks that what the writer encodes the reader gives back, and which encodings the reader
 * refuses. Writer and reader work on one in-memory database, made anew for each test, so row ids
 * start at 1 and the expected references can be written out. The reader gets its settlements from
 * a callback that knows code 17 alone.
 */
import { DatabaseSync } from 'node:sqlite'
import * as fc from 'fast-check'
import { beforeEach, expect, test } from 'vitest'
import { SharedReader, SharedWriter } from './shared-data.ts'

const place = { code: 17, locality: 'Орёл' }
let db: DatabaseSync
let writer: SharedWriter
let reader: SharedReader

beforeEach(() => {
  db = new DatabaseSync(':memory:')
  // The table must exist before the writer is made, since its constructor reads all the rows.
  db.exec('create table shared_data (id integer primary key, json blob)')
  writer = new SharedWriter(db)
  reader = new SharedReader(db, code => (code === 17 ? structuredClone(place) : undefined))
})

function nested(levels: number): unknown {
  return levels ? ['a', nested(levels - 1)] : ['a']
}

test('every JSON value decodes to itself, shared or not', async () => {
  await fc.assert(
    fc.property(fc.jsonValue({ maxDepth: 5 }), fc.boolean(), (value, shared) => {
      const text = JSON.stringify(value)
      // Comparing texts also holds the order of members. All generated values go through one
      // writer, so later ones can meet rows of earlier ones.
      expect(JSON.stringify(reader.decode(writer.encode(JSON.parse(text), shared)))).toBe(text)
    }),
  )
})

test('texts from 48 bytes on are shared, also with a database written earlier', () => {
  // The limit counts bytes: 24 Cyrillic letters of two bytes each make 48.
  const long = 'ж'.repeat(24)
  expect(writer.encode('x'.repeat(47))).toBe('x'.repeat(47))
  expect(writer.encode(long)).toEqual(['r', 1])
  expect(new SharedWriter(db).encode([long, 'y'.repeat(48)])).toEqual(['a', ['r', 1], ['r', 2]])
})

test("only a record's exact settlement becomes a reference", () => {
  const record = { code: 17, settlement: place, sections: { snow: { id: 'snow' } } }
  // Inner content gets its row first: the snow object becomes row 1, and the sections that refer
  // to it row 2.
  const encoded = writer.record(record, place)
  expect(encoded).toEqual(['o', 'code', 17, 'settlement', ['p', 17], 'sections', ['r', 2]])
  expect(reader.decode(encoded)).toEqual(record)
  // One differing letter is enough for the settlement to be written out in full.
  const moved = { ...record, settlement: { ...place, locality: 'Орел' } }
  expect(reader.decode(writer.record(moved, place))).toEqual(moved)
})

test.each([
  [['r', 0], 'Invalid shared data encoding'],
  [['r', 1, 2], 'Invalid shared data encoding'],
  [['o', 'key'], 'Invalid shared data encoding'],
  [['o', 1, 2], 'Invalid shared object key'],
  [[], 'Invalid shared data encoding'],
  [['r', 9], 'Missing shared data reference 9'],
  [['p', 18], 'Missing settlement reference'],
])('%j is refused', (encoded, message) => {
  expect(() => reader.decode(encoded)).toThrow(message)
})

test('a value is decoded down to the hundredth level below its top', () => {
  // The argument 100 gives 101 arrays, the innermost at depth 100, which is still allowed.
  expect(JSON.stringify(reader.decode(nested(100)))).toMatch(/^\[{101}\]{101}$/)
  expect(() => reader.decode(nested(101))).toThrow('Invalid shared data nesting')
})
