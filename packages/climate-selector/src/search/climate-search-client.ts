import { WorkerClient } from '@marlox/product-shell/worker-client'
import type { ClimateSearchReply, ClimateSearchRequest } from '../types.ts'

/** Searches settlements for one search box, in a worker that the first search starts at the latest. */
export class ClimateSearchClient {
  readonly #client: WorkerClient<Omit<ClimateSearchRequest, 'id'>, ClimateSearchReply>

  constructor(start: () => Worker = startClimateSearchWorker) {
    this.#client = new WorkerClient({
      start,
      message: (search, id): ClimateSearchRequest => ({ id, ...search }),
      answers: (reply, id) => reply.id === id,
      interruptible: true,
      deadline: { ms: 15_000, text: 'Истекло время поиска. Повторите попытку.' },
      texts: {
        replaced: 'Поиск заменён новым запросом.',
        crashed: 'Не удалось выполнить поиск населённых пунктов.',
        unavailable: cause => (cause instanceof Error ? cause.message : 'Не удалось запустить поиск.'),
      },
    })
  }

  /** Starts the worker ahead: its script comes from the very service whose failure it is to bridge. */
  prepare(): void {
    this.#client.prepare()
  }

  /** Ends the search that is still open, if any, and starts a new one. */
  request(query: string, recent: string[]): Promise<ClimateSearchReply> {
    return this.#client.request({ query, recent })
  }

  dispose(): void {
    this.#client.close(new DOMException('Поиск завершён.', 'AbortError'))
  }
}

function startClimateSearchWorker(): Worker {
  return new Worker(new URL('./climate-search.worker.ts', import.meta.url), { type: 'module' })
}
