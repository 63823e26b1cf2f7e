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

/** Takes out the blank last row. It goes back under the list, since a text that was refused may stand in it. */
function takeBlankRow<Row>(rows: Row[], isBlank: (row: Row) => boolean): Row[] {
  return rows.length > 0 && isBlank(rows.at(-1)!) ? rows.splice(-1) : []
}

function addStocks(draft: CuttingDraft): void {
  const rows = [...draft.stocks]
  const blank = takeBlankRow(rows, isBlankStockRow)
  // The row that clearing put in gives way to a pasted list.
  if (rows.length === 1 && rows[0]!.pristineDefault) rows.pop()
  const { rows: added, refused } = parseStockBuffer(draft.stockBuffer)
  rows.push(...added)
  assertRowLimit(rows, 'stocks')
  if (rows.length < MAX_TABLE_ROWS) rows.push(...blank)
  draft.stocks = normalizeStockRows(rows)
  draft.stockBuffer = refused
}

function addParts(draft: CuttingDraft): void {
  const rows = [...draft.parts]
  const blank = takeBlankRow(rows, isBlankPartRow)
  const { rows: added, refused } = parsePartBuffer(draft.partBuffer)
  rows.push(...added)
  assertRowLimit(rows, 'parts')
  if (rows.length < MAX_TABLE_ROWS) rows.push(...blank)
  draft.parts = normalizePartRows(rows)
  draft.partBuffer = refused
}

/** Moves the valid lines of a buffer into its table; the refused ones stay, to be mended and added in their turn. */
export function addBufferRows(draft: CuttingDraft, kind: TableKind): void {
  assertLineLimit(draft[BUFFER_FIELDS[kind]])
  if (kind === 'stocks') addStocks(draft)
  else addParts(draft)
}
