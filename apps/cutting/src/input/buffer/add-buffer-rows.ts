import {
  assertRowLimit,
  type CuttingDraft,
  isBlankPartRow,
  isBlankStockRow,
  MAX_TABLE_ROWS,
  normalizePartRows,
  normalizeStockRows,
  parsePartBuffer,
  parseStockBuffer,
  ROW_LIMIT_MESSAGE,
  splitBufferLines,
} from '@marlox/cutting-core'
import { BUFFER_FIELDS, type TableKind } from '../../model/order.ts'

export function assertLineLimit(text: string): void {
  const filled = splitBufferLines(text).filter(line => line.trim() !== '')
  if (filled.length > MAX_TABLE_ROWS) throw new Error(ROW_LIMIT_MESSAGE)
}

function addStocks(draft: CuttingDraft): void {
  const rows = [...draft.stocks]
  const last = rows.at(-1)
  if (last && (isBlankStockRow(last) || last.pristineDefault)) rows.pop()
  // The row that clearing put in gives way to a pasted list.
  if (rows.length === 1 && rows[0]!.pristineDefault) rows.pop()
  rows.push(...parseStockBuffer(draft.stockBuffer).rows)
  assertRowLimit(rows, 'stocks')
  draft.stocks = normalizeStockRows(rows)
}

function addParts(draft: CuttingDraft): void {
  const rows = [...draft.parts]
  const last = rows.at(-1)
  if (last && isBlankPartRow(last)) rows.pop()
  rows.push(...parsePartBuffer(draft.partBuffer).rows)
  assertRowLimit(rows, 'parts')
  draft.parts = normalizePartRows(rows)
}

/** Appends the valid lines of a buffer to its table; the buffer keeps its text. */
export function addBufferRows(draft: CuttingDraft, kind: TableKind): void {
  assertLineLimit(draft[BUFFER_FIELDS[kind]])
  if (kind === 'stocks') addStocks(draft)
  else addParts(draft)
}
