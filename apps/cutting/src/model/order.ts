import {
  type CuttingBoard,
  type CuttingDraft,
  type CuttingInput,
  type CuttingMaterial,
  type CuttingResult,
  DEFAULT_KERF_MM,
  DEFAULT_MATERIAL_ID,
  DEFAULT_MIN_REMNANT_MM,
  draftToInput,
  emptyPartRow,
  emptyStockRow,
  isBlankPartRow,
  isBlankStockRow,
  materialDisplayName,
  normalizeDraft,
  packForStorage,
  type StockRow,
} from '@marlox/cutting-core'

export const DEFAULT_ORDER_NAME = 'Линейный раскрой'

/** The two tables of a draft. */
export type TableKind = 'stocks' | 'parts'

/** The field of the draft that holds each table's paste buffer. */
export const BUFFER_FIELDS = { stocks: 'stockBuffer', parts: 'partBuffer' } as const

export interface CuttingOrder {
  id: string
  name: string
  /** The parts for which the user gave the name. */
  namedPartIds?: string[]
  draft: CuttingDraft
  /** What the draft describes, with the names of the materials that only the result still uses. */
  input: CuttingInput
  /** The boards of `result`; stored empty. */
  boards: CuttingBoard[]
  /** Edited since the result was applied. */
  dirty: boolean
  createdAt: string
  updatedAt: string
  result?: CuttingResult
  calculationId?: string
  /** The input and the draft as they were when the result was applied. */
  resultInput?: CuttingInput
  resultDraft?: CuttingDraft
  /** When the result's offcuts went to the warehouse. */
  transferredAt?: string
}

function createDraft(): CuttingDraft {
  return { stocks: [emptyStockRow()], parts: [emptyPartRow()], stockBuffer: '', partBuffer: '' }
}

export function createOrder(): CuttingOrder {
  const draft = createDraft()
  const now = new Date().toISOString()
  return {
    id: crypto.randomUUID(),
    name: DEFAULT_ORDER_NAME,
    draft,
    input: draftToInput(draft),
    boards: [],
    dirty: false,
    createdAt: now,
    updatedAt: now,
  }
}

/** The first record of every id, in order. */
function mergeById<Entry extends { id: string }>(...lists: Entry[][]): Entry[] {
  const merged = new Map<string, Entry>()
  for (const entry of lists.flat()) if (!merged.has(entry.id)) merged.set(entry.id, entry)
  return [...merged.values()]
}

function boardMaterial({ stock }: CuttingBoard): CuttingMaterial {
  return {
    id: stock.materialId,
    name: stock.materialId === DEFAULT_MATERIAL_ID ? materialDisplayName('') : stock.label,
    kerfMm: DEFAULT_KERF_MM,
    minRemnantMm: DEFAULT_MIN_REMNANT_MM,
  }
}

/** Follows an edit of the draft. A material that the result shows keeps its name after its rows are gone. */
export function refreshOrderInput(order: CuttingOrder): void {
  order.draft = normalizeDraft(order.draft)
  const base = draftToInput(order.draft)
  const shownIds = new Set([
    ...order.boards.map(board => board.stock.materialId),
    ...(order.result?.unmet ?? []).map(part => part.materialId),
  ])
  order.input = {
    ...base,
    materials: mergeById(
      base.materials,
      order.resultInput?.materials ?? [],
      order.input.materials.filter(material => shownIds.has(material.id)),
      order.boards.map(boardMaterial),
    ),
  }
}

export function nameOrder(order: CuttingOrder, name: string): void {
  order.name = name
  order.namedPartIds = order.draft.parts.filter(row => !isBlankPartRow(row)).map(row => row.id)
}

/** Once the last of the parts that it was named for has gone, it is another order. */
function hasNamedPart({ draft, namedPartIds }: CuttingOrder): boolean {
  return draft.parts.some(row => !isBlankPartRow(row) && (namedPartIds?.includes(row.id) ?? true))
}

/** New boards of a known number. Like offcuts, a move to the warehouse takes them out of the table. */
export function isCountedStock(row: StockRow): row is StockRow & { quantity: number } {
  return row.lengthMm !== null && row.quantity !== null && row.quantity > 0
}

/** What the user has entered in the tables. Which tab holds the offcuts is not his to enter. */
function tableContent({ stocks, parts }: CuttingDraft): string {
  const filledStocks = stocks.filter(row => !isBlankStockRow(row))
  return JSON.stringify([
    filledStocks.map(row => ({ ...row, pristineDefault: undefined, warehouse: row.warehouse?.allocations })),
    parts.filter(row => !isBlankPartRow(row)),
  ])
}

/** Which rows share a material, whatever its id. */
function materialsKey({ stocks, parts }: CuttingInput): string {
  const rows = [...stocks, ...parts]
  return JSON.stringify(
    rows.map(({ id, materialId }) => [id, rows.findIndex(row => row.materialId === materialId)]),
  )
}

/** The result was calculated when material names were told apart by other rules. */
export function materialsChanged({ resultInput, resultDraft, draft }: CuttingOrder): boolean {
  return !!resultInput && materialsKey(draftToInput(resultDraft ?? draft)) !== materialsKey(resultInput)
}

/** An edit that was taken back leaves the result current. */
function isCalculated(order: CuttingOrder): boolean {
  const { draft, resultDraft, transferredAt } = order
  if (!resultDraft || materialsChanged(order)) return false
  const calculated = [resultDraft]
  if (transferredAt) {
    const stocks = resultDraft.stocks.filter(row => !row.warehouse && !isCountedStock(row))
    calculated.push({ ...resultDraft, stocks })
  }
  return calculated.some(tables => tableContent(tables) === tableContent(draft))
}

/** What follows every change of the tables. */
export function noteEdit(order: CuttingOrder): void {
  refreshOrderInput(order)
  if (!hasNamedPart(order)) {
    order.name = DEFAULT_ORDER_NAME
    delete order.namedPartIds
  }
  order.dirty = !isCalculated(order)
  order.updatedAt = new Date().toISOString()
}

export function applyResult(order: CuttingOrder, result: CuttingResult): void {
  order.calculationId = crypto.randomUUID()
  order.resultInput = draftToInput(order.draft)
  order.resultDraft = structuredClone(order.draft)
  delete order.transferredAt
  order.result = packForStorage(result, order.calculationId)
  order.boards = order.result.boards
  order.input = draftToInput(order.draft)
  order.dirty = false
  order.updatedAt = new Date().toISOString()
}
