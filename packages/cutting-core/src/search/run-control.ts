import type { CuttingResult } from '../result/result.ts'
import type { SearchOptions } from './records.ts'

/** What a search needs from the place it runs in. */
export interface SearchHost {
  /** A monotonic clock in milliseconds. */
  now(): number
  /** Lets waiting messages be handled. */
  turn(): Promise<void>
}

/** A job that is done in small steps; `step` gives true when it has ended. */
export interface StepMachine {
  step(): boolean
}

const SLICE_MS = 8
const PROGRESS_MS = 250
export const PHASE_MS = 30_000

function limitMs(value: number | undefined, standard: number): number {
  return value === undefined || Number.isNaN(value) ? standard : Math.max(0, value)
}

/** Cuts a search into short slices, counts its steps and its active time, and honours pauses and limits. */
export class RunControl {
  readonly budgetMs: number
  readonly proofBudgetMs: number
  readonly refinementBudgetMs: number
  readonly refinementIdleMs: number
  readonly maxIterations: number
  iterations = 0
  readonly #host: SearchHost
  readonly #options: SearchOptions
  readonly #startedAt: number
  #pausedMs = 0
  #reportedAt = Number.NEGATIVE_INFINITY

  constructor(options: SearchOptions, host: SearchHost) {
    this.#options = options
    this.#host = host
    this.budgetMs = limitMs(options.budgetMs, 30_000)
    this.proofBudgetMs = limitMs(options.proofBudgetMs, 300_000)
    this.refinementBudgetMs = limitMs(options.refinementBudgetMs, 60_000)
    this.refinementIdleMs = limitMs(options.refinementIdleMs, 15_000)
    this.maxIterations = options.maxIterations ?? Number.POSITIVE_INFINITY
    this.#startedAt = host.now()
  }

  /** Time since the start without the pauses. */
  get elapsedMs(): number {
    return Math.max(0, this.#host.now() - this.#startedAt - this.#pausedMs)
  }

  /** Why the run must end now, whatever its stage. */
  get limitReached(): 'stopped' | 'budget' | 'iteration-limit' | undefined {
    if (this.#options.shouldStop?.()) return 'stopped'
    if (this.elapsedMs >= this.budgetMs) return 'budget'
    if (this.iterations >= this.maxIterations) return 'iteration-limit'
    return undefined
  }

  /** Why a refinement that began at the given active time must end now. */
  refinementEnding(startMs: number, lastImprovementMs: number): 'refinement-limit' | 'idle' | undefined {
    const now = this.elapsedMs
    if (now - startMs >= this.refinementBudgetMs) return 'refinement-limit'
    return now - Math.max(startMs, lastImprovementMs) >= this.refinementIdleMs ? 'idle' : undefined
  }

  /** Whether a refinement has used a third of its idle time, so that its next method must have the rest. */
  isStalled(startMs: number, lastImprovementMs: number): boolean {
    return this.elapsedMs - Math.max(startMs, lastImprovementMs) >= this.refinementIdleMs / 3
  }

  /** Works for one slice and at least one step, not past the given active time; true when the job ended. */
  runSlice(machine: StepMachine, untilMs = Number.POSITIVE_INFINITY): boolean {
    const host = this.#host
    const now = host.now()
    const left = Math.min(this.budgetMs, untilMs) - (now - this.#startedAt - this.#pausedMs)
    const end = now + Math.min(SLICE_MS, left)
    do {
      this.iterations++
      if (machine.step()) return true
    } while (this.iterations < this.maxIterations && host.now() < end)
    return false
  }

  /** Whether a progress report is due; a forced one always is. */
  progressDue(forced = false): boolean {
    const now = this.elapsedMs
    if (!forced && now - this.#reportedAt < PROGRESS_MS) return false
    this.#reportedAt = now
    return true
  }

  /** The end of a slice: messages are handled, and a pause is waited out. */
  async yieldTurn(current: () => CuttingResult): Promise<void> {
    await this.#host.turn()
    if (!this.#options.waitIfPaused) return
    const result = current()
    const from = this.#host.now()
    await this.#options.waitIfPaused(result)
    this.#pausedMs += this.#host.now() - from
  }
}
