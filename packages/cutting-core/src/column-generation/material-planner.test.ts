/*
 * Checks MaterialPlanner against an exhaustive search on tiny random orders. Each plan the planner
 * finds is recounted from its patterns, checked against board lengths and stock, and fed back as
 * the best one known. At the end the bounds and the best plan are compared with the true optimum.
 */
import * as fc from 'fast-check'
import { expect, test } from 'vitest'
import { expandPieces, resolveStocks } from '../small-order/greedy/pieces.ts'
import { buildMaterialModel } from '../small-order/material-model.ts'
import { exhaustiveOptimum } from '../testing/exhaustive.ts'
import { tinyOrders } from '../testing/orders.ts'
import { MaterialPlanner } from './material-planner.ts'

test('no bound goes past the best plan, and no plan past what can be cut', async () => {
  await fc.assert(
    fc.property(tinyOrders, input => {
      const [material] = input.materials
      const own = {
        ...input,
        stocks: input.stocks.filter(stock => stock.materialId === material!.id),
        parts: input.parts.filter(part => part.materialId === material!.id),
      }
      const model = buildMaterialModel(expandPieces(own), resolveStocks(own))
      fc.pre(model.total > 0)
      const [placed, newBoards] = exhaustiveOptimum(own)
      const best = { pieces: 0, newBoards: 0, newLength: 0 }
      // The planner reads this same object through the callback, so each better plan assigned to
      // it below raises what the next steps must beat.
      const planner = new MaterialPlanner(model, model.total, () => best)
      let seen = planner.plan
      for (let step = 0; step < 1500; step++) {
        planner.step()
        // Plans are compared by identity, so a plan is checked once, when it replaces the last
        // one.
        if (planner.plan === seen) continue
        seen = planner.plan
        const found = { pieces: 0, newBoards: 0 }
        const left = model.initialStock.slice()
        for (const { row, counts, copies } of seen!) {
          let length = 0
          for (const [group, count] of counts) {
            length += count * (model.sizes[group]! + model.kerfs[row]!)
            found.pieces += count * copies
          }
          // Each piece is counted with a kerf, though the last needs none, hence the extra kerf on
          // the right: pieces of 40 and 50 with kerf 3 sum to 96 and fit a capacity of 93.
          expect(length).toBeLessThanOrEqual(model.capacities[row]! + model.kerfs[row]!)
          left[row]! -= copies
          if (model.isNew[row]) found.newBoards += copies
        }
        expect(Math.min(...left)).toBeGreaterThanOrEqual(0)
        const isBetter =
          found.pieces > best.pieces || (found.pieces === best.pieces && found.newBoards < best.newBoards)
        if (isBetter) Object.assign(best, found)
      }
      expect(planner.mostPieces).toBeGreaterThanOrEqual(-placed!)
      // The bound on new boards holds for plans with mostPieces pieces, so it is compared only
      // when that many were placed.
      if (best.pieces === planner.mostPieces) expect(planner.leastNewBoards).toBeLessThanOrEqual(newBoards!)
      expect(best.pieces).toBe(-placed!)
    }),
    { numRuns: 300 },
  )
})
