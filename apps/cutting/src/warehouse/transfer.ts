import {
  boardCopies,
  type CuttingBoard,
  DEFAULT_KERF_MM,
  DEFAULT_MIN_REMNANT_MM,
  materialIdOf,
  normalizeStockRows,
  physicalBoardId,
  type StockRow,
} from '@marlox/cutting-core'
import { type CuttingOrder, isCountedStock, refreshOrderInput } from '../model/order.ts'
import { isLength } from '../model/short-parts.ts'
import type {
  WarehouseAllocation,
  WarehouseConsumption,
  WarehouseLot,
  WarehouseState,
  WarehouseTransfer,
} from '../model/warehouse-records.ts'
import type { CuttingWorkspace } from '../model/workspace.ts'
import { assertSession, TOO_FEW_PIECES, verifyWarehouse } from './consistency.ts'

type IncomingLot = Omit<WarehouseLot, 'id' | 'createdAt' | 'materialId'>

const leavesRemnant = (board: CuttingBoard) => board.reusable && board.remnantMm > 0

export function canTransfer(order: CuttingOrder): boolean {
  const { stocks } = order.draft
  if (order.result && (order.dirty || order.transferredAt)) return false
  if (stocks.some(row => row.warehouse && !row.warehouse.sessionId)) return false
  return (
    order.boards.some(leavesRemnant) || stocks.some(row => isLength(row.lengthMm) && (row.quantity ?? 0) > 0)
  )
}

/** Takes the first pieces off a lot; the record tells which boards they were left from. */
function consume(lot: WarehouseLot, quantity: number): WarehouseConsumption {
  const { sourceCalculationId, sourceBoardId, sourceBoardRange: range } = lot
  const consumption = {
    lotId: lot.id,
    quantity,
    ...(sourceCalculationId && { sourceCalculationId }),
    ...(sourceBoardId && { sourceBoardId }),
    ...(range && { sourceBoardRange: { ...range, count: quantity } }),
  }
  if (range) {
    range.start = (range.start ?? 0) + quantity
    range.count -= quantity
    lot.sourceBoardId = range.ids?.[range.start] ?? `${range.baseId}/${range.start + 1}`
  }
  lot.quantity -= quantity
  return consumption
}

function writeOff(
  state: WarehouseState,
  allocations: WarehouseAllocation[],
  pieces: number,
): WarehouseConsumption[] {
  const consumed: WarehouseConsumption[] = []
  for (const { lotId, quantity } of allocations) {
    const taken = Math.min(pieces, quantity)
    if (taken > 0) consumed.push(consume(state.lots.find(lot => lot.id === lotId)!, taken))
    pieces -= taken
  }
  if (pieces > 0) throw new Error(TOO_FEW_PIECES)
  return consumed
}

/** The new boards of a finite row that the result did not cut. */
function leftoverLot(row: StockRow, quantity: number, used: number): IncomingLot {
  const { material, lengthMm } = row
  const kerfMm = row.kerfMm ?? DEFAULT_KERF_MM
  const trimMm = row.trimMm ?? 0
  const minRemnantMm = row.minRemnantMm ?? DEFAULT_MIN_REMNANT_MM
  const sound =
    Number.isSafeInteger(quantity) &&
    quantity >= used &&
    isLength(lengthMm) &&
    [kerfMm, trimMm, minRemnantMm].every(size => Number.isFinite(size) && size >= 0) &&
    trimMm < lengthMm
  if (!sound) throw new Error('Исправьте параметры заготовок перед переносом на склад.')
  return { material, lengthMm, quantity: quantity - used, kerfMm, trimMm, minRemnantMm }
}

function remnantLot(order: CuttingOrder, board: CuttingBoard): IncomingLot {
  const quantity = boardCopies(board)
  const ids = board.physicalIds
  return {
    material: order.draft.stocks.find(row => row.id === board.stock.id)?.material ?? '',
    lengthMm: board.remnantMm,
    quantity,
    kerfMm: board.stock.kerfMm,
    trimMm: 0,
    minRemnantMm: board.stock.minRemnantMm,
    sourceCalculationId: order.calculationId,
    sourceBoardId: physicalBoardId(board, 0),
    ...(quantity > 1 && { sourceBoardRange: { baseId: board.id, count: quantity, ...(ids && { ids }) } }),
  }
}

/**
 * Writes off the warehouse pieces that the result used and hands the others back; what is left of finite new
 * stock and the reusable remnants become lots. Without a result nothing counts as used.
 */
export function makeTransfer(
  workspace: CuttingWorkspace,
  state: WarehouseState,
  session: string,
): WarehouseTransfer {
  assertSession(workspace, session)
  const { order } = workspace
  if (!canTransfer(order)) {
    throw new Error(
      'Нет доступных заготовок или остатков для переноса. Для изменённых данных нужен пересчёт.',
    )
  }
  verifyWarehouse(workspace, state)

  const boardsByRow = Map.groupBy(order.boards, board => board.stock.id)
  const consumed: WarehouseConsumption[] = []
  const incoming: IncomingLot[] = []
  const staying: StockRow[] = []
  for (const row of order.draft.stocks) {
    const used = (boardsByRow.get(row.id) ?? []).reduce((count, board) => count + boardCopies(board), 0)
    if (row.warehouse) consumed.push(...writeOff(state, row.warehouse.allocations, used))
    else if (isCountedStock(row)) incoming.push(leftoverLot(row, row.quantity, used))
    else staying.push(row)
  }
  incoming.push(...order.boards.filter(leavesRemnant).map(board => remnantLot(order, board)))

  const createdAt = new Date().toISOString()
  const received = incoming
    .filter(lot => lot.quantity > 0)
    .map(lot => ({ id: crypto.randomUUID(), createdAt, materialId: materialIdOf(lot.material), ...lot }))
  state.lots = [...state.lots.filter(lot => lot.quantity > 0), ...received]
  state.checkouts = state.checkouts.filter(checkout => checkout.sessionId !== session)
  order.draft.stocks = normalizeStockRows(staying)
  if (order.result) order.transferredAt = createdAt
  else refreshOrderInput(order)
  order.updatedAt = createdAt

  const calculationId = order.result && order.calculationId
  return {
    id: calculationId ?? crypto.randomUUID(),
    ...(calculationId && { calculationId }),
    createdAt,
    consumed,
    receivedLotIds: received.map(lot => lot.id),
  }
}
