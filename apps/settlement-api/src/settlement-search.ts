/*
 * Turns a typed query into at most twelve places. The query is split into words, and candidates
 * from the pooled reader or from a scan of stored rows compete in one shortlist. Either path also
 * returns the ids of normative profiles that a settlement already covers, so that only the
 * remaining profiles are added afterwards. Finished results are cached by their words, and callers
 * get copies; a query without words gives the recent places instead.
 */
import type { SQLInputValue } from 'node:sqlite'
import { normalizeSearch, searchScore, searchWords } from '@marlox/climate-selector/search-text'
import type {
  NormativeProfile,
  SettlementPlace,
  SettlementSearchResult,
} from '@marlox/climate-selector/types'
import { InputError } from './input-error.ts'
import { PlaceSearch } from './place-search.ts'
import type { RelationalReader } from './relational-data.ts'
import { type SettlementRepository, safeRevision } from './repository.ts'
import { Shortlist } from './shortlist.ts'

const mostOptions = 12
const mostCachedResults = 128
/** Beyond so many candidates it is quicker to look at every name in memory. */
const mostIndexCandidates = 1000

interface NormativeText {
  profile: NormativeProfile
  text: string
}

/** A place, or the code of one that is read only if it stays on the list. */
type Found = SettlementPlace | number

/** Answers searches of one repository in its current versions. */
export class SettlementSearch {
  #repository: SettlementRepository
  /**
   * Insertion order matters here: the first key is the oldest result and the first to be dropped.
   */
  #results = new Map<string, SettlementSearchResult>()
  #places?: PlaceSearch
  /**
   * Built by the first search that needs it and then kept; forgetResults leaves it in place.
   */
  #normative?: NormativeText[]

  constructor(repository: SettlementRepository) {
    this.#repository = repository
  }

