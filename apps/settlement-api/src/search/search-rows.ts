import type { DatabaseSync } from 'node:sqlite'
import { placeSearchText } from '@marlox/climate-selector/search-text'
import type { RelationalReader } from '../storage/relational-data.ts'
import { loadSearchPlaces, namesOf } from './place-columns.ts'

export interface SearchRow {
  row_id: number
  code: number
  search_text: string
}

/** Search text of every settlement after the given search identity, in its order. */
export function searchRows(db: DatabaseSync, reader: RelationalReader | undefined, cursor: number) {
  if (reader) return rebuiltRows(db, reader, cursor)
  const sql = 'select row_id, code, search_text from settlements where row_id > ? order by row_id'
  return db.prepare(sql).iterate(cursor) as unknown as IterableIterator<SearchRow>
}

function* rebuiltRows(
  db: DatabaseSync,
  reader: RelationalReader,
  cursor: number,
): IterableIterator<SearchRow> {
  const places = loadSearchPlaces(db, reader)
  const { rowIds } = places
  const order = Uint32Array.from(rowIds.keys())
  order.sort((a, b) => (rowIds[a] as number) - (rowIds[b] as number))
  for (const at of order) {
    const rowId = rowIds[at] as number
    if (rowId <= cursor) continue
    yield {
      row_id: rowId,
      code: places.codes[at] as number,
      search_text: placeSearchText(namesOf(places, reader.texts, at)),
    }
  }
}
