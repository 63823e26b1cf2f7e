import { MaterialPlanner } from '../column-generation/material-planner.ts'
import type { MaterialShare } from '../column-generation/planned-boards.ts'
import { PatternSearch, type PlanRecord } from './pattern-search.ts'
import type { PatternNumbers } from './problem.ts'

interface PlannedMaterial {
  share: MaterialShare
  /** Made at the material's first turn: the tables of hundreds at once would hold up the first slice. */
  planner?: MaterialPlanner
}

const STEPS_IN_TURN = 50

/**
 * Proves the fewest new boards of a large order: the pattern search tries plans one by one, while each
 * material is planned as a whole.
 */
export class PlanProof {
  readonly #search: PatternSearch
  readonly #planners: PlannedMaterial[]
  #steps = 0
  #active: PlannedMaterial | undefined

  constructor(numbers: PatternNumbers, shares: MaterialShare[], best: PlanRecord) {
    this.#search = new PatternSearch(numbers, best, true)
    this.#planners = shares.map(share => ({ share }))
  }

  get capped(): boolean {
    return this.#search.capped
  }

  /** No plan places more pieces. */
  get mostPieces(): number {
    return this.#planners.reduce(
      (sum, { planner, share }) => sum + (planner?.mostPieces ?? share.numbers.total),
      0,
    )
  }

  /** No plan that places as many needs fewer new boards. */
  get leastNewBoards(): number {
    return this.#planners.reduce((sum, { planner }) => sum + (planner?.leastNewBoards ?? 0), 0)
  }

  step(): boolean {
    if (this.#steps++ % STEPS_IN_TURN === 0) this.#active = this.#nextPlanner()
    if (!this.#active) return this.#search.step()
    this.#advance(this.#active)
    return false
  }

  /** The materials that can still be improved or proven take turns with the search. */
  #nextPlanner(): PlannedMaterial | undefined {
    const planned = this.#planners[Math.floor(this.#steps / STEPS_IN_TURN) % (this.#planners.length + 1)]
    return !planned?.planner || planned.planner.canImprove ? planned : undefined
  }

  #advance(planned: PlannedMaterial): void {
    const { numbers, standing, offer } = planned.share
    planned.planner ??= new MaterialPlanner(numbers, numbers.total, standing)
    const { planner } = planned
    const known = planner.plan
    planner.step()
    if (planner.plan && planner.plan !== known) offer(planner.plan)
  }
}
