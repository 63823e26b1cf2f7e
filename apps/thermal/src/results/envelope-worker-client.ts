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

function startCalculationWorker(): Worker {
  return new Worker(new URL('../calculation-worker.ts', import.meta.url), { type: 'module' })
}

/** Has constructions calculated in a background worker, one at a time: a newer request ends the running one. */
export class EnvelopeWorkerClient {
  private readonly createWorker: () => Worker
  private worker?: Worker
  private nextId = 0
  private pending?: PendingRequest

  constructor(createWorker: () => Worker = startCalculationWorker) {
    this.createWorker = createWorker
  }

  /** Starts the worker ahead of a request that is about to come. */
  prepare(): void {
    try {
      this.worker ??= this.start()
    } catch {
      // The request meets the same failure and tells it.
    }
  }

  request(input: EnvelopeInput): Promise<EnvelopeAnalysis> {
    if (this.pending) this.cancel()
    return new Promise((resolve, reject) => {
      const id = ++this.nextId
      try {
        this.worker ??= this.start()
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

  private start(): Worker {
    const worker = this.createWorker()
    worker.onmessage = ({ data }: MessageEvent<EnvelopeWorkerResponse>) => {
      if (worker !== this.worker || data.id !== this.pending?.id) return
      const { resolve, reject } = this.pending
      this.pending = undefined
      if ('error' in data) reject(new Error(data.error))
      else resolve(data.data)
    }
    worker.onerror = worker.onmessageerror = () => {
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
