import type { DatabaseSync } from 'node:sqlite'
import { nameScore, normalizeSearch } from '@marlox/climate-selector/search-text'
import { NameTexts } from './name-texts.ts'
import type { RelationalReader } from './relational-data.ts'
import { loadSearchPlaces, type SearchPlaces } from './search-places.ts'
import type { Shortlist } from './shortlist.ts'

const atStart = 1 << 8
const asWhole = 1 << 9

/** Search over the settlements of one version, whose names stand in the text pool. */
export class PlaceSearch {
  #places: SearchPlaces
  #texts: readonly (string | undefined)[]
  #names: NameTexts
  #districts: NameTexts
  #positions?: Map<number, number>

  constructor(db: DatabaseSync, reader: RelationalReader, version: number) {
    const places = loadSearchPlaces(db, reader, version)
    this.#places = places
    this.#texts = reader.texts
    const names = [places.localities, places.regions, ...places.aliases.values()]
    this.#names = new NameTexts(reader.texts, names, ' ')
    this.#districts = new NameTexts(reader.texts, [places.districts], '')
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
    const { localities, regions, districts, aliases, codes, ids, spIds, weights } = this.#places
    const names = new Uint16Array(this.#texts.length)
    const last = new Uint16Array(this.#texts.length)
    words.forEach((word, at) => {
      this.#names.mark(word, names, 1 << at)
      this.#districts.mark(word, last, 1 << at)
    })
    this.#names.mark(words[0] as string, names, 0, atStart)
    this.#names.mark(words.join(' '), names, 0, 0, asWhole)
    const all = (1 << words.length) - 1
    const normative = new Set<number>()
    const count = rowIds?.length ?? this.#places.length
    for (let index = 0; index < count; index++) {
      const at = rowIds ? this.#position(rowIds[index] as number) : index
      if (at === undefined) continue
      const locality = localities[at] as number
      const own = names[locality] as number
      let named = own
      if (aliases.size) for (const alias of aliases.get(at) ?? []) named |= names[alias] as number
      const found =
        named | (names[regions[at] as number] as number) | (last[districts[at] as number] as number)
      if ((found & all) !== all) continue
      if (spIds[at]) normative.add(spIds[at] as number)
      const known = own & asWhole ? 100 : own & atStart ? 50 : named & 1 ? 25 : 0
      const score = (this.#isUncertain(at) ? this.#nameScore(at, words) : known) + (weights[at] as number)
      if (score < best.lowestScore) continue
      const value = codes[at] as number
      best.add({ score, id: this.#text(ids[at]), locality: this.#text(locality), value })
    }
    return new Set([...normative].map(id => this.#text(id)))
  }

  /** Whether a name ends in "п." or the like, which counts differently for the rank and for the match. */
  #isUncertain(at: number): boolean {
    const { changedByEnding } = this.#names
    if (!changedByEnding.size) return false
    const { localities, aliases } = this.#places
    return [localities[at] as number, ...(aliases.get(at) ?? [])].some(id => changedByEnding.has(id))
  }

  #nameScore(at: number, words: readonly string[]): number {
    const locality = this.#text(this.#places.localities[at])
    const aliases = this.#places.aliases.get(at)?.map(id => this.#text(id)) ?? []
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
