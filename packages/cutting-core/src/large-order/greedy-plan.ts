import type { CuttingInput } from '../order/input.ts'
import type { CuttingResult } from '../result/result.ts'
import { compareVectors } from '../search/score.ts'
import { GreedyPatterns } from './greedy-pattern.ts'
import { planToResult } from './plan-result.ts'
import { PlanScore } from './plan-score.ts'
import {
  buildPatternProblem,
  type PatternNumbers,
  type PatternProblem,
  type PlanEntry,
  patternNumbers,
} from './problem.ts'

const VARIANTS = 6

/**
 * Cuts one pattern after another, each on as many boards as pieces and stock allow. Offcuts go first; then
 * the variant prefers long boards (0, 1), short ones (2, 3) or full ones (4, 5), and odd variants lay the
 * smallest pieces first.
 */
export function greedyPlan(numbers: PatternNumbers, variant: number): PlanEntry[] {
  const { lengths, isNew } = numbers
  const left = numbers.initialCounts.slice()
  const available = numbers.initialStock.slice()
  const patterns = new GreedyPatterns(numbers, left, variant % 2 === 0)
  const byFill = variant >= 4
  const sign = variant < 2 ? -1 : 1
  const stocks = [...available.keys()].sort(
    (a, b) => isNew[a]! - isNew[b]! || (byFill ? 0 : sign * (lengths[a]! - lengths[b]!)) || a - b,
  )

  const candidates: ReturnType<GreedyPatterns['fillBoard']>[] = []
  const candidateOf = (stock: number) => {
    // A pattern changes only when pieces that it takes have run short.
    const known = candidates[stock]
    if (known?.counts.every(([group, pieces]) => left[group]! >= pieces)) return known
    const candidate = patterns.fillBoard(stock)
    candidates[stock] = candidate
    return candidate
  }
  const nextStock = (): number => {
    let chosen = -1
    for (const stock of stocks) {
      if (available[stock] === 0 || candidateOf(stock).counts.length === 0) continue
      if (!byFill) return stock
      if (chosen < 0) chosen = stock
      if (isNew[stock] !== isNew[chosen]) break
      if (candidateOf(stock).fill > candidateOf(chosen).fill) chosen = stock
    }
    return chosen
  }

  const plan: PlanEntry[] = []
  for (let stock = nextStock(); stock >= 0; stock = nextStock()) {
    const { counts } = candidateOf(stock)
    const copies = Math.min(
      available[stock]!,
      ...counts.map(([group, pieces]) => Math.floor(left[group]! / pieces)),
    )
    for (const [group, pieces] of counts) left[group]! -= copies * pieces
    available[stock]! -= copies
    plan.push({ stock, counts, copies })
  }
  return plan
}

/** The best greedy plan, the number of its variant from 1, and its score; 0 for the empty plan. */
export function bestVariant(numbers: PatternNumbers): {
  plan: PlanEntry[]
  variant: number
  score: number[]
} {
  let best = { plan: [] as PlanEntry[], variant: 0, score: new PlanScore(numbers).toVector() }
  for (let variant = 0; variant < VARIANTS; variant++) {
    const plan = greedyPlan(numbers, variant)
    const score = new PlanScore(numbers, plan).toVector()
    if (compareVectors(score, best.score) < 0) best = { plan, variant: variant + 1, score }
  }
  return best
}

function bestGreedyPlan(problem: PatternProblem): { best: CuttingResult; bestPlan: PlanEntry[] } {
  const { plan, variant } = bestVariant(patternNumbers(problem))
  return { best: planToResult(problem, plan, variant), bestPlan: plan }
}

/** The first answer to an order of more than 1000 pieces, before any search. */
export function quickPatternResult(input: CuttingInput, now: () => number): CuttingResult {
  const start = now()
  const { best } = bestGreedyPlan(buildPatternProblem(input))
  return { ...best, elapsedMs: now() - start }
}
