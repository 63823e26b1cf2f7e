import { materialIdOf } from '@marlox/cutting-core'
import { noteEdit } from '../model/order.ts'
import type { WarehousePosition, WarehouseState } from '../model/warehouse-records.ts'
import type { CuttingWorkspace } from '../model/workspace.ts'
import { assertSession, verifyWarehouse } from './consistency.ts'
import { totalQuantity, warehousePositions } from './positions.ts'

const HELD_ELSEWHERE = 'Заготовки заняты другой сессией.'

/** Takes pieces away, from the lots listed last; gives the ids of the stock rows that held them. */
function decrease(
  state: WarehouseState,
  session: string,
  position: WarehousePosition,
  pieces: number,
): string[] {
  const rowIds: string[] = []
  for (const allocation of position.allocations.toReversed()) {
    if (pieces === 0) break
    const taken = Math.min(pieces, allocation.quantity)
    pieces -= taken
    const lot = state.lots.find(({ id }) => id === allocation.lotId)!
    lot.quantity -= taken
    if (lot.sourceBoardRange) lot.sourceBoardRange.count = lot.quantity
    if (position.status === 'available') continue
    let held = taken
    for (const checkout of state.checkouts.filter(({ lotId }) => lotId === lot.id).reverse()) {
      if (held === 0) break
      if (checkout.sessionId !== session) throw new Error(HELD_ELSEWHERE)
      const released = Math.min(held, checkout.quantity)
      checkout.quantity -= released
      held -= released
      rowIds.push(checkout.rowId)
    }
  }
  return rowIds
}

/** Adds the pieces as a lot of their own; gives the id of the stock row that holds them, if one does. */
function increase(
  state: WarehouseState,
  session: string,
  position: WarehousePosition,
  pieces: number,
): string[] {
  const lotIds = position.allocations.map(allocation => allocation.lotId)
  const { material, lengthMm, kerfMm, trimMm, minRemnantMm } = state.lots.find(({ id }) => id === lotIds[0])!
  const lotId = crypto.randomUUID()
  state.lots.push({
    id: lotId,
    createdAt: new Date().toISOString(),
    material,
    materialId: materialIdOf(material),
    lengthMm,
    kerfMm,
    trimMm,
    minRemnantMm,
    quantity: pieces,
  })
  if (position.status === 'available') return []
  const holder = state.checkouts.find(checkout => lotIds.includes(checkout.lotId))
  if (holder?.sessionId !== session) throw new Error(HELD_ELSEWHERE)
  state.checkouts.push({
    id: crypto.randomUUID(),
    lotId,
    rowId: holder.rowId,
    sessionId: session,
    quantity: pieces,
  })
  return [holder.rowId]
}

/** Corrects a position of the warehouse screen, or with 0 deletes it. Stock rows that hold its pieces follow. */
export function changePositionQuantity(
  workspace: CuttingWorkspace,
  state: WarehouseState,
  session: string,
  shown: WarehousePosition,
  quantity: number,
): void {
  assertSession(workspace, session)
  if (!Number.isSafeInteger(quantity) || quantity < 0) {
    throw new Error('Количество должно быть целым числом не меньше нуля.')
  }
  const position = warehousePositions(state).find(({ key }) => key === shown.key)
  if (!position || JSON.stringify(position.allocations) !== JSON.stringify(shown.allocations)) {
    throw new Error('Позиция склада изменилась. Проверьте количество и повторите действие.')
  }
  if (position.quantity === quantity) return
  verifyWarehouse(workspace, state)

  const change = quantity < position.quantity ? decrease : increase
  const changedRows = new Set(change(state, session, position, Math.abs(quantity - position.quantity)))
  state.checkouts = state.checkouts.filter(checkout => checkout.quantity > 0)
  state.lots = state.lots.filter(lot => lot.quantity > 0)

  const { order } = workspace
  order.draft.stocks = order.draft.stocks.flatMap(row => {
    if (!changedRows.has(row.id)) return [row]
    const allocations = state.checkouts
      .filter(checkout => checkout.rowId === row.id)
      .map(({ lotId, quantity }) => ({ lotId, quantity }))
    if (allocations.length === 0) return []
    return [{ ...row, quantity: totalQuantity(allocations), warehouse: { allocations, sessionId: session } }]
  })
  const lotIds = new Set(position.allocations.map(allocation => allocation.lotId))
  const named = order.draft.stocks.some(row =>
    row.warehouse?.allocations.some(({ lotId }) => lotIds.has(lotId)),
  )
  if (changedRows.size > 0 || named) noteEdit(order)
}
