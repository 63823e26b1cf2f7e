import { inWholeMillimetres, type PlanningProblem, withShortestPieces } from './board-profiles.ts'
import { MANY_SIZES, PatternPlanner } from './pattern-planner.ts'
import type { PlannedBoards, PlanStanding } from './planned-boards.ts'
import { tightPlans } from './tight-start.ts'

const STEPS_PER_SIZE = 1000
/** Among more sizes than this, tenths of a millimetre slow the planner down more than they save. */
const SIZES_TO_ROUND = 100
const ROUNDED_STEPS_PER_SIZE = 300

/**
 * Plans one material: first as many pieces as its boards can give, then on as few new boards as can be. The
 * shortest pieces are the easiest to place, so only their number is in question.
 */
export class MaterialPlanner {
  /** No plan places more pieces. */
  mostPieces: number
  /** No plan that places as many needs fewer new boards. */
  leastNewBoards = 0
  /** The last plan that was found. */
  plan: PlannedBoards[] | undefined
  readonly #problem: PlanningProblem
  readonly #best: () => PlanStanding
  #planner: PatternPlanner
  /** Goes first; dropped when it is done. */
  #headStart: Iterator<PlannedBoards[] | undefined> | undefined
  #target = 0
  /** More pieces than this have been tried in vain for now. */
  #hopeful: number
  #steps = 0
  #patience: number

  constructor(problem: PlanningProblem, mostPieces: number, best: () => PlanStanding) {
    this.#problem = problem
    this.#best = best
    this.mostPieces = mostPieces
    this.#hopeful = mostPieces
    this.#patience = STEPS_PER_SIZE * (problem.sizes.length + 20)
    this.#planner = this.#aim(mostPieces)
    this.#headStart = this.#quickPlans()
  }

  /** For an order of many sizes, plans that come sooner than the planner's; every step gives one or nothing. */
  *#quickPlans(): Generator<PlannedBoards[] | undefined> {
    const { mostPieces } = this
    const problem = this.#problem
    const sizes = problem.sizes.length
    const rounded = sizes > SIZES_TO_ROUND && inWholeMillimetres(problem)
    if (rounded) yield* this.#roundedPlans(rounded)
    if (sizes > MANY_SIZES) yield* tightPlans(withShortestPieces(problem, mostPieces))
  }

  *#roundedPlans(rounded: PlanningProblem): Generator<PlannedBoards[] | undefined> {
    const planner = new MaterialPlanner(rounded, this.mostPieces, this.#best)
    for (let step = 0; step < ROUNDED_STEPS_PER_SIZE * rounded.sizes.length && planner.canImprove; step++) {
      const known = planner.plan
      planner.step()
      yield planner.plan === known ? undefined : planner.plan
    }
  }

  /** Whether its bounds leave room for a better plan than the best one. */
  get canImprove(): boolean {
    const { pieces, newBoards } = this.#best()
    return pieces < this.mostPieces || (pieces === this.mostPieces && newBoards > this.leastNewBoards)
  }

  /** The number to try next: halfway between what is known to be possible and what is not. */
  #nextTarget(): number {
    const { pieces } = this.#best()
    if (this.#hopeful <= pieces && pieces < this.mostPieces) {
      this.#hopeful = this.mostPieces
      this.#patience *= 2
    }
    return Math.ceil((pieces + this.#hopeful) / 2)
  }

  #aim(target: number): PatternPlanner {
    this.#target = target
    this.#steps = 0
    return new PatternPlanner(withShortestPieces(this.#problem, target), 'boards', () => {
      const best = this.#best()
      return best.pieces < target ? { ...best, newBoards: Number.POSITIVE_INFINITY } : best
    })
  }

  /** Does one small part of the work; there is always more to try. */
  step(): void {
    if (this.#headStart) {
      const { done, value } = this.#headStart.next()
      if (value) this.plan = value
      if (!done) return
      this.#headStart = undefined
    }
    if (this.#target < this.mostPieces && this.#best().pieces >= this.#target)
      this.#planner = this.#aim(this.#nextTarget())
    const planner = this.#planner
    const target = this.#target
    const lacksBoards = planner.step()
    if (planner.bound === Number.POSITIVE_INFINITY && target <= this.mostPieces) {
      this.mostPieces = target - 1
      this.leastNewBoards = 0
    } else if (target === this.mostPieces) {
      this.leastNewBoards = planner.bound
    }
    if (planner.plan) this.plan = planner.plan
    if (lacksBoards || (++this.#steps > this.#patience && this.#best().pieces < target)) {
      this.#hopeful = target - 1
      this.#planner = this.#aim(this.#nextTarget())
    }
  }
}
