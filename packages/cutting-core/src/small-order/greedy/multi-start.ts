/*
 * Packs one order greedily many times, with varying piece orders and strategy numbers, and keeps
 * the plan with the lowest score. `quickResult` checks the input, expands it into pieces and stock
 * rows, hands them to `multiStartGreedy` and builds the result. The shuffles run on fixed seeds,
 * so a repeated order meets the same runs in the same sequence.
 */
import type { CuttingInput, ResolvedStock } from '../../order/input.ts'
import { assertValidInput } from '../../order/validate-input.ts'
import { buildResult, type CuttingBin, type CuttingPiece } from '../../result/build-result.ts'
import type { CuttingResult } from '../../result/result.ts'
import { compareVectors, scoreBins } from '../../search/score.ts'
import { greedyPack } from './greedy-pack.ts'
import { expandPieces, resolveStocks } from './pieces.ts'

/** Fisher–Yates, driven by the linear congruential generator of Numerical Recipes. */
export function seededShuffle<Item>(items: Item[], seed: number): Item[] {
  const shuffled = [...items]
  let state = seed >>> 0
  for (let last = shuffled.length - 1; last > 0; last--) {
    // `Math.imul` keeps the exact low 32 bits, which a plain product could lose, and `>>> 0` keeps
    // the index from going negative. Seed 17 gives 1042201148, which modulo 2 picks position 0.
    state = (Math.imul(state, 1664525) + 1013904223) >>> 0
    const other = state % (last + 1)
    const item = shuffled[last]!
    shuffled[last] = shuffled[other]!
    shuffled[other] = item
  }
  return shuffled
}

const shuffleSeeds = Array.from({ length: 14 }, (_, index) => 17 + index)

/**
 * Has to equal the length of `runs`, 1 + 2 × 4 + 16, as it is reported as the iterations.
 */
const GREEDY_RUNS = 25

/** The best of the greedy runs over sorted, reversed and shuffled pieces; the earlier one on a tie. */
export function multiStartGreedy(pieces: CuttingPiece[], stocks: ResolvedStock[]): CuttingBin[] {
  const reversed = pieces.toReversed()
  const runs: [CuttingPiece[], number][] = [[pieces, 0]]
  for (const order of [pieces, reversed]) {
    // Each of these is 3 modulo 5, which opens longer rows first; modulo 4 they cover all three
    // open-board rules.
    for (const strategy of [3, 8, 13, 18]) runs.push([order, strategy])
  }
  const orders = [pieces, reversed, ...shuffleSeeds.map(seed => seededShuffle(pieces, seed))]
  orders.forEach((order, index) => {
    runs.push([order, index + 1])
  })

  let best: CuttingBin[] = []
  let bestScore: number[] | undefined
  for (const [order, strategy] of runs) {
    const bins = greedyPack(order, stocks, strategy)
    const score = scoreBins(bins)
    if (bestScore && compareVectors(score, bestScore) >= 0) continue
    best = bins
    bestScore = score
  }
  return best
}

/** The first answer to an order of up to 1000 pieces, before any search. */
export function quickResult(input: CuttingInput, now: () => number): CuttingResult {
  assertValidInput(input)
  const start = now()
  const bins = multiStartGreedy(expandPieces(input), resolveStocks(input))
  const elapsedMs = now() - start
  return buildResult(input, bins, { quality: 'searched', stopped: false, elapsedMs, iterations: GREEDY_RUNS })
}
