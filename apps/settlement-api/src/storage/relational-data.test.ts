/*
 * Writes values with RelationalWriter and reads them back with RelationalReader from an in-memory
 * database that is new for each test. The cases cover round trips, sharing, derived fields,
 * refused values, the nesting limit and damaged rows. A reader loads texts and shapes when it is
 * constructed, so it has to be created after the writes it should see.
 */
import { DatabaseSync } from 'node:sqlite'
import * as fc from 'fast-check'
import { beforeEach, expect, test } from 'vitest'
import { createRelationalSchema, RelationalReader, RelationalWriter } from './relational-data.ts'

let db: DatabaseSync
let writer: RelationalWriter

beforeEach(() => {
  db = new DatabaseSync(':memory:')
  createRelationalSchema(db)
  writer = new RelationalWriter(db)
})

function count(table: string): unknown {
  return db.prepare(`select count(*) count from ${table}`).get()?.count
}

/**
 * nested(2) is {"inner":{"inner":{}}}, so the innermost object lies as many levels below the root
 * as the argument says.
 */
function nested(levels: number): unknown {
  return levels ? { inner: nested(levels - 1) } : {}
}

test('every JSON value reads back as it was written, the order of its members included', async () => {
  const asStored = (value: unknown) => JSON.parse(JSON.stringify(value))
  await fc.assert(
    fc.property(fc.array(fc.jsonValue({ maxDepth: 4 }), { maxLength: 4 }), values => {
      // All runs share one database, so later runs also meet texts, shapes and nodes stored by
      // earlier ones.
      let nodes: number[]
      try {
        nodes = values.map(value => writer.write(asStored(value)))
      } catch (error) {
        // Members that differ only in letter case are refused, see below.
        expect(String(error)).toContain('differ only in letter case')
        return
      }
      const reader = new RelationalReader(db)
      for (const [at, value] of values.entries()) {
        // Comparing JSON text makes the order of members count, which toEqual would ignore.
        expect(JSON.stringify(reader.read(nodes[at] as number))).toBe(JSON.stringify(value))
      }
    }),
    { numRuns: 60 },
  )
})

test.each([
  ['{}'],
  ['[]'],
  ['null'],
  ['"text"'],
  ['{"b":1,"a":null,"Имя \\"в кавычках\\"":true,"":[null,"",0.1]}'],
  ['{"__proto__":{"constructor":1},"toString":"own"}'],
])('%s is kept', json => {
  const node = writer.write(JSON.parse(json))
  expect(JSON.stringify(new RelationalReader(db).read(node))).toBe(json)
})

test('what recurs is stored once', () => {
  const sources = ['sp20', 'sp131']
  const first = writer.write({ code: 1, sources })
  const before = ['text_values', 'value_nodes', 'value_shapes'].map(count)
  expect(writer.write({ code: 1, sources: [...sources] })).toBe(first)
  expect(['text_values', 'value_nodes', 'value_shapes'].map(count)).toEqual(before)
  // Only the outer object is new: its sources reuse the stored array node, and another code does
  // not change the layout. That gives three nodes in two shapes.
  writer.write({ code: 2, sources })
  expect(count('value_nodes')).toBe(3)
  expect(count('value_shapes')).toBe(2)
})

test('derived fields come from the settlement, as copies', () => {
  const place = { code: 7, id: 'osm:n7', aliases: ['А'] }
  const node = writer.write({ settlement: place, code: 7, note: 'x' }, { settlement: '*', code: 'code' })
  const reader = new RelationalReader(db)
  const record = reader.read(node, place) as { settlement: typeof place }
  expect(record).toEqual({ settlement: place, code: 7, note: 'x' })
  // Changing the record that was read must not reach the settlement it was filled from.
  record.settlement.aliases.push('Б')
  expect(place.aliases).toEqual(['А'])
  expect(() => reader.read(node)).toThrow('Missing settlement for SQL field')
  expect(() => reader.read(node, { id: 'osm:n7' })).toThrow('Missing derived SQL field code')
})

// The last case needs 2,000 columns, one more than a shape's table may have beside its node.
test.each([
  [{ value: Number.NaN }, 'Non-finite SQL value'],
  [{ value: Number.POSITIVE_INFINITY }, 'Non-finite SQL value'],
  [{ region: undefined }, 'Unsupported SQL field region'],
  [{ Name: 1, name: 2 }, 'differ only in letter case: name'],
  [Array(2000).fill(1), 'Too many SQL fields: 2000'],
])('%o is refused', (value, message) => {
  expect(() => writer.write(value)).toThrow(message)
})

test('a value is read down to the hundredth level below its root', () => {
  // The root is level 0, so the innermost object here is at level 100, the last one allowed.
  const fitting = writer.write(nested(100))
  const deeper = writer.write(nested(101))
  const reader = new RelationalReader(db)
  expect(reader.read(fitting)).toEqual(nested(100))
  expect(() => reader.read(deeper)).toThrow('Invalid SQL nesting')
})

test('far apart ids and missing rows', () => {
  const node = writer.write({ text: 'far' })
  // Moves node 1 to 5,000,000, far beyond what two rows allow for a compact list, and adds node 7
  // without a row in its shape's table. Foreign keys are off because the two updates disagree in
  // between.
  db.exec(`
    pragma foreign_keys = off;
    update value_1 set node = 5000000; update value_nodes set id = 5000000;
    insert into value_nodes values (7, 1);
  `)
  const reader = new RelationalReader(db)
  expect(reader.read(5_000_000)).toEqual({ text: 'far' })
  expect(() => reader.read(node)).toThrow('Missing SQL row 1')
  expect(() => reader.read(7)).toThrow('Missing SQL value 7')
})
