import { materialIdOf } from '@marlox/cutting-core'
import { expect, test } from 'vitest'
import { noteEdit } from '../model/order.ts'
import type { WarehouseLot, WarehouseState } from '../model/warehouse-records.ts'
import { type CuttingWorkspace, orderMaterials } from '../model/workspace.ts'
import { openSavedCalculation, saveCalculation } from '../store/saved-calculations.ts'
import { calculate, SESSION, workspaceOf } from '../testing/workspaces.ts'
import { prepareCalculationInput } from './calculation-input.ts'
import { changePositionQuantity } from './change-quantity.ts'
import { checkoutAvailableLots, claimWarehouseSession } from './checkout.ts'
import { verifyWarehouse } from './consistency.ts'
import { warehousePositions } from './positions.ts'
import { canTransfer, makeTransfer } from './transfer.ts'

function lot(id: string, lengthMm: number, quantity: number, more: Partial<WarehouseLot> = {}): WarehouseLot {
  const materialId = materialIdOf(more.material ?? '')
  return {
    id,
    createdAt: '',
    material: '',
    materialId,
    lengthMm,
    quantity,
    kerfMm: 3,
    trimMm: 0,
    minRemnantMm: 300,
    ...more,
  }
}

/** The workspace with all the lots taken into its stock table. */
function taking(lots: WarehouseLot[], workspace = workspaceOf('')) {
  const state: WarehouseState = { lots, checkouts: [] }
  checkoutAvailableLots(workspace, state, SESSION)
  return { workspace, state }
}

const positionsOf = (state: WarehouseState) =>
  warehousePositions(state).map(({ lengthMm, quantity, status }) => `${quantity} × ${lengthMm} ${status}`)
const rowsOf = ({ order }: CuttingWorkspace) =>
  order.input.stocks.map(stock => `${stock.quantity} × ${stock.lengthMm}`)

test('lots that are alike form one position, with their free and their held pieces apart', () => {
  const positions = warehousePositions({
    lots: [
      lot('a', 2000, 5, { material: 'Доска' }),
      lot('b', 2000, 1, { material: 'доска' }),
      lot('c', 2000, 7, { material: 'Доска', minRemnantMm: 500 }),
    ],
    checkouts: [{ id: '', lotId: 'a', quantity: 2, rowId: '', sessionId: SESSION }],
  })
  expect(positions.map(({ material, quantity, status }) => [material, quantity, status])).toEqual([
    ['Доска', 4, 'available'],
    ['Доска', 2, 'checkout'],
    ['Доска', 7, 'available'],
  ])
})

test('taking again adds only what has become free, and replaces the unclaimed rows of those lots', () => {
  const { workspace, state } = taking([lot('a', 2000, 2)], workspaceOf('3000 5'))
  workspace.order.draft.stocks[0]!.warehouse = {
    allocations: [
      { lotId: 'b', quantity: 4 },
      { lotId: 'gone', quantity: 1 },
    ],
  }
  state.lots.push(lot('b', 3000, 3))
  checkoutAvailableLots(workspace, state, SESSION)
  expect(rowsOf(workspace)).toEqual(['1 × 3000', '2 × 2000', '3 × 3000'])
  expect(canTransfer(workspace.order)).toBe(false)
})

test('a blank row stays under what is taken while the table has room for another', () => {
  const lots = Array.from({ length: 1000 }, (_, index) => lot(`${index}`, 1000 + index, 1))
  const rowsAfter = (count: number) => taking(lots.slice(0, count)).workspace.order.draft.stocks.length
  expect([rowsAfter(999), rowsAfter(1000)]).toEqual([1000, 1000])
})

test('a new session returns what the last one had taken, and the last one can do nothing more', () => {
  const { workspace, state } = taking([lot('a', 2000, 2)], workspaceOf('6000 0', '1000 1'))
  calculate(workspace)
  claimWarehouseSession(workspace, state, 'the next tab')
  expect([rowsOf(workspace), positionsOf(state), workspace.order.dirty]).toEqual([
    ['null × 6000'],
    ['2 × 2000 available'],
    true,
  ])
  expect(() => checkoutAvailableLots(workspace, state, SESSION)).toThrow('Склад открыт в другой вкладке.')
})

test.each([
  ['checkout', 8, ['8 × 2000 checkout', '4 × 2000 available'], ['8 × 2000']],
  ['checkout', 1, ['1 × 2000 checkout', '4 × 2000 available'], ['1 × 2000']],
  ['checkout', 0, ['4 × 2000 available'], []],
  ['available', 0, ['5 × 2000 checkout'], ['5 × 2000']],
])('the %s position set to %i leaves %j and the rows %j', (status, quantity, positions, rows) => {
  const { workspace, state } = taking([lot('a', 2000, 2), lot('b', 2000, 3)])
  state.lots.push(lot('c', 2000, 4))
  const shown = warehousePositions(state).find(position => position.status === status)!
  changePositionQuantity(workspace, state, SESSION, shown, quantity)
  verifyWarehouse(workspace, state)
  expect([positionsOf(state), rowsOf(workspace)]).toEqual([positions, rows])
  expect(() => changePositionQuantity(workspace, state, SESSION, shown, 2)).toThrow(
    'Позиция склада изменилась.',
  )
})

