import { readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { DatabaseSync } from 'node:sqlite'
import {
  comparePlaces,
  placeSearchText,
  searchScore,
  searchWords,
} from '@marlox/climate-selector/search-text'
import type { SettlementPlace } from '@marlox/climate-selector/types'
import * as fc from 'fast-check'
import { beforeAll, expect, test } from 'vitest'
import { SettlementRepository } from '../repository.ts'
import { databasesOfEverySchema } from '../testing/databases.ts'
import { type Listed, temporaryFolder } from '../testing/small-release.ts'
import { buildSearchIndex } from './build-search-index.ts'

/** Every rule of the search text has something to do in these. */
const parts = ['Мо', 'Ёлки', 'ск', 'Новая', 'пос.', 'г.', 'Ра', '-', ' ', 'ая', '1', 'р. п.', '𐐀x', '. ']
const name = fc.array(fc.constantFrom(...parts), { minLength: 1, maxLength: 4 }).map(found => found.join(''))

const names = await fc.sample(
  fc.tuple(name, fc.option(fc.array(name, { maxLength: 2 })), name, fc.option(name), fc.nat(3)),
  {
    numRuns: 300,
    seed: 7,
  },
)
const listed: Listed[] = names.map(([locality, aliases, region, district, size], at) => ({
  code: at + 1,
  locality,
  ...(aliases && { aliases }),
  region,
  ...(district !== null && { district }),
  ...(size && { population: 10 ** size }),
  ...(at % 50 === 0 && { spId: 'sp131-0001-orel' }),
}))

let plain: SettlementRepository
let indexed: SettlementRepository
let places: { place: SettlementPlace; text: string }[]

beforeAll(async () => {
  const database = (await databasesOfEverySchema(listed))[5] as string
  const searchIndex = join(temporaryFolder(), 'index.sqlite')
  await buildSearchIndex(database, searchIndex, { pauseMs: 0 })
  plain = new SettlementRepository(database)
  indexed = new SettlementRepository(database, { searchIndex })
  const normative = plain.normativeProfiles().map(profile => ({ ...profile, available: true }))
  places = [
    ...listed.map(({ code }) => plain.place(plain.climate.version, code) as SettlementPlace),
    ...normative,
  ].map(place => ({ place, text: placeSearchText(place) }))
})

/** The search as its rules read, place by place. */
function expected(query: string): SettlementPlace[] {
  const words = searchWords(query)
  const found = places
    .filter(({ text }) => words.every(word => text.includes(word)))
    .map(({ place }) => ({ place, score: searchScore(place, query) }))
  const bound = new Set(found.map(({ place }) => place.spId))
  return found
    .filter(({ place }) => !bound.has(place.id))
    .sort((a, b) => b.score - a.score || comparePlaces(a.place, b.place))
    .slice(0, 12)
    .map(({ place }) => places.find(other => other.place.spId === place.id)?.place ?? place)
}

test('a climate row that has a settlement is offered as that settlement, in every schema', async () => {
  const city = { code: 5, locality: 'Город', region: 'Город', spId: 'sp131-0001-orel' }
  for (const database of Object.values(await databasesOfEverySchema([city]))) {
    const repository = new SettlementRepository(database)
    const { locality, region } = repository.normative(city.spId)!
    expect(repository.search(`${locality} ${region}`).options).toMatchObject([city])
    repository.close()
  }
})

test('any query finds what a look at every place finds, with and without the index', async () => {
  const query = fc.array(fc.constantFrom(...parts, 'станция', 'орел', 'саха', 'с', 'о'), {
    minLength: 1,
    maxLength: 3,
  })
  await fc.assert(
    fc.property(query, fc.constantFrom('', ' '), (words, blank) => {
      const text = words.join(blank)
      if (!searchWords(text).some(word => word.length > 1)) return
      const options = expected(text)
      expect(plain.search(text).options).toEqual(options)
      expect(indexed.search(text).options).toEqual(options)
    }),
    { numRuns: 500 },
  )
  expect(indexed.indexAttached).toBe(true)
})

test('a damaged index keeps no place from being found', async () => {
  const database = (await databasesOfEverySchema(listed))[5] as string
  const searchIndex = join(temporaryFolder(), 'index.sqlite')
  await buildSearchIndex(database, searchIndex, { pauseMs: 0 })
  const index = new DatabaseSync(searchIndex)
  const pages = index.prepare(
    "select rootpage from sqlite_schema where name like 'search_%' or name = 'short_terms'",
  )
  const damaged = pages.all().map(({ rootpage }) => Number(rootpage))
  const size = Number(index.prepare('pragma page_size').get()!.page_size)
  index.close()
  const bytes = readFileSync(searchIndex)
  for (const page of damaged) bytes.fill(0, (page - 1) * size, page * size)
  writeFileSync(searchIndex, bytes)

  const repository = new SettlementRepository(database, { searchIndex })
  for (const query of ['новая', 'ск', 'ёлки ра']) {
    expect(repository.search(query).options).toEqual(expected(query))
    expect(repository.indexAttached).toBe(true)
  }
  repository.close()
})

test.each([
  ['а б', 'Введите хотя бы две буквы названия.'],
  ['г.', 'Введите хотя бы две буквы названия.'],
  ['г. ', undefined],
  ['', undefined],
])('"%s" finds nothing', (query, note) => {
  expect(plain.search(query)).toEqual(note ? { options: [], note } : { options: [] })
})

test.each([
  ['а'.repeat(121), [], 'Invalid query'],
  ['а', Array(13).fill('x'), 'Invalid query'],
  ['а', ['x'.repeat(101)], 'Invalid query'],
  ['а', null, 'Invalid query'],
  ['а б в г д е ж з и', [], 'Too many tokens'],
])('%s with %j is malformed', (query, recent, message) => {
  expect(() => plain.search(query, recent as string[])).toThrow(message)
  expect(() => plain.search(query, recent as string[])).toThrow(TypeError)
})

test('recent choices come back in their order, climate rows of the norm last', () => {
  const ids = [
    'sp131-0002-mosal-sk',
    'osm:n7',
    'gone',
    '"',
    'osm:n3',
    'sp131-0001-orel',
    'sp131-0002-mosal-sk',
  ]
  const { options } = plain.search('', ids)
  expect(options.map(option => option.id)).toEqual(['osm:n7', 'osm:n3', 'osm:n1', 'sp131-0002-mosal-sk'])
  expect(options.at(-1)?.available).toBe(true)
})
