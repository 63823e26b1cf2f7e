import {
  type CuttingInput,
  type CuttingResult,
  compareResults,
  type SearchProgress,
  summarizeBoards,
} from '@marlox/cutting-core'

/** The result of an order that has no part to place. */
export function emptyResult(): CuttingResult {
  return {
    schemaVersion: 1,
    engineVersion: '1.0.0',
    boards: [],
    unmet: [],
    summary: summarizeBoards([]),
    quality: 'proven',
    elapsedMs: 0,
    iterations: 0,
    stopped: false,
  }
}

/** What is shown until the worker's first report. */
export function initialProgress(input: CuttingInput): SearchProgress {
  return {
    elapsedMs: 0,
    iterations: 0,
    statesChecked: 0,
    assigned: 0,
    total: input.parts.reduce((total, part) => total + part.quantity, 0),
    boardCount: 0,
    bestBoardCount: 0,
    lowerBoundBoards: 0,
    wasteMm: 0,
    utilizationPct: 0,
    stage: 'proof',
    stageElapsedMs: 0,
    stageLimitMs: 300_000,
    phase: 'part-orderings',
    phaseElapsedMs: 0,
    phaseDurationMs: 30_000,
    lastImprovementMs: 0,
  }
}

/** What a search has proven holds for the stored layout, too, when that is just as good as the one it ended with. */
export function adoptSearchOutcome(stored: CuttingResult, completed: CuttingResult): CuttingResult {
  if (compareResults(stored, completed) !== 0) return stored
  const { quality, search, stopped, elapsedMs, iterations } = completed
  return { ...stored, quality, search, stopped, elapsedMs, iterations }
}
