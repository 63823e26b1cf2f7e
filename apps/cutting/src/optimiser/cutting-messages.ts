import type { CuttingInput, CuttingResult, SearchProgress } from '@marlox/cutting-core'

/** What the page asks of the optimiser; a run is known by its `requestId`. */
export type CuttingRequest =
  | { type: 'calculate'; requestId: string; input: CuttingInput }
  | { type: 'pause'; requestId: string }
  | { type: 'resume'; requestId: string }

/** What the optimiser tells of its run; every result is packed. */
export type CuttingReply = { requestId: string } & (
  | { type: 'quick-result' | 'candidate' | 'paused' | 'completed'; result: CuttingResult }
  | { type: 'progress'; progress: SearchProgress }
  | { type: 'error'; message: string }
)
