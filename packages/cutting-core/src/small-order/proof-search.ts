import { MaterialPlanner } from '../column-generation/material-planner.ts'
import type { MaterialShare } from '../column-generation/planned-boards.ts'
import { CompletionSearch } from './completion-search.ts'
import type { MaterialSearch } from './material-search.ts'
import { materialShare } from './material-share.ts'

/** Most orders are settled by then, without any planning. */
const STEPS_BEFORE_PLANNING = 200
const STEPS_IN_TURN = 50

/**
 * Proves the most pieces and the fewest new boards for them: the completion search tries one board after another,
 * while the planner looks at the order as a whole. Each uses the other's best plan.
 */
export class ProofSearch {
  readonly #search: MaterialSearch
  readonly #share: MaterialShare
  readonly #completion: CompletionSearch
  #planner: MaterialPlanner | undefined
  #steps = 0

  constructor(search: MaterialSearch) {
    this.#search = search
    this.#share = materialShare(search)
    this.#completion = new CompletionSearch(search, true)
  }

  step(): boolean {
    this.#steps++
    if (this.#steps === STEPS_BEFORE_PLANNING) this.#planner = this.#startPlanning()
    const isPlanning = Math.floor(this.#steps / STEPS_IN_TURN) % 2 === 0
    if (this.#planner && isPlanning && !this.#search.primaryProven) {
      this.#advance(this.#planner)
      return false
    }
    return this.#completion.step()
  }

  #startPlanning(): MaterialPlanner {
    const search = this.#search
    const { initialCounts, initialStock } = search.model
    const mostPieces = search.bounds.upperCount(initialCounts, initialStock)
    return new MaterialPlanner(search.model, mostPieces, this.#share.standing)
  }

  #advance(planner: MaterialPlanner): void {
    const known = planner.plan
    planner.step()
    this.#search.limitPieces(planner.mostPieces)
    this.#search.raiseBound(planner.leastNewBoards)
    if (planner.plan && planner.plan !== known) this.#share.offer(planner.plan)
  }
}
