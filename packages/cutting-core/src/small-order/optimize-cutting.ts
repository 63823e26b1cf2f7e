/*
 * Runs one search per material and joins their best plans into a single result. A greedy plan for
 * the whole order is split by material, and each share starts a MaterialSearch that keeps the best
 * plan and its proofs. The run loop gives one material a slice of work per turn and then yields.
 * In the proof stage an exact search works towards the fewest new boards. Once that is proven for
 * every material or the proof budget is spent, the work list is rebuilt for refinement, where
 * replanning, board exchanges and a completion search all improve the same MaterialSearch.
 */
import { replanning } from '../column-generation/replanning.ts'
import { type CuttingInput, pieceTotal } from '../order/input.ts'
import { assertValidInput } from '../order/validate-input.ts'
import { buildResult, type CuttingBin } from '../result/build-result.ts'
import { newBoardCount } from '../result/compare-results.ts'
import type { CuttingResult } from '../result/result.ts'
import type { SearchReport, SearchTermination } from '../result/search-report.ts'
import type { SearchOptions, SearchPhase, SearchProgress, SearchStage } from '../search/records.ts'
import { PHASE_MS, RunControl, type SearchHost, type StepMachine } from '../search/run-control.ts'
import { compareVectors, scoreBins } from '../search/score.ts'
import { BoardExchanges } from './board-exchanges.ts'
import { CompletionSearch } from './completion-search.ts'
import { multiStartGreedy } from './greedy/multi-start.ts'
import { expandPieces, resolveStocks } from './greedy/pieces.ts'
import { MaterialSearch } from './material-search.ts'
import { materialShare } from './material-share.ts'
import { ProofSearch } from './proof-search.ts'

/**
 * The machines that work on one material in the current stage. They share one search, so the list
 * can be replaced between stages without losing a plan or a proof.
 */
interface MaterialWork {
  search: MaterialSearch
  exact: StepMachine
  exactDone: boolean
  /** Goes before the exchanges; dropped when it is done. */
  replanning?: StepMachine
  exchanges?: BoardExchanges
  exchangesDone: boolean
}

/** One run over all materials of an order: first the fewest new boards, then everything after that. */
class ExactRun {
  readonly #input: CuttingInput
  readonly #options: SearchOptions
  readonly #control: RunControl
  readonly #searches: MaterialSearch[]
  readonly #total: number
  readonly #hasOffcuts: boolean
  #work: MaterialWork[]
  #turn = 0
  #stage: SearchStage = 'proof'
  #stageStart = 0
  #proofMs = 0
  #proofTimedOut = false
  #phase: SearchPhase = 'prove-optimal'
  #phaseStart = 0
  #exchanging = false
  #modeStart = 0
  #termination: SearchTermination = 'stopped'
  #stopped = false
  #bestScore: number[]
  #lastImprovementMs = 0
  /**
   * The arrays that #planResult was built from, compared by identity: consider puts a new array in
   * place whenever it accepts a plan.
   */
  #plans: CuttingBin[][] = []
  #planResult: CuttingResult | undefined

