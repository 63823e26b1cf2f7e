import { useWorkerReply } from '@marlox/product-shell/use-worker-reply'
import type { EnvelopeInput } from '@marlox/thermal-core'
import { calculationState, type EnvelopeCalculationState } from '../model/calculation-state.ts'
import { ENVELOPE_WORKER } from './envelope-worker.ts'

const REST_MS = 60

/** Calculates the construction after each change of it and tells what to show meanwhile. */
export function useEnvelopeCalculation(input: EnvelopeInput, enabled: boolean): EnvelopeCalculationState {
  const outcome = useWorkerReply(ENVELOPE_WORKER, enabled ? input : undefined, { restMs: REST_MS })
  const reply = outcome && { input: outcome.question, ...('reply' in outcome ? outcome.reply : outcome) }
  return calculationState(input, enabled, reply)
}
