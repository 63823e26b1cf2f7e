/*
 * Splits an order into one share for each material, so that a planner can work on a material
 * alone. A share carries the numbers of its part, reads how that material stands in the common
 * best plan, and merges an offered plan back into the whole. Rows of a share count within its
 * part, while the best plan uses the rows of the order, so every crossing translates between them.
 */
import type { MaterialShare } from '../column-generation/planned-boards.ts'
import { FIRST_REMNANT } from '../search/score.ts'
import type { PlanRecord } from './pattern-search.ts'
import { PlanScore } from './plan-score.ts'
import {
  type PatternNumbers,
  type PatternProblem,
  type PlanEntry,
  partOfProblem,
  planInWhole,
} from './problem.ts'

/** A record that also shows its plan. */
export interface BestPlan extends PlanRecord {
  readonly plan: PlanEntry[]
}

/** The materials that have pieces to cut. */
export function materialShares(
  problem: PatternProblem,
  numbers: PatternNumbers,
  best: BestPlan,
): MaterialShare[] {
  const { groupMaterials, rowMaterials, initialCounts, isNew, lengths } = numbers
  return [...new Set(groupMaterials)].flatMap(material => {
    const counts = new Map<number, number>()
    const boards = new Map<number, number>()
    for (const [group, count] of initialCounts.entries()) {
      if (groupMaterials[group] === material && count > 0) counts.set(group, count)
    }
    for (const [row, { quantity }] of problem.stocks.entries()) {
      if (rowMaterials[row] === material) boards.set(row, quantity ?? Number.POSITIVE_INFINITY)
    }
    if (counts.size === 0) return []
    const part = partOfProblem(numbers, counts, boards)
    return {
      numbers: part.numbers,
      // Goes through the best plan at each call, so a plan accepted from elsewhere counts at once.
      standing() {
        const standing = { pieces: 0, newBoards: 0, newLength: 0 }
        for (const { stock, counts, copies } of best.plan) {
          if (rowMaterials[stock] !== material) continue
          for (const [, pieces] of counts) standing.pieces += copies * pieces
          // Offcuts add pieces but no new boards.
          if (!isNew[stock]) continue
          standing.newBoards += copies
          standing.newLength += copies * lengths[stock]!
        }
        return standing
      },
      usage() {
        const own = best.plan.filter(({ stock }) => rowMaterials[stock] === material)
        const boards = new Int32Array(part.rows.length)
        // If the part has rows 2 and 5 of the order, a board of row 5 counts at index 1.
        for (const { stock, copies } of own) boards[part.rows.indexOf(stock)]! += copies
        // The score holds the remnant negated, as lower scores are better.
        return { boards, longestRemnant: -new PlanScore(numbers, own).toVector()[FIRST_REMNANT]! }
      },
      offer(plan) {
        const own = plan.map(({ row, counts, copies }) => ({ stock: row, counts, copies }))
        // The record compares whole plans, so the boards of the other materials go along
        // unchanged.
        const others = best.plan.filter(({ stock }) => rowMaterials[stock] !== material)
        best.accept([...others, ...planInWhole(part, own)])
      },
    }
  })
}
