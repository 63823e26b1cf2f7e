import { quickPatternResult } from './large-order/greedy-plan.ts'
import { optimizeLargeOrder } from './large-order/optimize-large-order.ts'
import { type CuttingInput, pieceTotal } from './order/input.ts'
import { packResult } from './result/packed-result.ts'
import type { CuttingResult } from './result/result.ts'
import type { SearchOptions } from './search/records.ts'
import type { SearchHost } from './search/run-control.ts'
import { quickResult } from './small-order/greedy/multi-start.ts'
import { optimizeCutting } from './small-order/optimize-cutting.ts'

export type { SearchHost }

/** Orders of more pieces are planned by patterns instead of piece by piece. */
const MOST_EXACT_PIECES = 1000

function isLarge(input: CuttingInput): boolean {
  return pieceTotal(input) > MOST_EXACT_PIECES
}

/** A good plan at once, packed; fails with the input's issues when it is unsound. */
export function quickPlan(input: CuttingInput, now: () => number): CuttingResult {
  return isLarge(input) ? quickPatternResult(input, now) : packResult(quickResult(input, now))
}

/** Searches for the best plan until it is proven or the options' limits end it. */
export function improvePlan(
  input: CuttingInput,
  options: SearchOptions,
  host: SearchHost,
): Promise<CuttingResult> {
  return isLarge(input) ? optimizeLargeOrder(input, options, host) : optimizeCutting(input, options, host)
}
