/**
 * Opening, searching and indexing a made-up settlement database of the full size, 232,616 places. Beside the
 * search for what is common stands the plain way: take every candidate of the index, read its place, rank it.
 */
import { mkdtempSync, rmSync, statSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { DatabaseSync } from 'node:sqlite'
import { searchScore } from '@marlox/climate-selector/search-text'
import type { SettlementPlace } from '@marlox/climate-selector/types'
import { SettlementRepository } from '../../apps/settlement-api/src/repository.ts'
import { buildSearchIndex } from '../../apps/settlement-api/src/search/build-search-index.ts'
import {
  createRelationalSchema,
  RelationalWriter,
} from '../../apps/settlement-api/src/storage/relational-data.ts'
import listed from '../../data/settlements.json' with { type: 'json' }
import climates from '../../data/sp131-climate.json' with { type: 'json' }

const settlements = 232_616
const climateVersion = 'ru-20260101-v1'
const referenceVersion = 'ru-reference-20260101-bench'
const queries = [
  'мос',
  'моск',
  'Москва',
  'Алеканово',
  'Московская Гжель',
  'г. Ростов',
  'Ленинградская область',
  'область',
  'ая',
]

/**
 * Database and index both lie in this folder, so removing it at the end leaves nothing behind,
 * even when a step throws.
 */
const folder = mkdtempSync(join(tmpdir(), 'marlox-bench-'))
try {
  const database = join(folder, 'settlements.sqlite')
  const index = join(folder, 'index.sqlite')
  const [, made] = await timed(() => writeDatabase(database))
  print(`database of ${megabytes(database)} made`, made)

  const [direct, opening] = await timed(() => new SettlementRepository(database))
  print('opening', opening)
  // The first search has a line of its own, so that whatever it has to load once does not fall on
  // the searches after it.
  print('first search, without index', (await timed(() => direct.search('орёл')))[1])
  print('"мо", without index', (await timed(() => direct.search('мо')))[1])
  await printSearches('without index', direct)
  // Codes run from 1 to the number of settlements without a gap, so this takes the last twelve,
  // 232616 down to 232605. The ids are looked up before the clock starts.
  const recent = Array.from({ length: 12 }, (_, at) => direct.place(climateVersion, settlements - at)!.id)
  print('12 recent choices', (await timed(() => direct.search('', recent)))[1])

  print(
    'index build, without pauses',
    (await timed(() => buildSearchIndex(database, index, { pauseMs: 0 })))[1],
  )
  // A second repository on the same database, this time with the index. The first stays open, as
  // its answers are compared with this one's below.
  const indexed = new SettlementRepository(database, { searchIndex: index })
  print(`first search, with the index of ${megabytes(index)}`, (await timed(() => indexed.search('орёл')))[1])
  print('first search for what is common, "об", with index', (await timed(() => indexed.search('об')))[1])
  print('"мо", with index', (await timed(() => indexed.search('мо')))[1])
  print('"мо", place by place', (await timed(() => searchPlaceByPlace(indexed, 'мо')))[1])
  await printSearches('with index', indexed)
  for (const query of ['мо', ...queries]) {
    // The index may change the speed but not the answer. Comparing the JSON covers the order of
    // the places as well as their fields, and it comes after the timings, so that it cannot warm
    // anything up for them.
    const same = JSON.stringify(direct.search(query)) === JSON.stringify(indexed.search(query))
    if (!same) throw new Error(`Different answers for "${query}"`)
  }
  // Both connections close before the folder is removed, since Windows does not delete a file that
  // SQLite holds open.
  direct.close()
  indexed.close()
} finally {
  rmSync(folder, { recursive: true })
}

async function printSearches(name: string, repository: SettlementRepository): Promise<void> {
  for (const query of queries) print(`"${query}", ${name}`, (await timed(() => repository.search(query)))[1])
}

/**
 * Needs a repository opened with the index, because the query reads the search_index schema. The
 * term goes in as it is, so it must already have the form in which the index keeps its terms.
 * Every candidate is read and scored before the best twelve are kept, which is the cost that this
 * figure shows.
 */
function searchPlaceByPlace(repository: SettlementRepository, term: string): SettlementPlace[] {
  const codes = repository.db.prepare(
    `select code from settlements where row_id in (select row_id from search_index.short_terms where term = ?)`,
  )
  return codes
    .all(term)
    .map(({ code }) => repository.place(climateVersion, code as number) as SettlementPlace)
    .filter(place => repository.searchText(place).includes(term))
    .map(place => ({ place, score: searchScore(place, term) }))
    .sort((a, b) => b.score - a.score)
    .slice(0, 12)
    .map(({ place }) => place)
}

/**
 * Takes plain and asynchronous work alike, as awaiting a finished value costs next to nothing. An
 * error passes through to the caller.
 */
async function timed<Result>(work: () => Result | Promise<Result>): Promise<[Result, number]> {
  const start = performance.now()
  const result = await work()
  return [result, performance.now() - start]
}

function print(name: string, milliseconds: number): void {
  console.log(`${milliseconds.toFixed(milliseconds < 100 ? 1 : 0).padStart(8)} ms  ${name}`)
}

function megabytes(file: string): string {
  return `${Math.round(statSync(file).size / 1e6)} MB`
}

/** Names, regions and districts as the listed places have them, put together anew; climates at random. */
function writeDatabase(path: string): void {
  const db = new DatabaseSync(path)
  db.exec('pragma journal_mode = off; pragma synchronous = off; begin')
  createRelationalSchema(db)
  const writer = new RelationalWriter(db)
  const versions = { climate: writer.text(climateVersion), reference: writer.text(referenceVersion) }
  // The values go in by position, here and in the statements below, so a column added or moved in
  // createRelationalSchema needs the same change here.
  const addSettlement = db.prepare('insert into settlements values (?, ?, ?, ?, null, ?)')
  const add = (table: string) => db.prepare(`insert into ${table} values (?, ?, ?)`)
  const [addRecord, addProfile, addNormative, addMetadata] = [
    add('records'),
    add('profiles'),
    add('normative'),
    db.prepare('insert into metadata values (?, ?)'),
  ]
  const random = randomNumbers()
  // Every call draws another listed place, so the name, region and district of one settlement come
  // from different places. One more or one fewer draw shifts all the numbers after it and so
  // changes the whole database.
  const pick = () => listed[Math.floor(random() * listed.length)] as (typeof listed)[number]
  for (let code = 1; code <= settlements; code++) {
    // Six in ten names join four letters of one place to the last five of another: Москва and
    // Ростов give Москостов. Spreading false adds no field, so aliases and population are absent
    // where the draw fails. The sixth power keeps most populations small: a draw of 0.5 gives
    // 1562, one of 0.9 gives 53144.
    const place = {
      code,
      id: `osm:n${Math.floor(random() * 1e10)}`,
      locality: random() < 0.4 ? pick().locality : pick().locality.slice(0, 4) + pick().locality.slice(-5),
      ...(random() < 0.1 && { aliases: [pick().locality] }),
      region: pick().region,
      district: `${pick().locality.slice(0, 3)}ский район`,
      latitude: 45 + random() * 25,
      longitude: 30 + random() * 100,
      ...(random() < 0.6 && { population: Math.floor(random() ** 6 * 100_000) }),
      datasetVersion: climateVersion,
      available: true,
    }
    addSettlement.run(versions.climate, code, code, writer.text(place.id), writer.write(place))
    const sections = {
      snow: { id: 'snow', values: [{ label: 'Sg', value: Math.floor(random() * 30) / 10 }] },
    }
    addRecord.run(
      versions.reference,
      code,
      writer.write({ settlement: place, sections }, { settlement: '*' }),
    )
    // Twelve values from 0 to 40 in steps of a tenth.
    const year = () => Array.from({ length: 12 }, () => Math.round(random() * 400) / 10)
    const climate = { monthlyMeanTemperatureC: year(), monthlyVaporPressureHpa: year() }
    addProfile.run(versions.climate, code, writer.write(climate))
  }
  for (const climate of climates) {
    addNormative.run(versions.reference, writer.text(climate.id), writer.write(climate))
  }
  const metadata = {
    reference: { version: referenceVersion },
    climate: { version: climateVersion },
    storage: { format: 'typed-relational-v1', databaseId: 'bench' },
  }
  for (const [key, value] of Object.entries(metadata)) addMetadata.run(key, writer.write(value))
  // Vacuum cannot run inside a transaction, so the commit must come first.
  db.exec('commit; vacuum')
  db.close()
}

/** The same numbers in every run. */
function randomNumbers(): () => number {
  let state = 1
  return () => {
    // The product stays below 2 ** 53, so the arithmetic is exact. The modulus is prime and the
    // state starts at 1, so the state never becomes 0, and the result lies strictly between 0 and
    // 1. An index made by multiplying it with a list's length is therefore in range.
    state = (state * 48_271) % 2_147_483_647
    return state / 2_147_483_647
  }
}
