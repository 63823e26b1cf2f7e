/*
 * Checks the repository against small databases of schemas 1 to 5, which are built once before the
 * tests. A test that needs an altered database changes a copy in a temporary folder, so the shared
 * ones keep their content and the order of the tests does not matter. The cases cover equal
 * answers across schemas, refused identities and databases, the independence of returned objects,
 * and search with and without an index.
 */
import { copyFileSync } from 'node:fs'
import { join } from 'node:path'
import { DatabaseSync } from 'node:sqlite'
import { beforeAll, expect, test } from 'vitest'
import { SettlementRepository, safeRevision } from './repository.ts'
import { buildSearchIndex } from './search/build-search-index.ts'
import { databasesOfEverySchema } from './testing/databases.ts'
import { climateVersion, places, referenceVersion, temporaryFolder } from './testing/small-release.ts'

let databases: Record<number, string>
const queries = [
  'мо',
  'гжель',
  'Московская Гжель',
  'орёл',
  'обл',
  'станция 1',
  'речной',
  'пос',
  'ростов на дону',
  'ж',
]

beforeAll(async () => {
  databases = await databasesOfEverySchema()
})

/** A copy of a database, changed. */
function changed(schema: number, sql: string): string {
  const path = join(temporaryFolder(), 'changed.sqlite')
  copyFileSync(databases[schema] as string, path)
  const db = new DatabaseSync(path)
  db.exec(sql)
  db.close()
  return path
}

test('every schema gives the same answers, to the order of the members', () => {
  const answers = [1, 2, 3, 4, 5].map(schema => {
    const repository = new SettlementRepository(databases[schema] as string)
    const { reference, climate } = repository
    const rows = places.flatMap(({ code }) => [
      repository.place(climateVersion, code),
      repository.row('records', referenceVersion, code),
      repository.row('profiles', climateVersion, code),
    ])
    const searches = queries.map(query => repository.search(query))
    // An empty query with recent ids. One id is unknown and one stands there twice, and each
    // schema has to treat them alike.
    const recent = repository.search('', [
      'osm:n1030',
      'sp131-0001-orel',
      'sp131-0002-mosal-sk',
      'no such',
      'osm:n1030',
    ])
    const normative = repository.normative('sp131-0002-mosal-sk')
    repository.close()
    expect(repository.schema).toBe(schema)
    return JSON.stringify({ reference, climate, rows, searches, recent, normative }, null, 1)
  })
  // Five equal but empty answers would pass the comparison below, so one known name must be
  // present.
  expect(answers[4]).toContain('"locality": "Орёл (город)"')
  for (const answer of answers) expect(answer).toBe(answers[4])
})

test('identities are checked, absent ones have no answer', () => {
  const repository = new SettlementRepository(databases[5] as string)
  // The large integer is 2 to the power of 32, one more than an unsigned 32-bit number can hold.
  for (const code of [0, -1, 1.5, 4_294_967_296, Number.NaN]) {
    expect(() => repository.row('records', referenceVersion, code)).toThrow(TypeError)
  }
  expect(() => repository.row('records', '../records', 17)).toThrow('Invalid identity')
  // The cast gets a wrong table name past the type checker, as the refusal has to come at run
  // time.
  expect(() => repository.row('settlements' as 'records', climateVersion, 17)).toThrow('Invalid identity')
  expect(() => repository.normative("x' or 1=1")).toThrow('Invalid identity')
  expect(repository.row('profiles', 'absent-version', 17)).toBeUndefined()
  expect(repository.row('records', referenceVersion, 19)).toBeUndefined()
  expect(repository.normative('sp131-0001-orel', 'absent')).toBeUndefined()
  repository.close()
})

test('answers are the caller’s own', () => {
  const repository = new SettlementRepository(databases[5] as string)
  const first = repository.row('records', referenceVersion, 17)
  const before = JSON.stringify(first)
  if (first) first.settlement.locality = 'изменено'
  const found = repository.search('орёл')
  // Emptying this array would show in the next search for the same word if the repository handed
  // out an array that it keeps.
  found.options.length = 0
  expect(JSON.stringify(repository.row('records', referenceVersion, 17))).toBe(before)
  expect(repository.search('орёл').options).not.toEqual([])
  repository.close()
})

test.each([4, 5])('search in schema %i leaves out the settlements of earlier versions', async schema => {
  // Schema 5 stores a version as the id of a text, schema 4 as the text itself. Either way
  // settlement 1030 leaves the current version.
  const earlier = schema === 5 ? '(select max(id) from text_values)' : "'ru-earlier'"
  const database = changed(schema, `update settlements set version = ${earlier} where code = 1030`)
  const searchIndex = `${database}.index`
  const repository = new SettlementRepository(database, { searchIndex })
  const found = () => repository.search('гжель').options.map(option => option.code)
  expect(found()).toEqual([1031])
  // The index takes in settlements of each version, so the moved one is still counted among its
  // rows and the search has to leave it out.
  expect(await buildSearchIndex(database, searchIndex)).toEqual({ status: 'ready', rows: places.length })
  expect(found()).toEqual([1031])
  // The test never attaches the index itself: the open repository has taken it up since the build.
  expect(repository.indexAttached).toBe(true)
  expect(repository.search('', ['osm:n1030']).options).toEqual([])
  repository.close()
})

const dictionary = (bytes: number) =>
  `update metadata set json = json_set(json, '$.records', '${Buffer.alloc(bytes, 'x').toString('base64')}')
   where key = 'compression'`

test.each([
  [5, 'pragma user_version = 6', 'Unsupported database schema'],
  [5, 'pragma user_version = 0', 'Unsupported database schema'],
  [5, "delete from metadata where key = 'storage'", 'Unsupported relational storage'],
  [5, "delete from metadata where key = 'climate'", 'Not a settlement database'],
  [4, "delete from metadata where key = 'storage'", 'Unsupported normalized storage'],
  [3, "delete from metadata where key = 'compression'", 'Unsupported database compression'],
  [3, dictionary(32_769), 'Invalid database dictionary'],
  [3, dictionary(0), 'Invalid database dictionary'],
])('schema %i after "%s" does not open', (schema, sql, message) => {
  expect(() => new SettlementRepository(changed(schema, sql))).toThrow(message)
})

test('a dictionary may have 32 KiB', () => {
  // The largest size that opens; one byte more is refused in the cases above.
  new SettlementRepository(changed(3, dictionary(32_768))).close()
})

test('versions and ids are up to 80 Latin letters, digits, "_" and "-"', () => {
  for (const good of ['a', 'ru-20261009-v1', 'x'.repeat(80)]) expect(safeRevision(good)).toBe(true)
  // The fifth value is a Cyrillic letter that looks like the Latin one. A line break after a good
  // letter must not slip through either.
  for (const bad of ['', 'x'.repeat(81), 'a.b', 'a/b', 'а', 'a\n', 5, null, undefined]) {
    expect(safeRevision(bad), String(bad)).toBe(false)
  }
})
