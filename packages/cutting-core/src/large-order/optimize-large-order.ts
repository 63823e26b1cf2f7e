/*
 * Improves a greedy plan in two stages: first a proof of the fewest new boards, then a refinement
 * of the whole score. The run object is both the record to which the searches offer their plans
 * and the driver that gives the current machine one slice at a time. A better plan arrives through
 * accept during a slice; after it, the driver updates the bounds and proof flags and decides
 * whether to change stage. The loop ends when everything is proven, a limit is reached or a capped
 * search gives up.
 */
import type { MaterialShare } from '../column-generation/planned-boards.ts'
import { replanning } from '../column-generation/replanning.ts'
import { type CuttingInput, pieceTotal } from '../order/input.ts'
import type { CuttingResult } from '../result/result.ts'
import type { SearchReport, SearchTermination } from '../result/search-report.ts'
import type { SearchOptions, SearchProgress } from '../search/records.ts'
import { PHASE_MS, RunControl, type SearchHost, type StepMachine } from '../search/run-control.ts'
import { compareVectors, MINUS_PIECES, NEW_BOARDS } from '../search/score.ts'
import { bestVariant } from './greedy-plan.ts'
import { patternLowerBounds } from './lower-bounds.ts'
import { type BestPlan, materialShares } from './material-shares.ts'
import { PairReoptimizer } from './pair-reoptimizer.ts'
import { PatternSearch } from './pattern-search.ts'
import { PlanProof } from './plan-proof.ts'
import { planToResult } from './plan-result.ts'
import { PlanScore } from './plan-score.ts'
import {
  buildPatternProblem,
  type PatternNumbers,
  type PatternProblem,
  type PlanEntry,
  patternNumbers,
} from './problem.ts'

/** A search whose end proves something, unless it was capped. */
interface ProvingMachine extends StepMachine {
  readonly capped: boolean
}

/** Plans the materials anew in turn, then pairs of boards, then searches the whole order. */
class Refinement implements ProvingMachine {
  readonly #replannings: StepMachine[]
  readonly #isStalled: () => boolean
  readonly #pairs: PairReoptimizer
  readonly #search: PatternSearch
  #pairsDone = false

  constructor(
    problem: PatternProblem,
    numbers: PatternNumbers,
    shares: MaterialShare[],
    best: BestPlan,
    isStalled: () => boolean,
  ) {
    this.#replannings = shares.map(replanning)
    this.#isStalled = isStalled
    this.#pairs = new PairReoptimizer(problem, numbers, best)
    this.#search = new PatternSearch(numbers, best, false)
  }

  get capped(): boolean {
    return this.#search.capped
  }

