import type {
  EnvelopeAnalysis,
  EnvelopeInput,
  EnvelopeWorkerRequest,
  EnvelopeWorkerResponse,
} from '@marlox/thermal-core'

interface PendingRequest {
  id: number
  resolve(analysis: EnvelopeAnalysis): void
  reject(failure: Error): void
}

/** No request has it: nobody awaits the answer. */
const practiceId = 0

function startCalculationWorker(): Worker {
  return new Worker(new URL('../calculation-worker.ts', import.meta.url), { type: 'module' })
}

/** Has constructions calculated in a background worker, one at a time: a newer request ends the running one. */
export class EnvelopeWorkerClient {
  private readonly createWorker: () => Worker
  private worker?: Worker
  /** Stands ready to become the worker of the next request. */
  private spare?: Worker
  private nextId = 0
  private pending?: PendingRequest

  constructor(createWorker: () => Worker = startCalculationWorker) {
    this.createWorker = createWorker
  }

  /**
   * Starts the next request's worker ahead of it. The first calculations of a worker take several times as long as
   * later ones: it has them behind it when the request comes.
   */
  prepare(input: EnvelopeInput): void {
    if (this.spare) return
    const practice = { ...input, layers: input.layers.slice(0, 4) }
    try {
      this.spare = this.start()
      for (let run = 0; run < 3; run++)
        this.spare.postMessage({ id: practiceId, input: practice } satisfies EnvelopeWorkerRequest)
    } catch {
      // The request meets the same failure and tells it.
    }
  }

  request(input: EnvelopeInput): Promise<EnvelopeAnalysis> {
    if (this.pending) this.cancel()
    return new Promise((resolve, reject) => {
      const id = ++this.nextId
      try {
        this.worker ??= this.spare ?? this.start()
        if (this.worker === this.spare) this.spare = undefined
        this.pending = { id, resolve, reject }
        this.worker.postMessage({ id, input } satisfies EnvelopeWorkerRequest)
      } catch (failure) {
        this.pending = undefined
        this.endWorker()
        reject(
          failure instanceof Error && failure.message
            ? failure
            : new Error('Не удалось запустить фоновый расчёт.'),
        )
      }
    })
  }

  cancel(): void {
    this.fail(new DOMException('Расчёт заменён новым запросом.', 'AbortError'))
    this.endWorker()
  }

  /** Ends every worker. */
  close(): void {
    this.cancel()
    this.spare?.terminate()
    this.spare = undefined
  }

  private start(): Worker {
    const worker = this.createWorker()
    worker.onmessage = (message: MessageEvent<EnvelopeWorkerResponse>) => {
      if (worker !== this.worker) return
      const { data } = message
      if (data.id !== this.pending?.id) return
      const { resolve, reject } = this.pending
      this.pending = undefined
      if ('error' in data) reject(new Error(data.error))
      else resolve(data.data)
    }
    worker.onerror = worker.onmessageerror = () => {
      if (worker === this.spare) this.spare = undefined
      if (worker !== this.worker) return
      this.fail(new Error('Не удалось запустить фоновый расчёт. Обновите страницу.'))
      this.endWorker()
    }
    return worker
  }

  private fail(failure: Error): void {
    this.pending?.reject(failure)
    this.pending = undefined
  }

  private endWorker(): void {
    this.worker?.terminate()
    this.worker = undefined
  }
}
