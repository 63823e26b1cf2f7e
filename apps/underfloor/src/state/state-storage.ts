import type { pageStorage } from '@marlox/ui'
import { type AutoFlags, isFiniteNumber, isPositive, isRecord } from '@marlox/underfloor-core'
import { isUnderfloorSettings } from './underfloor-settings.ts'
import { defaultAutoFlags, defaultUnderfloorState, type UnderfloorState } from './underfloor-state.ts'

type Storage = typeof pageStorage

export const STATE_KEY = 'marlox.underfloor-calculator.v1'

/** A text that cannot be opened gives the default floor, and is kept under a second key: the next save replaces it. */
export function readUnderfloorState(storage: Storage): UnderfloorState {
  const text = storage.read(STATE_KEY)
  const state = stateOf(storedRecord(text))
  if (text && !state) storage.write(`${STATE_KEY}.unreadable`, text)
  return state ?? defaultUnderfloorState()
}

/** Tells whether the storage took it. */
export function writeUnderfloorState(storage: Storage, state: UnderfloorState): boolean {
  // The same state is the same text, in whatever order it was set up: other tabs take a new one for a change.
  const fields = Object.entries(state).sort(([first], [second]) => first.localeCompare(second))
  return storage.write(STATE_KEY, JSON.stringify(Object.fromEntries(fields)))
}

/** The record in a stored text; an empty one for anything else. */
export function storedRecord(text: string | null | undefined): Record<string, unknown> {
  try {
    const value: unknown = JSON.parse(text ?? 'null')
    return isRecord(value) ? value : {}
  } catch {
    return {}
  }
}

function stateOf(stored: Record<string, unknown>): UnderfloorState | undefined {
  const { version, settings, loadWm2, lowerAirClimateId, areaM2, layout, maxRippleC } = stored
  if (version !== 1 || !isUnderfloorSettings(settings)) return undefined
  if (loadWm2 !== undefined && !isPositive(loadWm2)) return undefined
  return {
    version,
    settings,
    loadWm2,
    lowerAirClimateId: textOf(lowerAirClimateId),
    isAirBelowTyped: stored.isAirBelowTyped === true || undefined,
    areaM2: isPositive(areaM2) ? areaM2 : undefined,
    layout: layout === 'serpentine' ? layout : 'spiral',
    maxRippleC: maxRippleC === 'unlimited' || maxRippleC === 2 ? maxRippleC : 4,
    auto: flagsOf(stored.auto),
    lastTemperature: temperatureOf(stored.lastTemperature),
  }
}

function textOf(stored: unknown): string | undefined {
  return typeof stored === 'string' ? stored : undefined
}

function flagsOf(stored: unknown): AutoFlags {
  if (!isRecord(stored)) return defaultAutoFlags()
  const { pipe, spacing } = stored
  if (typeof pipe !== 'boolean' || typeof spacing !== 'boolean') return defaultAutoFlags()
  return { ...stored, pipe, spacing, supply: true, delta: true }
}

function temperatureOf(stored: unknown): UnderfloorState['lastTemperature'] {
  if (!isRecord(stored) || !isFiniteNumber(stored.outdoorC)) return undefined
  return { outdoorC: stored.outdoorC, sourceLabel: textOf(stored.sourceLabel) }
}
