/*
 * Converts small databases of the five schemas and checks what the conversion promises: no payload
 * columns, a result that is reused while it is intact, and no output when an answer would differ.
 * The databases are made once and shared, so a test that needs a faulty source alters a copy. Each
 * output goes to a fresh temporary folder, which keeps the reports of earlier runs from being
 * found.
 */
import { appendFileSync, copyFileSync, existsSync, statSync } from 'node:fs'
import { join } from 'node:path'
import { DatabaseSync } from 'node:sqlite'
import { beforeAll, expect, test } from 'vitest'
import { databasesOfEverySchema } from '../testing/databases.ts'
import { temporaryFolder } from '../testing/small-release.ts'
import { derivedFields, normalizeDatabase } from './normalize.ts'
import { payloadColumns } from './payload-columns.ts'

/**
 * Takes the place of console.log, the default for progress messages.
 */
const quietly = () => {}
let databases: Record<number, string>

beforeAll(async () => {
  databases = await databasesOfEverySchema()
})

test('only what equals the settlement exactly is derived from it', () => {
  const place = {
    code: 5,
    id: 'osm:n5',
    locality: 'Орёл',
    region: 'Орловская область',
    latitude: 52.9,
    longitude: 36,
    available: true,
  }
  // Taking the longitude out and adding it again below gives the same members in another order.
  const { longitude, ...unplaced } = place
  const derive = (value: object) => derivedFields(value, place)
  // Longitude 37 differs from the 36 of the place, so it is left out and stays a value of its own.
  expect(
    derive({ settlementCode: 5, code: 5, latitude: 52.9, longitude: 37, region: 'Орловская область' }),
  ).toEqual({
    settlementCode: 'code',
    code: 'code',
    latitude: 'latitude',
    region: 'region',
  })
  expect(derive({ settlement: { ...place } })).toEqual({ settlement: '*' })
  // The comparison is by JSON text, so a different order of members is enough to keep the
  // settlement from being derived.
  expect(derive({ settlement: { ...unplaced, longitude } })).toEqual({})
  // The place has no district, its id is not null, and available is not among the derivable fields
  // even though it is equal.
  expect(derive({ district: null, id: null, available: true })).toEqual({})
})

test.each([1, 2, 3, 4, 5])('schema %i is converted without its payload', async schema => {
  const output = join(temporaryFolder(), 'settlements.sqlite')
  const report = await normalizeDatabase(databases[schema] as string, output, quietly)
  expect(report.counts).toMatchObject({ settlements: 6, records: 6, profiles: 3, normative: 551 })
  expect(report.bytes).toBe(report.sizes.reduce((sum, { bytes }) => sum + bytes, 0))
  const db = new DatabaseSync(output, { readOnly: true })
  expect(payloadColumns(db)).toEqual([])
  const keys = db.prepare('select key from metadata order by key').all()
  expect(keys.map(row => row.key)).toEqual(['climate', 'reference', 'schema', 'storage'])
  db.close()
})

test('an output is made once, and again when it is damaged', async () => {
  const output = join(temporaryFolder(), 'settlements.sqlite')
  const source = databases[2] as string
  const report = await normalizeDatabase(source, output, quietly)
  // A new conversion would move another file into place; an unchanged inode number shows that the
  // output was left alone.
  const { ino } = statSync(output)
  expect(await normalizeDatabase(source, output, quietly)).toEqual(report)
  expect(statSync(output).ino).toBe(ino)
  // One extra byte changes the hash of the file, so the report no longer fits it and the
  // conversion runs again, with the same result.
  appendFileSync(output, 'x')
  expect(await normalizeDatabase(source, output, quietly)).toEqual(report)
  expect(statSync(output).size).toBe(report.bytes)
})

test('a conversion that would change an answer leaves nothing behind', async () => {
  const source = join(temporaryFolder(), 'source.sqlite')
  copyFileSync(databases[2] as string, source)
  const db = new DatabaseSync(source)
  // The stored search text no longer matches the one computed from the names, which the comparison
  // after the conversion must notice.
  db.exec("update settlements set search_text = 'иначе' where code = 1030")
  db.close()
  const output = `${source}.out`
  await expect(normalizeDatabase(source, output, quietly)).rejects.toThrow('Changed search text 1030')
  expect([output, `${output}.normalizing`].some(existsSync)).toBe(false)
  await expect(normalizeDatabase(source, source, quietly)).rejects.toThrow('requires a separate output')
})
