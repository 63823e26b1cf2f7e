import type { CuttingInput, CuttingMaterial, PartInput, StockInput } from './input.ts'
import {
  DEFAULT_KERF_MM,
  DEFAULT_MIN_REMNANT_MM,
  materialDisplayName,
  materialIdOf,
  namedMaterial,
} from './materials.ts'

export const MAX_TABLE_ROWS = 1000
export const MAX_ROW_PIECES = 1000
export const ROW_LIMIT_MESSAGE = 'В таблице допускается не более 1000 заполненных строк.'

/** Offcuts that the row takes from the calculator's warehouse. */
export interface StockRowWarehouse {
  allocations: { lotId: string; quantity: number }[]
  /** Absent on a row that reserves nothing, as in an opened saved calculation. */
  sessionId?: string
}

export interface StockRow {
  id: string
  material: string
  lengthMm: number | null
  /** 0, −1 and null all mean unlimited. */
  quantity: number | null
  kerfMm: number | null
  trimMm: number | null
  minRemnantMm: number | null
  warehouse?: StockRowWarehouse
  /** The row that clearing the table put in, until it is edited. */
  pristineDefault?: boolean
}

export interface PartRow {
  id: string
  lengthMm: number | null
  quantity: number | null
  material: string
  description: string
}

/** The tables and paste buffers as the user edits them. */
export interface CuttingDraft {
  stocks: StockRow[]
  parts: PartRow[]
  stockBuffer: string
  partBuffer: string
}

export function emptyStockRow(id: string = crypto.randomUUID()): StockRow {
  return { id, material: '', lengthMm: null, quantity: 0, kerfMm: null, trimMm: null, minRemnantMm: null }
}

export function emptyPartRow(id: string = crypto.randomUUID()): PartRow {
  return { id, lengthMm: null, quantity: null, material: '', description: '' }
}

function isUnlimited(quantity: number | null): boolean {
  return quantity === null || quantity === 0 || quantity === -1
}

export function isBlankStockRow(row: StockRow): boolean {
  return (
    !row.material.trim() &&
    row.lengthMm === null &&
    isUnlimited(row.quantity) &&
    row.kerfMm === null &&
    row.trimMm === null &&
    row.minRemnantMm === null
  )
}

export function isBlankPartRow(row: PartRow): boolean {
  return row.lengthMm === null && row.quantity === null && !row.material.trim() && !row.description.trim()
}

/** Leaves one empty row after the last started one, for the next entry. */
function normalizeRows<Row>(
  rows: Row[],
  isBlank: (row: Row) => boolean,
  isStarted: (row: Row) => boolean,
  emptyRow: () => Row,
): Row[] {
  const normalized = structuredClone(rows)
  while (normalized.length > 1 && isBlank(normalized.at(-1)!) && isBlank(normalized.at(-2)!)) normalized.pop()
  if (normalized.length === 0) normalized.push(emptyRow())
  if (normalized.length < MAX_TABLE_ROWS && isStarted(normalized.at(-1)!)) normalized.push(emptyRow())
  return normalized
}

export function normalizeStockRows(rows: StockRow[]): StockRow[] {
  return normalizeRows(
    rows,
    isBlankStockRow,
    row => row.material.trim() !== '' || row.lengthMm !== null,
    () => emptyStockRow(),
  )
}

export function normalizePartRows(rows: PartRow[]): PartRow[] {
  return normalizeRows(
    rows,
    isBlankPartRow,
    row => row.lengthMm !== null,
    () => emptyPartRow(),
  )
}

export function normalizeDraft<Draft extends CuttingDraft>(draft: Draft): Draft {
  const stocks = draft.stocks.map(row => ({ ...row, quantity: isUnlimited(row.quantity) ? 0 : row.quantity }))
  return {
    ...structuredClone(draft),
    stocks: normalizeStockRows(stocks),
    parts: normalizePartRows(draft.parts),
  }
}

export function assertRowLimit(rows: StockRow[], kind: 'stocks'): void
export function assertRowLimit(rows: PartRow[], kind: 'parts'): void
export function assertRowLimit(rows: StockRow[] | PartRow[], kind: 'stocks' | 'parts'): void {
  const blank =
    kind === 'stocks'
      ? (rows as StockRow[]).filter(isBlankStockRow).length
      : (rows as PartRow[]).filter(isBlankPartRow).length
  if (rows.length - blank > MAX_TABLE_ROWS) throw new Error(ROW_LIMIT_MESSAGE)
}

/** The order that the filled rows describe; unfinished rows are left out, values are not checked. */
export function draftToInput(draft: CuttingDraft): CuttingInput {
  const materials = new Map<string, CuttingMaterial>()
  const register = (name: string) => {
    const id = materialIdOf(name)
    if (!materials.has(id)) materials.set(id, namedMaterial(name))
    return id
  }
  const stocks: StockInput[] = []
  for (const row of draft.stocks) {
    if (row.lengthMm === null || !(row.lengthMm > 0)) continue
    stocks.push({
      id: row.id,
      label: materialDisplayName(row.material),
      materialId: register(row.material),
      lengthMm: row.lengthMm,
      quantity: isUnlimited(row.quantity) ? null : row.quantity,
      kerfMm: row.kerfMm ?? DEFAULT_KERF_MM,
      minRemnantMm: row.minRemnantMm ?? DEFAULT_MIN_REMNANT_MM,
      trimMm: row.trimMm ?? 0,
      origin: row.warehouse ? 'offcut' : 'new',
    })
  }
  const parts: PartInput[] = []
  for (const row of draft.parts) {
    if (row.lengthMm === null || !(row.lengthMm > 0)) continue
    if (row.quantity === null || !Number.isSafeInteger(row.quantity) || row.quantity <= 0) continue
    parts.push({
      id: row.id,
      label: row.description.trim() || 'Деталь',
      materialId: register(row.material),
      lengthMm: row.lengthMm,
      quantity: row.quantity,
    })
  }
  return { schemaVersion: 1, materials: [...materials.values()], stocks, parts }
}
