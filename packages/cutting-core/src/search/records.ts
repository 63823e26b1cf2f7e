import type { CuttingResult } from '../result/result.ts'

/** Proof: find the least number of new boards and prove it. Refinement: improve everything after that. */
export type SearchStage = 'proof' | 'refinement'

export type SearchPhase =
  | 'prove-optimal'
  | 'fewer-boards'
  | 'board-repacking'
  | 'board-exchange'
  | 'dense-patterns'
  | 'part-orderings'

/** One progress report. Times are active milliseconds: pauses are never counted. */
export interface SearchProgress {
  elapsedMs: number
  iterations: number
  statesChecked: number
  assigned: number
  total: number
  boardCount: number
  bestBoardCount: number
  bestNewBoardCount?: number
  lowerBoundNewBoards?: number
  lowerBoundBoards: number
  wasteMm: number
  utilizationPct: number
  stage: SearchStage
  stageElapsedMs: number
  stageLimitMs: number
  phase: SearchPhase
  phaseElapsedMs: number
  phaseDurationMs: number
  /** `elapsedMs` of the last improvement; 0 before any. */
  lastImprovementMs: number
}

export interface SearchOptions {
  budgetMs?: number
  proofBudgetMs?: number
  refinementBudgetMs?: number
  refinementIdleMs?: number
  maxIterations?: number
  /** Asked once per slice; true ends the run. */
  shouldStop?: () => boolean
  onCandidate?: (result: CuttingResult) => void
  onProgress?: (progress: SearchProgress) => void
  /** Awaited after every slice; the time spent in it is not counted. */
  waitIfPaused?: (result: CuttingResult) => Promise<void> | void
}
