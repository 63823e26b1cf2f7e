import { optimizeCutting } from './exact/optimize-cutting.ts'
import { quickResult } from './greedy/multi-start.ts'
import { type CuttingInput, pieceTotal } from './order/input.ts'
import { quickPatternResult } from './pattern/greedy-plan.ts'
import { optimizeLargeOrder } from './pattern/optimize-large-order.ts'
import { packResult } from './result/packed-result.ts'
import type { CuttingResult } from './result/result.ts'
import type { SearchOptions } from './search/records.ts'
import type { SearchHost } from './search/run-control.ts'

export type { SearchHost }

/** Orders of more pieces are planned by patterns instead of piece by piece. */
const mostExactPieces = 1000

function isLarge(input: CuttingInput): boolean {
  return pieceTotal(input) > mostExactPieces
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
