/*
 * Answers a word search over settlements in two passes. The constructor loads the places, builds
 * one text of their names and sets apart the places that need a closer look. A search marks the
 * names that contain the words and judges the ordinary places by these marks, then matches and
 * ranks those set apart from their full text. Both passes offer their matches through one
 * function, so the shortlist and the climate rows are filled alike.
 */
import type { DatabaseSync } from 'node:sqlite'
import { nameScore, normalizeSearch, placeSearchText } from '@marlox/climate-selector/search-text'
import type { RelationalReader } from '../storage/relational-data.ts'
import { NameTexts } from './name-texts.ts'
import { loadSearchPlaces, namesOf, type SearchPlaces } from './place-columns.ts'
import type { Shortlist } from './shortlist.ts'

/** Marks of a name; the lower eight bits stand for the words that it contains. */
const AT_START = 1 << 8
/**
 * The eight word bits lie below both flags; with nine words the last would set AT_START.
 */
const AS_WHOLE = 1 << 9

/** Search over the settlements of one version, whose names stand in the text pool. */
export class MemorySearch {
  #places: SearchPlaces
  #texts: readonly (string | undefined)[]
  #names: NameTexts
  #localities: Uint32Array
  #aliases: Uint32Array
  #regions: Uint32Array
  #districts: Uint32Array
  /** Places with a name that reads differently on its own than among the others. */
  #exceptions: Set<number>

  constructor(db: DatabaseSync, reader: RelationalReader, version: number) {
    const places = loadSearchPlaces(db, reader, version)
    const { localities, aliases, regions, districts } = places
    this.#places = places
    this.#texts = reader.texts
    this.#names = new NameTexts(reader.texts, [localities, aliases, regions, districts])
    this.#localities = this.#names.linesOf(localities)
    this.#aliases = this.#names.linesOf(aliases)
    this.#regions = this.#names.linesOf(regions)
    this.#districts = this.#names.linesOf(districts)
    // Reads the places and the names, so it has to come after both are set.
    this.#exceptions = this.#findExceptions()
  }

  /** Offers the matching settlements to the list and gives the climate rows bound to any of them. */
  search<Value>(words: readonly string[], best: Shortlist<Value | number>): Set<string> {
    const { length, aliasStarts, codes, ids, localities, spIds, weights } = this.#places
    const bound = new Set<number>()
    const offer = (at: number, nameScore: number) => {
      // Comes before the score limit: a match that is too low for the list still binds its climate
      // row.
      if (spIds[at]) bound.add(spIds[at] as number)
      const score = nameScore + (weights[at] as number)
      if (score < best.lowestScore) return
      best.add({
        score,
        id: this.#text(ids[at]),
        locality: this.#text(localities[at]),
        value: codes[at] as number,
      })
    }

    const marks = this.#markNames(words)
    // For two words this is 3. The words may come from different names, such as the first from an
    // alias and the second from the district.
    const all = (1 << words.length) - 1
    for (let at = 0; at < length; at++) {
      const locality = marks[this.#localities[at] as number] as number
      let named = locality
      // The entry after a place's own ends its aliases: with starts 0, 2, 2 the first place has
      // aliases 0 and 1 and the second has none.
      for (let alias = aliasStarts[at] as number; alias < (aliasStarts[at + 1] as number); alias++) {
        named |= marks[this.#aliases[alias] as number] as number
      }
      const found =
        named |
        (marks[this.#regions[at] as number] as number) |
        (marks[this.#districts[at] as number] as number)
      // Exceptions are left to the loop below, or they could be offered twice.
      if ((found & all) !== all || this.#exceptions.has(at)) continue
      offer(at, locality & AS_WHOLE ? 100 : locality & AT_START ? 50 : named & 1 ? 25 : 0)
    }

    for (const at of this.#exceptions) {
      const names = namesOf(this.#places, this.#texts, at)
      const text = placeSearchText(names)
      if (!words.every(word => text.includes(word))) continue
      const ownNames = [names.locality, ...names.aliases].join(' ')
      offer(at, nameScore(normalizeSearch(names.locality), normalizeSearch(ownNames), words))
    }
    return new Set([...bound].map(id => this.#text(id)))
  }

  #markNames(words: readonly string[]): Uint16Array {
    const marks = new Uint16Array(this.#names.lineCount)
    // A single word is itself the whole query, so names equal to it are marked in the same pass.
    // Several words need the extra pass with the joined query, which adds no other mark.
    const only = words.length === 1 ? AS_WHOLE : 0
    words.forEach((word, at) => {
      this.#names.mark(word, marks, 1 << at, at === 0 ? AT_START : 0, only)
    })
    if (!only) this.#names.mark(words.join(' '), marks, 0, 0, AS_WHOLE)
    return marks
  }

  #findExceptions(): Set<number> {
    const { changedByNext } = this.#names
    const { length, localities, aliases, aliasStarts, regions, districts } = this.#places
    const exceptions = new Set<number>()
    // With no such names the loop ends at once, and each place is judged by its marks.
    for (let at = 0; at < length && changedByNext.size; at++) {
      const ids = [localities[at], regions[at], districts[at]]
      ids.push(...aliases.subarray(aliasStarts[at], aliasStarts[at + 1]))
      if (ids.some(id => changedByNext.has(id as number))) exceptions.add(at)
    }
    return exceptions
  }

  #text(id: number | undefined): string {
    return this.#texts[id ?? 0] ?? ''
  }
}
