import { PatternPlanner, type PlannedBoards } from '../linear/pattern-planner.ts'
import type { CuttingBin } from '../result/build-result.ts'
import { CompletionSearch } from './completion-search.ts'
import type { MaterialSearch } from './material-search.ts'

/** Most orders are settled by then, without any planning. */
const stepsBeforePlanning = 200
const stepsInTurn = 50

/**
 * Proves the fewest new boards: the completion search tries one board after another, while the planner
 * looks at the order as a whole. Each uses the other's best plan.
 */
export class ProofSearch {
  private readonly search: MaterialSearch
  private readonly completion: CompletionSearch
  private planner: PatternPlanner | undefined
  private plan: PlannedBoards[] | undefined
  private steps = 0

  constructor(search: MaterialSearch) {
    this.search = search
    this.completion = new CompletionSearch(search, true)
  }

  step(): boolean {
    this.steps++
    if (this.steps === stepsBeforePlanning && this.search.fulfillmentProven) {
      this.planner = new PatternPlanner(this.search.model, () => this.search.newBoards)
    }
    if (this.planner && !this.search.primaryProven && Math.floor(this.steps / stepsInTurn) % 2 === 0) {
      if (this.planner.step()) this.planner = undefined
      else this.useFindings(this.planner)
      return false
    }
    return this.completion.step()
  }

  private useFindings(planner: PatternPlanner): void {
    this.search.raiseBound(planner.bound)
    if (!planner.plan || planner.plan === this.plan) return
    this.plan = planner.plan
    this.search.consider(plannedBins(this.search, planner.plan))
  }
}

function plannedBins({ model }: MaterialSearch, plan: PlannedBoards[]): CuttingBin[] {
  const { groups, sizes, stocks, trims, kerfs } = model
  const cursors = new Int32Array(groups.length)
  return plan.flatMap(({ row, counts, copies }) =>
    Array.from({ length: copies }, () => {
      const bin: CuttingBin = { stock: stocks[row]!, pieces: [], end: trims[row]! - kerfs[row]! }
      for (const [group, pieces] of counts) {
        bin.pieces.push(...groups[group]!.slice(cursors[group]!, cursors[group]! + pieces))
        bin.end += pieces * (sizes[group]! + kerfs[row]!)
        cursors[group]! += pieces
      }
      return bin
    }),
  )
}