test('before a calculation a transfer moves the finite rows whole', () => {
  const { workspace, state } = taking([], workspaceOf('6000 10\n3000 0'))
  makeTransfer(workspace, state, SESSION)
  expect([positionsOf(state), rowsOf(workspace)]).toEqual([['10 × 6000 available'], ['null × 3000']])
})

test('after it, used offcuts are written off, and spare boards and remnants come in', () => {
  const sourceBoardRange = { baseId: 'old:1', count: 3 }
  const offcuts = lot('a', 2000, 3, { material: 'Брус', sourceBoardId: 'old:1/1', sourceBoardRange })
  const { workspace, state } = taking(
    [offcuts],
    workspaceOf('6000 10 Доска 4 20 500', '5000 4 Доска\n1900 2 Брус'),
  )
  const { order } = calculate(workspace)
  const transfer = makeTransfer(workspace, state, SESSION)

  expect(positionsOf(state)).toEqual(['1 × 2000 available', '6 × 6000 available', '4 × 976 available'])
  expect(state.lots).toMatchObject([
    { sourceBoardId: 'old:1/3', sourceBoardRange: { start: 2, count: 1 } },
    { material: 'Доска', kerfMm: 4, trimMm: 20, minRemnantMm: 500 },
    { material: 'Доска', kerfMm: 4, trimMm: 0, minRemnantMm: 500, sourceCalculationId: order.calculationId },
  ])
  expect(transfer.id).toBe(order.calculationId)
  expect(transfer.consumed).toEqual([
    { lotId: 'a', quantity: 2, sourceBoardId: 'old:1/1', sourceBoardRange: { baseId: 'old:1', count: 2 } },
  ])
  expect(canTransfer(order)).toBe(false)
})

test('an edit that was taken back leaves the result current also after its transfer, and once it is opened again', () => {
  const { workspace, state } = taking(
    [lot('a', 2000, 3)],
    workspaceOf('6000 10 Доска\n3000 0 Рейка', '5000 4 доска\n1900 2\n800 1 Рейка'),
  )
  saveCalculation(calculate(workspace), 'Стена')
  const materials = orderMaterials(workspace)
  makeTransfer(workspace, state, SESSION)
  const { transferredAt } = workspace.order
  const editAndTakeBack = () =>
    [5, 4].map(quantity => {
      workspace.order.draft.parts[0]!.quantity = quantity
      noteEdit(workspace.order)
      return workspace.order.dirty
    })
  expect(editAndTakeBack()).toEqual([true, false])
  expect(orderMaterials(workspace)).toEqual(materials)

  openSavedCalculation(workspace, workspace.activeSavedId!)
  workspace.order.transferredAt = transferredAt
  expect(editAndTakeBack()).toEqual([true, false])
  expect(canTransfer(workspace.order)).toBe(false)
})

test('the remnants of a stale result are not transferred', () => {
  const { workspace, state } = taking([], calculate(workspaceOf('6000 0', '5000 1')))
  workspace.order.draft.parts[0]!.quantity = 2
  noteEdit(workspace.order)
  expect(() => makeTransfer(workspace, state, SESSION)).toThrow('Для изменённых данных нужен пересчёт.')
})

test.each([
  [{ lengthMm: 2500 }, 'Складская позиция изменилась.'],
  [{ material: 'Дуб' }, 'Складская позиция изменилась.'],
  [{ quantity: 3 }, 'Количество складских заготовок не совпадает'],
])('a taken row cannot be changed to %j', (patch, message) => {
  const { workspace, state } = taking([lot('a', 2000, 2)])
  Object.assign(workspace.order.draft.stocks[0]!, patch)
  expect(() => verifyWarehouse(workspace, state)).toThrow(message)
})

test.each([
  ['6000 0', '', 'Добавьте хотя бы одну деталь с длиной и количеством.'],
  ['6000 0', '1000 1 Сталь', 'Отсутствуют заготовки для материала «Сталь».'],
  ['6000 0 Сталь', '1000 1', 'Отсутствуют заготовки для материала «По умолчанию».'],
  ['6000 0', '29 1', 'Длина выделенных деталей меньше допустимой.'],
])('the stock %j with the parts %j is not calculated', (stocks, parts, message) => {
  expect(() => prepareCalculationInput(workspaceOf(stocks, parts))).toThrow(message)
})
