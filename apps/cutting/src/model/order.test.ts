/*
 * Checks how an order follows edits of its tables, and how short a part may be. Orders are built
 * from table text, one row to a line. The edits change the draft in place, so `noteEdit` has to be
 * called before `dirty` and the input mean anything.
 */
import { expect, test } from 'vitest'
import { calculate, SESSION, workspaceOf } from '../testing/workspaces.ts'
import { noteEdit } from './order.ts'
import { shortPartLimits } from './short-parts.ts'
import { orderMaterials } from './workspace.ts'

test('a material that the result shows keeps its name after its rows are deleted', () => {
  const workspace = calculate(workspaceOf('6000 0 Брус', '1000 2 брус'))
  Object.assign(workspace.order.draft, { stocks: [], parts: [] })
  noteEdit(workspace.order)
  expect(workspace.order.dirty).toBe(true)
  // A dirty order takes its names from `input` alone, so "Брус" is there only because
  // `refreshOrderInput` merged it back from the result.
  expect(orderMaterials(workspace).map(material => material.name)).toEqual(['Брус', 'По умолчанию'])
})

test('a result is stale while the tables differ from those it was calculated for, also by a row just begun', () => {
  const { order } = calculate(workspaceOf('6000 0', '1000 2'))
  // The edits build on each other: 5 differs from the calculated 1000, 1000 restores it, a
  // description makes the blank second row count, and clearing it restores the match.
  const edits: [number, string][] = [
    [5, ''],
    [1000, ''],
    [1000, 'Стойка'],
    [1000, ''],
  ]
  const stale = edits.map(([lengthMm, begun]) => {
    Object.assign(order.draft.parts[0]!, { lengthMm })
    order.draft.parts[1]!.description = begun
    noteEdit(order)
    return order.dirty
  })
  expect(stale).toEqual([true, false, true, false])
})

test('every result is a calculation of its own, not yet transferred', () => {
  const workspace = calculate(workspaceOf('6000 0', '4000 2\n5000 1'))
  const { order } = workspace
  const first = order.calculationId
  order.transferredAt = order.updatedAt
  calculate(workspace)
  expect(order.calculationId).not.toBe(first)
  // Three boards are cut, but the two with one 4000 mm part each are alike and share an entry.
  expect(order.boards.map(board => board.id)).toEqual([
    `${order.calculationId}:1`,
    `${order.calculationId}:2`,
  ])
  expect(order.transferredAt).toBeUndefined()
})

// 6000 mm is 60000 tenths, and a 200th of that is 300 tenths, or 30 mm. 60001 tenths give 300.005,
// rounded up to 301, hence 30.1.
test.each([
  ['6000 0', '29,9 1', [30]],
  ['6000 0', '30 1', []],
  ['3000 0\n6000,1 0', '30 1', [30.1]],
  ['6000 0 COCHA', '10 1 сосна', [30]],
  ['6000 0 Сосна', '10 1 Дуб', []],
  ['6000 0', '10 0', []],
])('with the stock %j the part %j must be at least %j long', (stocks, parts, limits) => {
  expect([...shortPartLimits(workspaceOf(stocks, parts).order.draft, SESSION).values()]).toEqual(limits)
})

test('a part whose length was typed is checked whatever its quantity, against the stock that this tab holds', () => {
  const { draft } = workspaceOf('2000 0\n4000 1\n6000 1\n8000 1', '5 0\n5 1').order
  draft.stocks[1]!.warehouse = { allocations: [], sessionId: SESSION }
  draft.stocks[2]!.warehouse = { allocations: [], sessionId: 'another tab' }
  draft.stocks[3]!.warehouse = { allocations: [] }
  const { id } = draft.parts[0]!
  // Only the 2000 and 4000 mm stocks count, and 40000 / 200 is 200 tenths, or 20 mm. The second
  // part is as short, but its id was not given.
  expect([...shortPartLimits(draft, SESSION, new Set([id]))]).toEqual([[id, 20]])
})
