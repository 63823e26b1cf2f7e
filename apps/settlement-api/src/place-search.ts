/*
 * Answers a word search over settlements from columns held in memory. The constructor loads the
 * places and builds two name texts, one for localities, aliases and regions and one for districts.
 * A search first marks the names that contain each word, then walks the places and combines the
 * marks of their names. Matches go to the caller's shortlist, while the climate rows bound to them
 * are returned as a set.
 */
import type { DatabaseSync } from 'node:sqlite'
import { nameScore, normalizeSearch } from '@marlox/climate-selector/search-text'
import { NameTexts } from './name-texts.ts'
import type { RelationalReader } from './relational-data.ts'
import { aliasesOf, loadSearchPlaces, type SearchPlaces } from './search-places.ts'
import type { Shortlist } from './shortlist.ts'

/** Marks of a name; the lower eight bits stand for the words that it contains. */
const atStart = 1 << 8
/**
 * With the eight word bits this fills ten of the sixteen bits of a mark. A ninth word would set
 * bit 8 and read as atStart, so a search may have eight words at most.
 */
const asWhole = 1 << 9

/** Search over the settlements of one version, whose names stand in the text pool. */
export class PlaceSearch {
  #places: SearchPlaces
  #texts: readonly (string | undefined)[]
  #names: NameTexts
  #localities: Uint32Array
  #aliases: Uint32Array
  #regions: Uint32Array
  #districtNames: NameTexts
  #districts: Uint32Array
  /**
   * Built at the first search with rowIds, since a walk over all places needs no positions.
   */
  #positions?: Map<number, number>

  constructor(db: DatabaseSync, reader: RelationalReader, version: number) {
    const places = loadSearchPlaces(db, reader, version)
    const { localities, aliases, regions, districts } = places
    this.#places = places
    this.#texts = reader.texts
    // A space follows these names where they are joined with others, while nothing follows the
    // districts below.
    this.#names = new NameTexts(reader.texts, [localities, aliases, regions], ' ')
    this.#localities = this.#names.linesOf(localities)
    this.#aliases = this.#names.linesOf(aliases)
    this.#regions = this.#names.linesOf(regions)
    this.#districtNames = new NameTexts(reader.texts, [districts], '')
    this.#districts = this.#districtNames.linesOf(districts)
  }

  /**
   * Offers the matching settlements to the list and gives the climate rows bound to any of them.
   * `rowIds` narrows the search to candidates of the index.
   */
  search<Value>(
    words: readonly string[],
    best: Shortlist<Value | number>,
    rowIds?: readonly number[],
  ): Set<string> {
    const names = new Uint16Array(this.#names.lineCount)
    const districtNames = new Uint16Array(this.#districtNames.lineCount)
    words.forEach((word, at) => {
      this.#names.mark(word, names, 1 << at, at === 0 ? atStart : 0)
      this.#districtNames.mark(word, districtNames, 1 << at)
    })
    // Here the whole query counts as one word. With 0 for the other two cases it marks only a name
    // that equals it.
    this.#names.mark(words.join(' '), names, 0, 0, asWhole)

    const { aliasStarts, codes, ids, spIds, weights } = this.#places
    // Three words give binary 111, or 7. A place matches when its names together hold them all,
    // such as one word in the locality and two in the region.
    const all = (1 << words.length) - 1
    const normative = new Set<number>()
    const count = rowIds?.length ?? this.#places.length
    for (let index = 0; index < count; index++) {
      const at = rowIds ? this.#position(rowIds[index] as number) : index
      if (at === undefined) continue
      const locality = names[this.#localities[at] as number] as number
      let named = locality
      for (let alias = aliasStarts[at] as number; alias < (aliasStarts[at + 1] as number); alias++) {
        named |= names[this.#aliases[alias] as number] as number
      }
      const found =
        named |
        (names[this.#regions[at] as number] as number) |
        (districtNames[this.#districts[at] as number] as number)
      if ((found & all) !== all) continue
      // Taken before the score is compared, so a match too low for the list still gives its
      // climate row.
      if (spIds[at]) normative.add(spIds[at] as number)
      // The best case wins: 100 if the locality equals the query, 50 if it starts with the first
      // word, 25 if that word stands elsewhere in it or in an alias, and 0 if only the region or
      // district has it.
      const known = locality & asWhole ? 100 : locality & atStart ? 50 : named & 1 ? 25 : 0
      const score = (this.#isUncertain(at) ? this.#nameScore(at, words) : known) + (weights[at] as number)
      if (score < best.lowestScore) continue
      const name = this.#text(this.#places.localities[at])
      best.add({ score, id: this.#text(ids[at]), locality: name, value: codes[at] as number })
    }
    return new Set([...normative].map(id => this.#text(id)))
  }

  /** Whether a name ends in "п." or the like, which counts differently for the rank and for the match. */
  #isUncertain(at: number): boolean {
    const { changedByEnding } = this.#names
    if (!changedByEnding.size) return false
    const { aliasStarts } = this.#places
    const aliases = this.#aliases.subarray(aliasStarts[at], aliasStarts[at + 1])
    return (
      changedByEnding.has(this.#localities[at] as number) || aliases.some(line => changedByEnding.has(line))
    )
  }

  #nameScore(at: number, words: readonly string[]): number {
    const locality = this.#text(this.#places.localities[at])
    const aliases = aliasesOf(this.#places, at).map(id => this.#text(id))
    return nameScore(normalizeSearch(locality), normalizeSearch([locality, ...aliases].join(' ')), words)
  }

  #text(id: number | undefined): string {
    return this.#texts[id ?? 0] ?? ''
  }

  #position(rowId: number): number | undefined {
    this.#positions ??= new Map(Array.from(this.#places.rowIds, (id, at) => [id, at]))
    return this.#positions.get(rowId)
  }
}
