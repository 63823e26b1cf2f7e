import { sinceStart } from './visible-time.ts'
import { BATCH_EVENTS, type StatisticsEvent, type StatisticsKind, type StatisticsProduct } from './wire.ts'

/** One stretch of use of a product, over all its pages. */
export interface AnalyticsSession {
  product: StatisticsProduct
  id: string
  startedAt: number
  lastActivity: number
  /** Whether the session has recorded its one choice. */
  layerChosen: boolean
}

/** An event that no session has taken yet. */
export type LooseEvent = Omit<StatisticsEvent, 'session' | 'startedAt' | 'activityAt'>

interface Stores {
  sessions: IDBObjectStore
  queue: IDBObjectStore
}

const IDLE_MS = 30 * 60_000
/** The greatest age of a session and of a queued event. */
export const WINDOW_MS = 24 * 3_600_000
const QUEUED_EVENTS = 500

/** Kinds that begin or prolong a session. */
const COUNTED_KINDS: readonly StatisticsKind[] = [
  'visit',
  'activity',
  'language',
  'calculate',
  'layer',
  'parameter',
]

/** The sessions and the unsent events of all pages of an origin. */
export class AnalyticsStorage {
  readonly #name: string
  readonly #factory: IDBFactory | undefined
  #opening?: Promise<IDBDatabase>

  constructor(name = 'quenvar-analytics-v1', factory: IDBFactory | undefined = globalThis.indexedDB) {
    this.#name = name
    this.#factory = factory
  }

  /** Ends the sessions of events that the collector no longer counts. */
  forgetExpired(events: readonly StatisticsEvent[]): Promise<void> {
    return this.#write(async ({ sessions }) => {
      for (const { product, session } of events) {
        const current: AnalyticsSession | undefined = await requestResult(sessions.get(product))
        if (current?.id === session) await requestResult(sessions.delete(product))
      }
    })
  }

  /** Queues an event in its session; null when the event is not to be recorded. */
  enqueue(event: LooseEvent): Promise<{ event: StatisticsEvent; session: AnalyticsSession } | null> {
    return this.#write(async ({ sessions, queue }) => {
      const { product, kind, at } = event
      const counted = COUNTED_KINDS.includes(kind)
      const choice = kind === 'layer' || kind === 'parameter'
      let session: AnalyticsSession | undefined = await requestResult(sessions.get(product))
      if (counted && !(session && continues(session, at))) {
        session = {
          product,
          id: crypto.randomUUID(),
          startedAt: at,
          lastActivity: at,
          layerChosen: false,
        }
      }
      if (!session || at - session.startedAt >= WINDOW_MS || (choice && session.layerChosen)) return null
      if (counted) session.lastActivity = Math.max(session.lastActivity, at)
      if (choice) session.layerChosen = true
      const recorded = inSession(event, session)
      await requestResult(sessions.put(session))
      await this.#putBounded(queue, recorded)
      return { event: recorded, session }
    })
  }

  /** Queues an event that already has its session. */
  storePrepared(event: StatisticsEvent): Promise<void> {
    return this.#write(({ queue }) => this.#putBounded(queue, event))
  }

  /** The oldest unsent events, as many as one batch takes, after dropping what is too old to count. */
  pending(now = Date.now()): Promise<StatisticsEvent[]> {
    return this.#write(async ({ sessions, queue }) => {
      const isOld = (time: number) => time < now - WINDOW_MS
      const events: StatisticsEvent[] = await requestResult(queue.getAll())
      for (const { id, at } of events) if (isOld(at)) await requestResult(queue.delete(id))
      const known: AnalyticsSession[] = await requestResult(sessions.getAll())
      for (const { product, startedAt } of known) {
        if (isOld(startedAt)) await requestResult(sessions.delete(product))
      }
      return events
        .filter(({ at }) => !isOld(at))
        .sort((a, b) => a.at - b.at || a.sequence - b.sequence)
        .slice(0, BATCH_EVENTS)
    })
  }

  acknowledge(ids: readonly string[]): Promise<void> {
    return this.#write(async ({ queue }) => {
      for (const id of ids) await requestResult(queue.delete(id))
    })
  }

  clear(): Promise<void> {
    return this.#write(async ({ sessions, queue }) => {
      await requestResult(sessions.clear())
      await requestResult(queue.clear())
    })
  }

  async close(): Promise<void> {
    const opening = this.#opening
    this.#opening = undefined
    // The operation that met a failed opening has told of it.
    const database = await opening?.catch(() => undefined)
    database?.close()
  }

  async #putBounded(queue: IDBObjectStore, event: StatisticsEvent): Promise<void> {
    const events: StatisticsEvent[] = await requestResult(queue.getAll())
    const kept = events
      .filter(({ at }) => at >= event.at - WINDOW_MS)
      .sort((a, b) => a.at - b.at)
      .slice(1 - QUEUED_EVENTS)
    for (const { id } of new Set(events).difference(new Set(kept))) await requestResult(queue.delete(id))
    await requestResult(queue.add(event))
  }

  /** Runs an operation whose every request follows on the previous one, and keeps all of it or nothing. */
  async #write<Result>(operation: (stores: Stores) => Promise<Result>): Promise<Result> {
    const database = await this.#db()
    const transaction = database.transaction(['sessions', 'queue'], 'readwrite')
    const ended = new Promise<void>((resolve, reject) => {
      transaction.oncomplete = () => resolve()
      transaction.onabort = () => reject(transaction.error ?? new Error('Analytics transaction aborted'))
    })
    const settled = ended.catch(() => {})
    let result: Result
    try {
      result = await operation({
        sessions: transaction.objectStore('sessions'),
        queue: transaction.objectStore('queue'),
      })
    } catch (error) {
      try {
        transaction.abort()
      } catch {
        // The failed request has ended it.
      }
      await settled
      throw error
    }
    await ended
    return result
  }

  #db(): Promise<IDBDatabase> {
    this.#opening ??= this.#openDatabase()
    return this.#opening
  }

  async #openDatabase(): Promise<IDBDatabase> {
    if (!this.#factory) throw new Error('Analytics storage unavailable')
    const request = this.#factory.open(this.#name, 1)
    request.onupgradeneeded = () => {
      request.result.createObjectStore('sessions', { keyPath: 'product' })
      request.result.createObjectStore('queue', { keyPath: 'id' })
    }
    const database = await requestResult(request)
    database.onversionchange = () => database.close()
    return database
  }
}

function requestResult<Result>(request: IDBRequest<Result>): Promise<Result> {
  return new Promise((resolve, reject) => {
    request.onsuccess = () => resolve(request.result)
    request.onerror = () => reject(request.error)
  })
}

/** The event as the collector takes it. */
export function inSession(event: LooseEvent, session: AnalyticsSession): StatisticsEvent {
  return {
    ...event,
    visible: sinceStart(event.visible, session.startedAt),
    session: session.id,
    startedAt: session.startedAt,
    activityAt: session.lastActivity,
  }
}

function continues({ startedAt, lastActivity }: AnalyticsSession, at: number): boolean {
  return at - lastActivity < IDLE_MS && at - startedAt < WINDOW_MS && at >= startedAt
}
