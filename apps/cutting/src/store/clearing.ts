import {
  DEFAULT_KERF_MM,
  DEFAULT_MIN_REMNANT_MM,
  draftToInput,
  emptyPartRow,
  emptyStockRow,
  isBlankPartRow,
  isBlankStockRow,
  type StockRow,
} from '@marlox/cutting-core'
import { BUFFER_FIELDS, type CuttingOrder, noteEdit, type TableKind } from '../model/order.ts'
import type { CuttingWorkspace } from '../model/workspace.ts'

const DEFAULT_STOCK_LENGTH_MM = 6000

function isDefaultStock(row: StockRow): boolean {
  return (
    !row.warehouse &&
    row.material.trim() === '' &&
    row.lengthMm === DEFAULT_STOCK_LENGTH_MM &&
    [null, 0, -1].includes(row.quantity) &&
    [null, DEFAULT_KERF_MM].includes(row.kerfMm) &&
    [null, 0].includes(row.trimMm) &&
    [null, DEFAULT_MIN_REMNANT_MM].includes(row.minRemnantMm)
  )
}

/** Whether the table and its buffer hold just what clearing would put there. */
export function isPristinePanel({ draft }: CuttingOrder, table: TableKind): boolean {
  if (draft[BUFFER_FIELDS[table]].trim() !== '') return false
  if (table === 'parts') return draft.parts.every(isBlankPartRow)
  const filled = draft.stocks.filter(row => !isBlankStockRow(row))
  return filled.length === 1 && filled.every(isDefaultStock)
}

/** Opening unclaims an order's offcuts and a transfer takes rows out of it, but neither is work of the user's. */
function isUneditedSince(saved: CuttingOrder, order: CuttingOrder): boolean {
  const sameBuffers = Object.values(BUFFER_FIELDS).every(
    buffer => order.draft[buffer] === saved.draft[buffer],
  )
  const sameTables = order.updatedAt === saved.updatedAt || (!!order.result && !order.dirty && !saved.dirty)
  return order.calculationId === saved.calculationId && sameBuffers && sameTables
}

/**
 * Whether replacing the order would lose something that was typed or calculated and is not saved. `saved` is the
 * order of the active saved calculation, if there is one.
 */
export function hasUnsavedWork(order: CuttingOrder, saved?: CuttingOrder): boolean {
  const noStock = order.draft.stockBuffer.trim() === '' && order.draft.stocks.every(isBlankStockRow)
  const empty =
    !order.result && isPristinePanel(order, 'parts') && (noStock || isPristinePanel(order, 'stocks'))
  return !empty && !(saved && isUneditedSince(saved, order))
}

export function resetTable({ order }: CuttingWorkspace, table: TableKind): void {
  if (table === 'parts') order.draft.parts = [emptyPartRow()]
  else order.draft.stocks = [{ ...emptyStockRow(), lengthMm: DEFAULT_STOCK_LENGTH_MM, pristineDefault: true }]
  order.draft[BUFFER_FIELDS[table]] = ''
  noteEdit(order)
}

export function clearResult(workspace: CuttingWorkspace): void {
  const { id, name, namedPartIds, draft, createdAt } = workspace.order
  const updatedAt = new Date().toISOString()
  workspace.order = {
    id,
    name,
    namedPartIds,
    draft,
    input: draftToInput(draft),
    boards: [],
    dirty: false,
    createdAt,
    updatedAt,
  }
  delete workspace.activeSavedId
}