  constructor(input: CuttingInput, options: SearchOptions, host: SearchHost) {
    this.#input = input
    this.#options = options
    this.#control = new RunControl(options, host)
    const stocks = resolveStocks(input)
    const pieces = expandPieces(input)
    const plan = multiStartGreedy(pieces, stocks)
    this.#searches = input.materials.map(
      ({ id }) =>
        new MaterialSearch(
          pieces.filter(piece => piece.input.materialId === id),
          stocks.filter(stock => stock.materialId === id),
          plan.filter(bin => bin.stock.materialId === id),
        ),
    )
    this.#total = pieceTotal(input)
    this.#hasOffcuts = stocks.some(stock => stock.origin !== 'new')
    this.#bestScore = scoreBins(plan)
    // The proof stage has no exchanges, so exchangesDone starts as true and each turn falls
    // through to the exact search.
    this.#work = this.#searches.map(search => ({
      search,
      exact: new ProofSearch(search),
      exactDone: search.primaryProven,
      exchangesDone: true,
    }))
  }

  /**
   * True for an order without materials as well, so #ending stops the run before #work is indexed.
   */
  #every(claim: (search: MaterialSearch) => boolean): boolean {
    return this.#searches.every(claim)
  }

  /**
   * Bounds may be added up because no board is shared between materials: least counts of 2 and 3
   * make 5 for the order.
   */
  #sum(value: (search: MaterialSearch) => number): number {
    return this.#searches.reduce((total, search) => total + value(search), 0)
  }

  /** The materials' best plans as one result; laid out anew only when one of them has changed. */
  #plan(): CuttingResult {
    if (!this.#planResult || this.#searches.some((search, index) => search.best !== this.#plans[index])) {
      this.#plans = this.#searches.map(search => search.best)
      const run = { quality: 'searched', stopped: false, elapsedMs: 0, iterations: 0 } as const
      this.#planResult = buildResult(this.#input, this.#plans.flat(), run)
    }
    return this.#planResult
  }

  /**
   * An arrow function keeps its this when it is passed to yieldTurn. The cached plan carries fixed
   * run values, so the live ones must come after the spread.
   */
  readonly #current = (): CuttingResult => {
    const proven = this.#every(search => search.allProven)
    return {
      ...this.#plan(),
      quality: proven ? 'proven' : 'searched',
      stopped: this.#stopped,
      elapsedMs: this.#control.elapsedMs,
      iterations: this.#control.iterations,
      search: this.#report(proven),
    }
  }

  /**
   * The two stage times add up to the elapsed time: with the proof stage ended at 4000 ms and the
   * clock at 6500, they are 4000 and 2500.
   */
  #report(allCriteriaProven: boolean): SearchReport {
    const now = this.#control.elapsedMs
    const proving = this.#stage === 'proof'
    return {
      fulfillmentProven: this.#every(search => search.fulfillmentProven),
      boardCountProven: this.#every(search => search.boardCountProven),
      newBoardCountProven: this.#every(search => search.newBoardCountProven),
      newBoardCount: newBoardCount(this.#plan()),
      lowerBoundNewBoards: this.#sum(search => search.lowerBoundNewBoards),
      lowerBoundBoards: this.#sum(search => search.lowerBound),
      allCriteriaProven,
      termination: this.#termination,
      proofTimedOut: this.#proofTimedOut,
      proofElapsedMs: proving ? now : this.#proofMs,
      refinementElapsedMs: proving ? 0 : now - this.#stageStart,
    }
  }

  /**
   * A phase that outlasts PHASE_MS starts its shown time over through the remainder. Without
   * boards the utilization is 0 instead of the NaN of 0 / 0.
   */
  #progress(): SearchProgress {
    const { summary } = this.#plan()
    const control = this.#control
    const now = control.elapsedMs
    return {
      elapsedMs: now,
      iterations: control.iterations,
      statesChecked: control.iterations,
      assigned: summary.partCount,
      total: this.#total,
      boardCount: summary.boardCount,
      bestBoardCount: summary.boardCount,
      ...(this.#hasOffcuts && {
        bestNewBoardCount: newBoardCount(this.#plan()),
        lowerBoundNewBoards: this.#sum(search => search.lowerBoundNewBoards),
      }),
      lowerBoundBoards: this.#sum(search => search.lowerBound),
      wasteMm: summary.wasteMm,
      utilizationPct: summary.boardCount > 0 ? (summary.partLengthMm / summary.inputLengthMm) * 100 : 0,
      stage: this.#stage,
      stageElapsedMs: now - this.#stageStart,
      stageLimitMs: this.#stage === 'proof' ? control.proofBudgetMs : control.refinementBudgetMs,
      phase: this.#phase,
      phaseElapsedMs: (now - this.#phaseStart) % PHASE_MS,
      phaseDurationMs: PHASE_MS,
      lastImprovementMs: this.#lastImprovementMs,
    }
  }

  #tell(forced = false): void {
    // This check has to come before the progress call: #progress refreshes #plans through #plan,
    // and the change would then go unnoticed.
    if (this.#searches.some((search, index) => search.best !== this.#plans[index])) {
      const score = scoreBins(this.#searches.flatMap(search => search.best))
      // A gain in one material is weighed by the score of the whole order, so onCandidate is
      // called only for a strictly better total.
      if (compareVectors(score, this.#bestScore) < 0) {
        this.#bestScore = score
        this.#lastImprovementMs = this.#control.elapsedMs
        this.#options.onCandidate?.(this.#current())
      }
    }
    if (this.#control.progressDue(forced)) this.#options.onProgress?.(this.#progress())
  }

  #enterPhase(phase: SearchPhase): void {
    if (phase === this.#phase) return
    this.#phase = phase
    this.#phaseStart = this.#control.elapsedMs
  }

  async #startRefinement(): Promise<void> {
    const now = this.#control.elapsedMs
    this.#proofMs = now
    // Settled here once, since refinement may still prove a material after its proof stage ran out
    // of time.
    this.#proofTimedOut = !this.#every(search => search.primaryProven)
    this.#stage = 'refinement'
    this.#stageStart = now
    // Here exactDone asks for allProven rather than primaryProven, so a material whose fewest new
    // boards are proven still gets work on the other criteria.
    this.#work = this.#searches.map(search => ({
      search,
      exact: new CompletionSearch(search, false),
      exactDone: search.allProven,
      replanning: replanning(materialShare(search)),
      exchanges: new BoardExchanges(search),
      exchangesDone: false,
    }))
    this.#turn = 0
    this.#exchanging = true
    this.#modeStart = now
    this.#enterPhase('board-repacking')
    this.#tell(true)
    await this.#control.yieldTurn(this.#current)
  }

  /** Why the search ends now, if it does. */
  #ending(): SearchTermination | undefined {
    const control = this.#control
    // Tested before the limits, so a run that proves everything in its last slice ends as optimal
    // and not as out of time.
    if (this.#every(search => search.allProven)) return 'optimal'
    const limit = control.limitReached
    if (limit || this.#stage === 'proof') return limit
    return control.refinementEnding(this.#stageStart, this.#lastImprovementMs)
  }

  /**
   * The budget is compared with the time of the whole run, which works because the proof stage
   * starts at 0.
   */
  #proofIsOver(): boolean {
    if (this.#stage !== 'proof') return false
    return (
      this.#every(search => search.primaryProven) || this.#control.elapsedMs >= this.#control.proofBudgetMs
    )
  }

  /**
   * Spends one turn on one material: replanning first, then the exchanges while their mode is on,
   * else the exact search. A material whose exact search is done sits the turn out when the
   * exchanges are not on.
   */
  #workOnNextMaterial(): void {
    const control = this.#control
    const entry = this.#work[this.#turn]!
    const { search } = entry
    // A proof can come from a bound or from another machine's plan, so both are closed here even
    // if neither has reported its own end.
    if (search.allProven || (this.#stage === 'proof' && search.primaryProven)) {
      entry.exactDone = true
      entry.exchangesDone = true
    }
    // Replanning goes before the exchanges, so it is also dropped on a stall; otherwise it would
    // keep them waiting.
    if (entry.exchangesDone || control.isStalled(this.#stageStart, this.#lastImprovementMs))
      entry.replanning = undefined
    // Undefined once this material's exchanges are done, so it moves on to the exact search
    // without waiting for the other materials.
    const exchanges = this.#exchanging && !entry.exchangesDone ? entry.exchanges : undefined
    // Added to the stage's start this gives a moment on the run's clock: begun at 4000 ms with a
    // budget of 3000, the stage ends at 7000.
    const stageBudget = this.#stage === 'proof' ? control.proofBudgetMs : control.refinementBudgetMs
    if (entry.replanning) {
      if (control.runSlice(entry.replanning, this.#stageStart + stageBudget)) entry.replanning = undefined
      this.#enterPhase('board-repacking')
      // The exchanges still have their whole time before the exact search takes over.
      this.#modeStart = control.elapsedMs
    } else if (exchanges) {
      entry.exchangesDone = control.runSlice(exchanges, this.#stageStart + stageBudget)
      this.#enterPhase(exchanges.phase)
    } else if (!entry.exactDone) {
      entry.exactDone = control.runSlice(entry.exact, this.#stageStart + stageBudget)
      this.#enterPhase('fewer-boards')
    }
  }

  #switchMode(): void {
    const now = this.#control.elapsedMs
    // A mode with nothing left to do flips without waiting for PHASE_MS. In the proof stage every
    // exchangesDone is true, so a flip to the exchanges is undone after the next turn, and the
    // exact search goes on meanwhile.
    const usedUp = this.#work.every(entry => (this.#exchanging ? entry.exchangesDone : entry.exactDone))
    if (!usedUp && now - this.#modeStart < PHASE_MS) return
    this.#exchanging = !this.#exchanging
    this.#modeStart = now
  }

  async run(): Promise<CuttingResult> {
    this.#tell(true)
    await this.#control.yieldTurn(this.#current)
    for (;;) {
      // Asked before any work, so an order whose start plan is already proven ends without a
      // single slice.
      const ending = this.#ending()
      if (ending) {
        this.#termination = ending
        this.#stopped = ending === 'stopped'
        break
      }
      if (this.#proofIsOver()) {
        await this.#startRefinement()
        // Asks for an ending again first, since time has passed during the yield.
        continue
      }
      this.#workOnNextMaterial()
      this.#tell()
      this.#turn = (this.#turn + 1) % this.#work.length
      this.#switchMode()
      await this.#control.yieldTurn(this.#current)
    }
    this.#tell(true)
    return this.#current()
  }
}

/** Improves and proves the plan of an order of up to 1000 pieces. */
export async function optimizeCutting(
  input: CuttingInput,
  options: SearchOptions,
  host: SearchHost,
): Promise<CuttingResult> {
  // If this throws, the caller gets a rejected promise and no search has been set up.
  assertValidInput(input)
  return new ExactRun(input, options, host).run()
}
