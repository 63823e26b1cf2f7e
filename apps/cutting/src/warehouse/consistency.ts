import { materialIdOf } from '@marlox/cutting-core'
import type { WarehouseState } from '../model/warehouse-records.ts'
import type { CuttingWorkspace } from '../model/workspace.ts'
import { lotBalances, totalQuantity } from './positions.ts'

export const TOO_FEW_PIECES = 'Недостаточно складских заготовок. Требуется пересчёт.'

export function assertSession(workspace: CuttingWorkspace, session: string): void {
  if (workspace.warehouseSession !== session) throw new Error('Склад открыт в другой вкладке.')
}

/** Returns to the warehouse the pieces whose row has left the stock table or no longer claims them. */
export function dropStaleCheckouts(workspace: CuttingWorkspace, state: WarehouseState): void {
  const links = new Map(workspace.order.draft.stocks.map(row => [row.id, row.warehouse]))
  state.checkouts = state.checkouts.filter(({ rowId, sessionId, lotId, quantity }) => {
    const link = links.get(rowId)
    return (
      link?.sessionId === sessionId &&
      link.allocations.some(allocation => allocation.lotId === lotId && allocation.quantity === quantity)
    )
  })
}

/** Fails unless every claimed row is backed, piece for piece, by lots and by checkouts of this session. */
export function verifyWarehouse(workspace: CuttingWorkspace, state: WarehouseState): void {
  if (lotBalances(state).some(balance => balance.available < 0)) throw new Error(TOO_FEW_PIECES)
  const session = workspace.warehouseSession
  const lots = new Map(state.lots.map(lot => [lot.id, lot]))
  const checkoutsByRow = Map.groupBy(state.checkouts, checkout => checkout.rowId)
  for (const row of workspace.order.draft.stocks) {
    if (!row.warehouse?.sessionId) continue
    if (row.warehouse.sessionId !== session) {
      throw new Error('Заготовки заняты другой сессией. Возьмите их со склада заново.')
    }
    for (const { lotId, quantity } of row.warehouse.allocations) {
      const lot = lots.get(lotId)
      const checkout = checkoutsByRow
        .get(row.id)
        ?.find(held => held.lotId === lotId && held.sessionId === session)
      const backed =
        lot &&
        checkout?.quantity === quantity &&
        lot.quantity >= quantity &&
        lot.materialId === materialIdOf(row.material) &&
        lot.lengthMm === row.lengthMm
      if (!backed) {
        throw new Error('Складская позиция изменилась. Возьмите заготовки заново и пересчитайте раскрой.')
      }
    }
    const taken = totalQuantity(row.warehouse.allocations)
    if (row.quantity !== taken || taken <= 0) {
      throw new Error('Количество складских заготовок не совпадает с взятым количеством.')
    }
  }
}
