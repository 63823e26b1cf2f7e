/*
 * Checks the planner against exhaustive search on tiny random orders, one material at a time. The
 * planner's bound may not exceed the true fewest new boards, its plan may not use fewer, and every
 * planned board must fit its row.
 */
import * as fc from 'fast-check'
import { expect, test } from 'vitest'
import { buildMaterialModel } from '../exact/material-model.ts'
import { expandPieces, resolveStocks } from '../greedy/pieces.ts'
import { exhaustiveOptimum } from '../testing/exhaustive.ts'
import { tinyOrders } from '../testing/orders.ts'
import { PatternPlanner } from './pattern-planner.ts'

test('no bound is above the best plan, and no plan below it', async () => {
  await fc.assert(
    fc.property(tinyOrders, input => {
      const [material] = input.materials
      const own = {
        ...input,
        stocks: input.stocks.filter(stock => stock.materialId === material!.id),
        parts: input.parts.filter(part => part.materialId === material!.id),
      }
      const model = buildMaterialModel(expandPieces(own), resolveStocks(own))
      const [pieces, newBoards] = exhaustiveOptimum(own)
      // Bound and plan both assume that every piece is placed, so orders whose optimum leaves some
      // out are skipped.
      fc.pre(-pieces! === model.total && model.total > 0)
      const planner = new PatternPlanner(model, () => Number.POSITIVE_INFINITY)
      // The steps may end before any plan exists; the bound starts at 0, so it can be checked
      // regardless.
      for (let step = 0; step < 500; step++) planner.step()
      expect(planner.bound).toBeLessThanOrEqual(newBoards!)
      for (const { row, counts } of planner.plan ?? []) {
        const kerf = model.kerfs[row]!
        const length = counts.reduce((sum, [group, count]) => sum + count * (model.sizes[group]! + kerf), 0)
        // Each piece brings a kerf, but the last needs none: two of 49 with kerf 2 count 102 and
        // fit a capacity of 100.
        expect(length).toBeLessThanOrEqual(model.capacities[row]! + kerf)
      }
      const planned = (planner.plan ?? []).filter(({ row }) => model.isNew[row])
      const boards = planned.reduce((sum, { copies }) => sum + copies, 0)
      if (planner.plan) expect(boards).toBeGreaterThanOrEqual(newBoards!)
    }),
    { numRuns: 400 },
  )
})
