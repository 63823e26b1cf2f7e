import { toTenths } from '../order/lengths.ts'
import type { CuttingBin } from '../result/build-result.ts'

/**
 * The optimiser's one objective, smaller is better from the left: −pieces placed, new boards, their
 * length, boards, their length, −reusable remnants from the longest down (one a board), waste.
 */
export type ScoreVector = ArrayLike<number>

/** The places of a score. */
export const MINUS_PIECES = 0
export const NEW_BOARDS = 1
export const NEW_LENGTH = 2
export const BOARDS = 3
export const LENGTH = 4
export const FIRST_REMNANT = 5

export function scoreBins(bins: CuttingBin[]): number[] {
  let placed = 0
  let newBoards = 0
  let newLength = 0
  let total = 0
  let waste = 0
  const remnants: number[] = []
  for (const { stock, pieces, end } of bins) {
    const length = toTenths(stock.lengthMm)
    const kerf = toTenths(stock.kerfMm)
    const rest = length - end
    const finalCut = Math.min(rest, kerf)
    const remnant = rest - finalCut
    const reusable = remnant > 0 && remnant >= toTenths(stock.minRemnantMm)
    placed += pieces.length
    total += length
    if (stock.origin === 'new') {
      newBoards++
      newLength += length
    }
    remnants.push(reusable ? -remnant : 0)
    waste +=
      toTenths(stock.trimMm) + Math.max(0, pieces.length - 1) * kerf + finalCut + (reusable ? 0 : remnant)
  }
  remnants.sort((a, b) => a - b)
  return [-placed, newBoards, newLength, bins.length, total, ...remnants, waste]
}

export function compareVectors(a: ScoreVector, b: ScoreVector): number {
  const length = Math.min(a.length, b.length)
  for (let index = 0; index < length; index++) {
    const difference = a[index]! - b[index]!
    if (difference !== 0) return difference
  }
  return 0
}