  step(): boolean {
    if (this.#pairsDone) return this.#search.step()
    const planner = this.#replannings.shift()
    if (!planner) this.#pairsDone = this.#pairs.step()
    else if (!this.#isStalled() && !planner.step()) this.#replannings.push(planner)
    // The end of a replanning or of the pairs proves nothing, so only the pattern search may
    // report an end.
    return false
  }
}

/** One run over an order of more than 1000 pieces; it is its own record of the best plan. */
class LargeOrderRun implements BestPlan {
  plan: PlanEntry[]
  score: number[]
  readonly #problem: PatternProblem
  readonly #numbers: PatternNumbers
  readonly #shares: MaterialShare[]
  readonly #options: SearchOptions
  readonly #control: RunControl
  readonly #allNew: boolean
  readonly #lengthBounds: { all: number; fresh: number }
  #result: CuttingResult
  /**
   * After the constructor the three proof flags only go from false to true.
   */
  #placesMost: boolean
  #newBoardsProven: boolean
  #allProven: boolean
  /** Present in the proof stage. */
  #proof: PlanProof | undefined
  #machine: ProvingMachine
  #provenBound = 0
  #stageStart: number
  #proofMs: number
  #proofTimedOut = false
  #lastImprovementMs = 0
  /**
   * Stands unless the loop in run breaks off before everything is proven.
   */
  #termination: SearchTermination = 'optimal'

  constructor(input: CuttingInput, options: SearchOptions, host: SearchHost) {
    this.#options = options
    this.#control = new RunControl(options, host)
    this.#problem = buildPatternProblem(input)
    this.#numbers = patternNumbers(this.#problem)
    // The run passes itself on before it has a plan or score, so the shares may read them only
    // when they are called later.
    this.#shares = materialShares(this.#problem, this.#numbers, this)
    this.#allNew = this.#numbers.isNew.every(flag => flag === 1)
    const { plan, score, variant } = bestVariant(this.#numbers)
    this.plan = plan
    this.score = score
    this.#result = planToResult(this.#problem, plan, variant)
    this.#lengthBounds = patternLowerBounds(this.#problem, this.#numbers, -score[MINUS_PIECES]!)
    // Needs the score set above, since the test asks whether all pieces are placed.
    this.#allProven = this.#isTrivial()
    this.#placesMost = this.#allProven || this.#placesAll
    // If the length bound is 4 and the greedy plan places everything on 4 new boards, no plan can
    // do better and the proof stage is left out.
    this.#newBoardsProven =
      this.#allProven || (this.#placesAll && this.#newBoards === this.#lengthBounds.fresh)
    this.#stageStart = this.#control.elapsedMs
    this.#proofMs = this.#newBoardsProven ? this.#stageStart : 0
    if (!this.#newBoardsProven) this.#proof = new PlanProof(this.#numbers, this.#shares, this)
    this.#machine = this.#proof ?? this.#refinement()
  }

  get #placesAll(): boolean {
    return -this.score[MINUS_PIECES]! === this.#numbers.total
  }

  get #newBoards(): number {
    return this.score[NEW_BOARDS]!
  }

  /** One row of stock and either one size of piece or one piece a board: there is only one sensible plan. */
  #isTrivial(): boolean {
    const { sizes, kerfs, capacities } = this.#numbers
    if (capacities.length !== 1) return false
    // Two pieces need one kerf between them: with a capacity of 6,000 and a kerf of 4, size 2,998
    // still fits twice, size 2,999 does not. Mixed pairs are covered, being at least as long as
    // two of the smaller piece.
    const onePieceEach = sizes.every(size => 2 * size + kerfs[0]! > capacities[0]!)
    // When stock runs short, which pieces to leave out is still open, so one piece a board settles
    // nothing then.
    return sizes.length === 1 || (this.#placesAll && onePieceEach)
  }

  accept(plan: PlanEntry[]): void {
    const score = new PlanScore(this.#numbers, plan).toVector()
    // A plan of equal score is refused too, so ties neither reset the stall clock nor reach the
    // caller as candidates.
    if (compareVectors(score, this.score) >= 0) return
    this.plan = plan
    this.score = score
    this.#result = planToResult(this.#problem, plan)
    this.#placesMost ||= this.#placesAll
    // Refinement measures its standstill from here.
    this.#lastImprovementMs = this.#control.elapsedMs
    this.#options.onCandidate?.(this.#current())
  }

  /**
   * An arrow function in a field keeps its object when run hands it over as a plain value.
   */
  readonly #current = (): CuttingResult => ({
    ...this.#result,
    quality: this.#allProven ? 'proven' : 'searched',
    stopped: this.#termination === 'stopped',
    elapsedMs: this.#control.elapsedMs,
    iterations: this.#control.iterations,
    search: this.#report(),
  })

  #report(): SearchReport {
    const now = this.#control.elapsedMs
    const { boardCount } = this.#result.summary
    const { all, fresh } = this.#lengthBounds
    // A finished proof may leave the last bound below the count it has proven, so the count itself
    // is used then.
    const leastNew = this.#newBoardsProven ? this.#newBoards : Math.max(fresh, this.#provenBound)
    // With new boards only, a bound on new boards also bounds all boards: 5 by length and 6 by
    // proof give 6. With offcuts in stock the two counts can differ, so the length bound stands
    // until everything is proven.
    const leastBoards = this.#allNew ? Math.max(all, leastNew) : this.#allProven ? boardCount : all
    return {
      fulfillmentProven: this.#placesMost,
      boardCountProven: this.#placesMost && boardCount === leastBoards,
      newBoardCountProven: this.#newBoardsProven,
      newBoardCount: this.#newBoards,
      lowerBoundNewBoards: leastNew,
      lowerBoundBoards: leastBoards,
      allCriteriaProven: this.#allProven,
      termination: this.#termination,
      proofTimedOut: this.#proofTimedOut,
      proofElapsedMs: this.#proof ? now : this.#proofMs,
      refinementElapsedMs: this.#proof ? 0 : now - this.#stageStart,
    }
  }

