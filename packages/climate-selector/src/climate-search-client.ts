import type { ClimateSearchReply, ClimateSearchRequest } from './types.ts'

const deadlineMs = 15_000

interface PendingSearch {
  id: number
  resolve(reply: ClimateSearchReply): void
  reject(failure: unknown): void
}

/** Searches settlements for one search box, in a worker that the first search starts at the latest. */
export class ClimateSearchClient {
  private readonly factory: () => Worker
  private nextId = 0
  private pending?: PendingSearch
  private worker?: Worker
  private deadline?: ReturnType<typeof setTimeout>

  constructor(factory: () => Worker = startClimateSearchWorker) {
    this.factory = factory
  }

  /** Starts the worker ahead: its script comes from the very service whose failure it is to bridge. */
  prepare(): void {
    try {
      this.worker ??= this.start()
    } catch {
      // The first search tries again and tells of the failure.
    }
  }

  /** Ends the search that is still open, if any, and starts a new one. */
  request(query: string, recent: string[]): Promise<ClimateSearchReply> {
    this.fail(new DOMException('Поиск заменён новым запросом.', 'AbortError'))
    return new Promise((resolve, reject) => {
      try {
        this.worker ??= this.start()
        const id = ++this.nextId
        this.pending = { id, resolve, reject }
        this.deadline = setTimeout(
          () => this.end(new Error('Истекло время поиска. Повторите попытку.')),
          deadlineMs,
        )
        this.worker.postMessage({ id, query, recent } satisfies ClimateSearchRequest)
      } catch (error) {
        clearTimeout(this.deadline)
        this.pending = undefined
        reject(error instanceof Error ? error : new Error('Не удалось запустить поиск.'))
      }
    })
  }

  dispose(): void {
    this.end(new DOMException('Поиск завершён.', 'AbortError'))
  }

  private start(): Worker {
    const worker = this.factory()
    worker.onmessage = ({ data }: MessageEvent<ClimateSearchReply>) => {
      if (worker !== this.worker || data.id !== this.pending?.id) return
      const { resolve } = this.pending
      clearTimeout(this.deadline)
      this.pending = undefined
      resolve(data)
    }
    worker.onerror = worker.onmessageerror = () => {
      if (worker === this.worker) this.end(new Error('Не удалось выполнить поиск населённых пунктов.'))
    }
    return worker
  }

  private fail(failure: Error): void {
    clearTimeout(this.deadline)
    this.pending?.reject(failure)
    this.pending = undefined
  }

  private end(failure: Error): void {
    this.fail(failure)
    this.worker?.terminate()
    this.worker = undefined
  }
}

function startClimateSearchWorker(): Worker {
  return new Worker(new URL('./climate-search.worker.ts', import.meta.url), { type: 'module' })
}
