/*
 * Runs tightPlans to its end for one board and 400 pieces of 1 to 400 mm, which add up to 80,200
 * mm, and looks for a plan among its steps.
 */
import { expect, test } from 'vitest'
import { expandPieces, resolveStocks } from '../small-order/greedy/pieces.ts'
import { buildMaterialModel } from '../small-order/material-model.ts'
import { boardOrder } from '../testing/orders.ts'
import { tightPlans } from './tight-start.ts'

test.each([
  ['no piece', 80_200, true],
  ['pieces but no board', 80_000, false],
])('the tight boards may leave %s to the planner', (_, lengthMm, isPlanned) => {
  const parts = Array.from({ length: 400 }, (__, index): [number, number] => [index + 1, 1])
  const input = boardOrder(parts, [{ lengthMm, quantity: 1 }])
  const steps = [...tightPlans(buildMaterialModel(expandPieces(input), resolveStocks(input)))]
  // On 80,000 mm the only board is used up with pieces left over, so each pass ends with undefined
  // steps alone.
  expect(steps.some(plan => plan !== undefined)).toBe(isPlanned)
})
