/*
 * Pools the pieces of two boards of a plan, searches for a better way to cut them, and repeats the
 * answer as often as the two occur together. Call step until it returns true: a call either picks
 * the next pair and sets up its search, or moves the running search on by one step. Results leave
 * only through the record's accept, as whole plans made of the new boards and the untouched rest.
 */
import { bestVariant } from './greedy-plan.ts'
import type { BestPlan } from './material-shares.ts'
import { PatternSearch } from './pattern-search.ts'
import { PlanScore } from './plan-score.ts'
import {
  type PatternNumbers,
  type PatternProblem,
  type PlanEntry,
  type ProblemPart,
  partOfProblem,
  planInWhole,
} from './problem.ts'

const MOST_PAIRS = 96
const MOST_PIECES = 100
const MOST_SIZES = 12
const STEPS_PER_PAIR = 2000

/** Improves a plan by planning two of its boards at a time anew, and each time as often as they occur. */
export class PairReoptimizer {
  readonly #problem: PatternProblem
  readonly #numbers: PatternNumbers
  readonly #record: BestPlan
  /** The best plan at the first step; all pairs are taken from it. */
  #plan: PlanEntry[] = []
  #first = 0
  /**
   * Below zero until the first pair is sought, which tells step to fetch the plan. Three entries
   * are paired as 0-0, 0-1, 0-2, 1-1, 1-2, 2-2.
   */
  #second = -1
  #pairs = 0
  #search: PatternSearch | undefined
  #steps = 0

  constructor(problem: PatternProblem, numbers: PatternNumbers, record: BestPlan) {
    this.#problem = problem
    this.#numbers = numbers
    this.#record = record
  }

  /** Takes up one pair or goes on with it; true when all pairs have been tried. */
  step(): boolean {
    if (this.#second < 0) this.#plan = this.#record.plan
    if (!this.#search) {
      if (!this.#nextPair()) return true
      this.#takeUp()
    } else if (this.#search.step() || ++this.#steps >= STEPS_PER_PAIR) {
      this.#search = undefined
    }
    return false
  }

  #nextPair(): boolean {
    const plan = this.#plan
    while (this.#pairs < MOST_PAIRS) {
      if (++this.#second >= plan.length) this.#second = ++this.#first
      if (this.#first >= plan.length) return false
      const a = plan[this.#first]!
      const b = plan[this.#second]!
      const { rowMaterials } = this.#numbers
      if (rowMaterials[a.stock] !== rowMaterials[b.stock]) continue
      if (a === b && a.copies < 2) continue
      this.#pairs++
      return true
    }
    return false
  }

  #takeUp(): void {
    const plan = this.#plan
    const numbers = this.#numbers
    const a = plan[this.#first]!
    const b = plan[this.#second]!
    // An entry paired with itself gives up two copies each time: 5 copies make 2 times and leave 1
    // in the rest. Copies of 5 and 3 make 3 times and leave 2 of the first.
    const times = a === b ? Math.floor(a.copies / 2) : Math.min(a.copies, b.copies)
    const counts = new Map<number, number>()
    let pieces = 0
    for (const [group, count] of [...a.counts, ...b.counts]) {
      counts.set(group, (counts.get(group) ?? 0) + count)
      pieces += count
    }
    // No search is started, so the next step goes on to the next pair.
    if (pieces > MOST_PIECES || counts.size > MOST_SIZES) return

    const rest = plan
      .map(entry => {
        const taken = (entry === a ? times : 0) + (entry === b ? times : 0)
        return { ...entry, copies: entry.copies - taken }
      })
      .filter(entry => entry.copies > 0)
    const boards = new Map<number, number>()
    for (const [stock, { quantity }] of this.#problem.stocks.entries()) {
      if (numbers.rowMaterials[stock] !== numbers.rowMaterials[a.stock]) continue
      const used = rest.reduce((sum, entry) => sum + (entry.stock === stock ? entry.copies : 0), 0)
      // Each board found is cut times over: with 7 in stock, 2 used by the rest and 3 times,
      // floor(5 / 3) = 1 is on offer.
      boards.set(stock, quantity === null ? Number.POSITIVE_INFINITY : Math.floor((quantity - used) / times))
    }
    this.#startSearch(partOfProblem(numbers, counts, boards), rest, times)
  }

  #startSearch(part: ProblemPart, rest: PlanEntry[], times: number): void {
    const { plan, score } = bestVariant(part.numbers)
    const record = {
      score,
      accept: (better: PlanEntry[]) => {
        // The search compares with this score at each new state, so it has to follow every
        // accepted plan.
        record.score = new PlanScore(part.numbers, better).toVector()
        this.#record.accept([...rest, ...planInWhole(part, better, times)])
      },
    }
    record.accept(plan)
    this.#search = new PatternSearch(part.numbers, record, false)
    this.#steps = 0
  }
}
