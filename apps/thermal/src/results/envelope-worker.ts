import type { WorkerProtocol } from '@marlox/product-shell/worker-client'
import type { EnvelopeInput, EnvelopeWorkerRequest, EnvelopeWorkerResponse } from '@marlox/thermal-core'

const PRACTICE_RUNS = 3

/** No request has it: nobody awaits the answer. */
const PRACTICE_ID = 0

/** The worker that calculates constructions. */
export const ENVELOPE_WORKER: WorkerProtocol<EnvelopeInput, EnvelopeWorkerResponse> = {
  start: () => new Worker(new URL('../calculation-worker.ts', import.meta.url), { type: 'module' }),
  message: (input, id): EnvelopeWorkerRequest => ({ id, input }),
  answers: (reply, id) => reply.id === id,
  practice: input =>
    Array<EnvelopeWorkerRequest>(PRACTICE_RUNS).fill({
      id: PRACTICE_ID,
      input: { ...input, layers: input.layers.slice(0, 4) },
    }),
  texts: {
    replaced: 'Расчёт заменён новым запросом.',
    crashed: 'Не удалось запустить фоновый расчёт. Обновите страницу.',
    unavailable: cause => (cause instanceof Error && cause.message) || 'Не удалось запустить фоновый расчёт.',
  },
}
