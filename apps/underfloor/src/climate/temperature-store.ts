/*
 * Holds the current outdoor temperature and tells listeners when it is set anew. `connect`
 * subscribes to a source, and each announcement then pulls a value, which is reduced to a known
 * snapshot shape before it is stored. Failures while subscribing or reading become `error`
 * snapshots. `groundTemperature` finally turns a snapshot into either a number to calculate with
 * or a text that blocks the calculation.
 */
import { type FloorSection, isFiniteNumber, isRecord } from '@marlox/underfloor-core'

/** The design outdoor temperature that a floor on ground is calculated against. */
export type TemperatureSnapshot =
  | { status: 'ready'; outdoorC: number; sourceLabel?: string }
  | { status: 'loading' | 'error' | 'unavailable'; message?: string }

/** The climate strip, or a host page's module; nothing that the latter gives is trusted. */
interface TemperatureSource {
  /**
   * Typed `unknown` because `normalizeTemperatureSnapshot` checks the shape at run time.
   */
  getSnapshot(): unknown
  /** Gives the function that ends the subscription. */
  subscribe(listener: () => void): unknown
}

export interface TemperatureStore {
  getSnapshot(): TemperatureSnapshot
  subscribe(listener: () => void): () => void
  /** The newest connection wins; without a source, it disconnects. */
  connect(source?: TemperatureSource): void
}

/**
 * One shared object, so a store without a source keeps the same snapshot identity.
 */
const INITIAL_SNAPSHOT: TemperatureSnapshot = { status: 'unavailable' }

/**
 * Used when a snapshot brings no message of its own.
 */
const GROUND_ISSUES = {
  loading: 'Загружается внешняя расчётная температура',
  error: 'Ошибка модуля внешней температуры',
  unavailable: 'Нет исходной температуры для грунта. Модуль внешней температуры пока недоступен',
}

/**
 * Builds a new object from the checked fields only, so extra fields of a source never reach the
 * store. An unknown status such as `pending` counts as no source at all.
 */
function normalizeTemperatureSnapshot(value: unknown): TemperatureSnapshot {
  if (!isRecord(value)) return INITIAL_SNAPSHOT
  const { status, outdoorC, sourceLabel, message } = value
  if (status === 'loading' || status === 'error' || status === 'unavailable') {
    return typeof message === 'string' ? { status, message } : { status }
  }
  if (status !== 'ready') return INITIAL_SNAPSHOT
  // A ready status alone is not enough: the text "-20" is no number, so the snapshot becomes
  // `unavailable`.
  if (!isFiniteNumber(outdoorC))
    return { status: 'unavailable', message: 'Внешний модуль не передал конечную температуру' }
  return typeof sourceLabel === 'string' ? { status, outdoorC, sourceLabel } : { status, outdoorC }
}

export function createTemperatureStore(): TemperatureStore {
  const listeners = new Set<() => void>()
  let snapshot = INITIAL_SNAPSHOT
  let connections = 0
  let endSubscription: unknown

  function set(next: TemperatureSnapshot) {
    // The snapshot is replaced before the listeners run, since they read it through `getSnapshot`.
    snapshot = next
    for (const listener of listeners) listener()
  }

  function connect(source?: TemperatureSource) {
    // Each connection keeps its own number, and `connections` holds the newest one.
    const connection = ++connections
    const endPrevious = endSubscription
    // Cleared before the new subscription is tried, so if that fails or there is no source, the
    // next `connect` does not end the old one twice.
    endSubscription = undefined
    if (typeof endPrevious === 'function') endPrevious()
    if (!source) return set(INITIAL_SNAPSHOT)

    const pull = () => {
      // A source that goes on calling after it was replaced is ignored: connection 1 no longer
      // matches once `connections` is 2.
      if (connection === connections) set(snapshotOf(source))
    }
    try {
      endSubscription = source.subscribe(pull)
    } catch {
      return set({ status: 'error', message: 'Не удалось подключить модуль внешней температуры' })
    }
    // The current value is read at once, without waiting for the first announcement.
    pull()
  }

  return {
    getSnapshot: () => snapshot,
    subscribe(listener) {
      // Listeners are kept in a set, so the same function added twice is called once, and removing
      // it once removes it altogether.
      listeners.add(listener)
      return () => listeners.delete(listener)
    },
    connect,
  }
}

function snapshotOf(source: TemperatureSource): TemperatureSnapshot {
  try {
    return normalizeTemperatureSnapshot(source.getSnapshot())
  } catch {
    return { status: 'error', message: 'Не удалось получить внешнюю температуру' }
  }
}

/** The temperature behind the ground, or the text that blocks the calculation; neither for air below. */
export function groundTemperature(
  lowerBoundary: FloorSection['lowerBoundary'],
  snapshot: TemperatureSnapshot,
): { outdoorC?: number; issue?: string } {
  if (lowerBoundary !== 'ground') return {}
  if (snapshot.status === 'ready') return { outdoorC: snapshot.outdoorC }
  // `||` also replaces an empty message, so the blocking issue always has a text.
  return { issue: snapshot.message || GROUND_ISSUES[snapshot.status] }
}
