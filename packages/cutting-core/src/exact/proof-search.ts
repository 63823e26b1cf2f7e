import { PatternPlanner, type PlannedBoards } from '../linear/pattern-planner.ts'
import { CompletionSearch } from './completion-search.ts'
import type { MaterialSearch } from './material-search.ts'
import { toBins } from './to-bins.ts'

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
    this.search.consider(toBins(this.search.model, planner.plan))
  }
}
