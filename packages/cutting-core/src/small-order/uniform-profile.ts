import { BOARDS, compareVectors, MINUS_PIECES, type ScoreVector } from '../search/score.ts'
import type { MaterialModel } from './material-model.ts'

/** The first row that has boards, when all such rows are alike but for their number; else −1. */
export function uniformRow(model: MaterialModel): number {
  const { initialStock, lengths, trims, kerfs, thresholds, hasWarehouse } = model
  const first = initialStock.findIndex(boards => boards > 0)
  if (hasWarehouse || first < 0) return -1
  for (let row = first + 1; row < initialStock.length; row++) {
    if (initialStock[row] === 0) continue
    for (const field of [lengths, trims, kerfs, thresholds]) if (field[row] !== field[first]) return -1
  }
  return first
}

/**
 * Pieces of one size on so many boards: going from the last board to the first, each takes the fewest
 * pieces that still let the others hold the rest, which makes the remnants as long as they can be.
 */
function idealScore(model: MaterialModel, row: number, placed: number, boards: number): number[] | undefined {
  const size = model.sizes[0]!
  const kerf = model.kerfs[row]!
  const capacity = model.capacities[row]!
  const length = model.lengths[row]!
  const perBoard = Math.floor((capacity + kerf) / (size + kerf))
  const remnants: number[] = []
  let left = placed
  let waste = 0
  for (let board = boards; board >= 1; board--) {
    const pieces = Math.max(1, left - (board - 1) * perBoard)
    if (pieces > perBoard || pieces > left) return undefined
    const cuts = (pieces - 1) * kerf
    const rest = capacity - pieces * size - cuts
    const finalCut = Math.min(kerf, rest)
    const remnant = rest - finalCut
    const reusable = remnant > 0 && remnant >= model.thresholds[row]!
    remnants.push(reusable ? -remnant : 0)
    waste += model.trims[row]! + cuts + finalCut + (reusable ? 0 : remnant)
    left -= pieces
  }
  if (left !== 0) return undefined
  return [-placed, boards, boards * length, boards, boards * length, ...remnants, waste]
}

/** Whether a plan with the fewest boards is plainly the best in every other respect too. */
export function uniformProfileProven(model: MaterialModel, score: ScoreVector): boolean {
  const placed = -score[MINUS_PIECES]!
  const boards = score[BOARDS]!
  if (boards === 0) return true
  const row = uniformRow(model)
  if (row < 0) return false
  const { sizes, initialCounts, capacities, kerfs, total } = model
  if (placed === total) {
    const smallest = sizes.at(-1)!
    const second = initialCounts.at(-1)! > 1 ? smallest : (sizes.at(-2) ?? Number.POSITIVE_INFINITY)
    if (smallest + second + kerfs[row]! > capacities[row]!) return true
  }
  if (sizes.length > 1) return false
  const ideal = idealScore(model, row, placed, boards)
  return ideal !== undefined && compareVectors(score, ideal) === 0
}
