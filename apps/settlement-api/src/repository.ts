import type { SettlementSource } from '@marlox/climate-selector/reference-types'
import { placeSearchText } from '@marlox/climate-selector/search-text'
import type { SettlementPlace, SettlementSearchResult } from '@marlox/climate-selector/types'
import { attachSearchIndex } from './search/search-index.ts'
import { type SearchRow, searchRows } from './search/search-rows.ts'
import { SettlementSearch } from './search/settlement-search.ts'
import { SettlementDatabase } from './storage/settlement-database.ts'

export { safeRevision } from './storage/settlement-database.ts'

/** One settlement database with its search. */
export class SettlementRepository extends SettlementDatabase implements SettlementSource {
  /** Path of the search index database. */
  searchIndex?: string
  indexAttached = false
  #search = new SettlementSearch(this)

  constructor(path: string, options: { searchIndex?: string } = {}) {
    super(path)
    this.searchIndex = options.searchIndex
  }

  search(query: string, recent: readonly string[] = []): SettlementSearchResult {
    return this.#search.search(query, recent)
  }

  searchText(place: SettlementPlace): string {
    return placeSearchText(place)
  }

  /** Search text of every settlement after the given search identity, in its order. */
  searchRows(cursor = 0): IterableIterator<SearchRow> {
    return searchRows(this.db, this.sql, cursor)
  }

  /** Uses the search index from now on, if a complete one of this database lies at its path. */
  attachSearchIndex(): void {
    if (this.schema < 4 || this.indexAttached || !this.searchIndex) return
    this.indexAttached = attachSearchIndex(this, this.searchIndex)
    if (this.indexAttached) this.#search.forgetResults()
  }
}