  search(query: string, recent: readonly string[]): SettlementSearchResult {
    if (
      !isText(query, 120) ||
      !Array.isArray(recent) ||
      recent.length > 12 ||
      !recent.every(id => isText(id, 100))
    )
      throw new InputError('Invalid query')
    // Comes before any search because the choice of queries depends on indexAttached.
    this.#repository.attachSearchIndex()
    const words = searchWords(query)
    if (words.length > 8) throw new InputError('Too many tokens')
    if (!words.length) return { options: this.#recent(recent) }
    // One longer word is enough to search: single letters beside it still have to occur in the
    // text.
    if (words.every(word => word.length < 2)) {
      return { options: [], note: 'Введите хотя бы две буквы названия.' }
    }
    // Queries that split into the same words share one result, whatever their spacing.
    const key = words.join(' ')
    let result = this.#results.get(key)
    if (!result) {
      result = { options: this.#find(words, query) }
      this.#results.set(key, result)
      // The 129th result pushes out the first one stored. A hit does not renew an entry's place.
      if (this.#results.size > mostCachedResults)
        this.#results.delete(this.#results.keys().next().value as string)
    }
    // The cached object must stay as it is, so a caller may change what it receives.
    return structuredClone(result)
  }

  forgetResults(): void {
    this.#results.clear()
  }

  #recent(ids: readonly string[]): SettlementPlace[] {
    const options = this.#recentPlaces(ids)
    // Ids without a settlement are tried as normative profiles, which follow all settlements. A
    // malformed id is passed over instead of failing the search.
    for (const id of ids) {
      if (!safeRevision(id) || options.some(option => option.id === id || option.spId === id)) continue
      const profile = this.#repository.normative(id)
      if (profile) options.push(asOption(profile))
    }
    return options
  }

  #recentPlaces(ids: readonly string[]): SettlementPlace[] {
    const { db, sql, climate } = this.#repository
    // With the pooled reader, columns hold text ids. A text that the pool lacks cannot be in any
    // row, so its key is dropped.
    const key = (text: string) => (sql ? sql.ids.get(text) : text)
    const keys = ids.map(key).filter(id => id !== undefined)
    if (!keys.length) return []
    // The keys are bound twice, for id and for sp_id: two keys make five parameters with the
    // version.
    const marks = keys.map(() => '?').join()
    const rows = db
      .prepare(
        `select code, id, sp_id from settlements
         where version = ? and (id in (${marks}) or sp_id in (${marks})) order by code`,
      )
      .all(key(climate.version) as SQLInputValue, ...keys, ...keys)
    // Rows arrive by code, so this restores the caller's order. Where several settlements share an
    // sp_id, the lowest code is taken.
    return keys
      .map(id => rows.find(row => row.id === id || row.sp_id === id))
      .filter(row => row !== undefined)
      .map(row => this.#repository.place(climate.version, row.code as number) as SettlementPlace)
  }

  #find(words: readonly string[], query: string): SettlementPlace[] {
    const { sql, climate } = this.#repository
    const best = new Shortlist<Found>(mostOptions)
    const bound = sql ? this.#findInPool(sql, words, best) : this.#findInRows(words, query, best)
    this.#normative ??= this.#normativeTexts()
    for (const { profile, text } of this.#normative) {
      if (bound.has(profile.id) || !words.every(word => text.includes(word))) continue
      best.add({ ...profile, score: searchScore(profile, query), value: asOption(profile) })
    }
    // Codes are turned into places only now, so at most twelve are read however many candidates
    // competed.
    return best.values.map(found =>
      typeof found === 'number' ? (this.#repository.place(climate.version, found) as SettlementPlace) : found,
    )
  }

  #findInPool(reader: RelationalReader, words: readonly string[], best: Shortlist<Found>): Set<string> {
    const { db, climate } = this.#repository
    // Text ids start at 1, so 0 matches no text.
    this.#places ??= new PlaceSearch(db, reader, reader.ids.get(climate.version) ?? 0)
    return this.#places.search(words, best, this.#indexCandidates(words))
  }

  /** Search identities from the index, unless all words are so common that it is no help. */
  #indexCandidates(words: readonly string[]): number[] | undefined {
    // Undefined means that nothing was narrowed down; an empty list would mean that nothing
    // matches.
    if (!this.#repository.indexAttached) return undefined
    for (const { sql, value } of indexQueries('search_index', words)) {
      // One row beyond the limit tells exactly 1,000 candidates, which are used, from too many,
      // which lead to the next query.
      const statement = this.#repository.db.prepare(`${sql} limit ${mostIndexCandidates + 1}`)
      const rowIds = statement.all(value).map(row => row.row_id as number)
      if (rowIds.length <= mostIndexCandidates) return rowIds
    }
    return undefined
  }

  /** Schemas 1 to 4 store the search texts. */
  #findInRows(words: readonly string[], query: string, best: Shortlist<Found>): Set<string> {
    const { db, schema, climate, indexAttached } = this.#repository
    const index = schema < 4 ? 'main' : indexAttached ? 'search_index' : undefined
    const narrowing = index ? indexQueries(index, words) : []
    // The index only narrows the rows; instr still tests each word. The conditions stand in the
    // order in which their values are bound below.
    const conditions = [
      ...narrowing.map(({ sql }) => `and ${schema < 4 ? 'rowid' : 'row_id'} in (${sql})`),
      ...words.map(() => 'and instr(search_text, ?)'),
    ]
    const rows = db
      .prepare(`select json from settlements where version = ? ${conditions.join(' ')}`)
      .iterate(climate.version, ...narrowing.map(({ value }) => value), ...words)
    const bound = new Set<string>()
    for (const { json } of rows) {
      const place = this.#repository.decodePlace(json as string)
      if (place.spId) bound.add(place.spId)
      best.add({ ...place, score: searchScore(place, query), value: place })
    }
    return bound
  }

  #normativeTexts(): NormativeText[] {
    return this.#repository
      .normativeProfiles()
      .map(profile => ({ profile, text: normalizeSearch(`${profile.locality} ${profile.region}`) }))
  }
}

/** Queries for the search identities that an index holds for the words; single letters are in no index. */
function indexQueries(
  index: 'main' | 'search_index',
  words: readonly string[],
): { sql: string; value: string }[] {
  // Both tables count whole characters, a word's length counts those beyond U+FFFF twice.
  const indexed = words.filter(word => word.length > 1 && !/[\ud800-\udfff]/.test(word))
  const long = indexed.filter(word => word.length > 2)
  // Two-letter words are looked up one by one in a table of their own.
  const short = indexed.filter(word => word.length === 2)
  const queries = short.map(value => ({
    sql: `select row_id from ${index}.short_terms where term = ?`,
    value,
  }))
  if (long.length) {
    // Quotes make each word a string of the match syntax, so a word like OR is not read as an
    // operator.
    const value = long.map(word => `"${word}"`).join(' AND ')
    // Goes to the front, so that #indexCandidates tries the longer words first.
    queries.unshift({ sql: `select rowid as row_id from ${index}.search where search match ?`, value })
  }
  return queries
}

function asOption(profile: NormativeProfile): SettlementPlace {
  return { ...profile, available: true }
}

function isText(value: unknown, longest: number): boolean {
  return typeof value === 'string' && value.length <= longest
}