  #progress(): SearchProgress {
    const control = this.#control
    const { summary } = this.#result
    const { newBoardCount, lowerBoundNewBoards, lowerBoundBoards } = this.#report()
    const now = control.elapsedMs
    const proving = this.#proof !== undefined
    // An empty plan has no input length, so its utilization is given as 0 instead of dividing by
    // zero.
    return {
      elapsedMs: now,
      iterations: control.iterations,
      statesChecked: control.iterations,
      assigned: summary.partCount,
      total: pieceTotal(this.#problem.input),
      boardCount: summary.boardCount,
      bestBoardCount: summary.boardCount,
      bestNewBoardCount: newBoardCount,
      lowerBoundNewBoards,
      lowerBoundBoards,
      wasteMm: summary.wasteMm,
      utilizationPct: summary.inputLengthMm > 0 ? (100 * summary.partLengthMm) / summary.inputLengthMm : 0,
      stage: proving ? 'proof' : 'refinement',
      stageElapsedMs: now - this.#stageStart,
      stageLimitMs: proving ? control.proofBudgetMs : control.refinementBudgetMs,
      phase: proving ? 'fewer-boards' : 'board-repacking',
      phaseElapsedMs: (now - this.#stageStart) % PHASE_MS,
      phaseDurationMs: PHASE_MS,
      lastImprovementMs: this.#lastImprovementMs,
    }
  }

  #startRefinement(): void {
    this.#proof = undefined
    this.#proofMs = this.#control.elapsedMs
    // The proof stage is left either because the count is proven or because its time is up, so an
    // unproven count means the latter.
    this.#proofTimedOut = !this.#newBoardsProven
    this.#stageStart = this.#proofMs
    this.#machine = this.#refinement()
  }

  #refinement(): Refinement {
    // Both times are read at each call, so an improvement made during refinement puts off the
    // standstill.
    const isStalled = () => this.#control.isStalled(this.#stageStart, this.#lastImprovementMs)
    return new Refinement(this.#problem, this.#numbers, this.#shares, this, isStalled)
  }

  /** Works for one slice; false when the search has given up. */
  #work(): boolean {
    const proof = this.#proof
    const machine = this.#machine
    if (this.#control.runSlice(machine)) {
      // A capped search has not seen every case, so its end must not set any flag.
      if (machine.capped) return false
      this.#placesMost = true
      this.#newBoardsProven = true
      // The end of the proof settles only pieces and new boards; the end of the refinement settles
      // the whole score.
      this.#allProven = !proof
    }
    if (proof) {
      // Reaching the proof's upper limit on pieces shows that no plan places more. This comes
      // first because the two lines below depend on it.
      if (-this.score[MINUS_PIECES]! === proof.mostPieces) this.#placesMost = true
      // A bound on new boards counts only once the number of pieces is settled, since a plan with
      // more pieces wins even with more boards.
      if (this.#placesMost) this.#provenBound = Math.max(this.#lengthBounds.fresh, proof.leastNewBoards)
      if (this.#placesMost && this.#newBoards === this.#provenBound) this.#newBoardsProven = true
    }
    return true
  }

  async run(): Promise<CuttingResult> {
    const control = this.#control
    while (!this.#allProven) {
      const limit = control.limitReached
      // A limit on the whole run goes before a change of stage. Running out of proof time ends
      // only the proof, and refinement starts in the same turn.
      if (!limit && this.#proof && (this.#newBoardsProven || control.elapsedMs >= control.proofBudgetMs)) {
        this.#startRefinement()
      }
      // A standstill or a spent refinement budget can end the run only after the proof stage.
      const ending =
        limit ??
        (this.#proof ? undefined : control.refinementEnding(this.#stageStart, this.#lastImprovementMs))
      if (ending) {
        this.#termination = ending
        break
      }
      if (control.progressDue()) this.#options.onProgress?.(this.#progress())
      if (!this.#work()) {
        this.#termination = 'iteration-limit'
        break
      }
      // Gives the host a turn between slices, so that a long search does not hold the thread
      // throughout.
      await control.yieldTurn(this.#current)
    }
    return this.#current()
  }
}

/** Improves and proves the plan of an order of more than 1000 pieces. */
export async function optimizeLargeOrder(
  input: CuttingInput,
  options: SearchOptions,
  host: SearchHost,
): Promise<CuttingResult> {
  return new LargeOrderRun(input, options, host).run()
}
