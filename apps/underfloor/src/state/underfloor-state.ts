import type { AutoFlags, LayingPattern, RippleLimit, SelectionRequest } from '@marlox/underfloor-core'
import { defaultUnderfloorSettings, type UnderfloorSettings } from './underfloor-settings.ts'

/** Everything that the user has set up. */
export interface UnderfloorState {
  version: 1
  settings: UnderfloorSettings
  /** The heat that the floor must give. */
  loadWm2?: number
  /** The settlement whose cold five days the air below has, unless it is typed. */
  lowerAirClimateId?: string
  /** The air below is the user's own, and no settlement changes it. */
  isAirBelowTyped?: boolean
  areaM2?: number
  layout: LayingPattern
  maxRippleC: RippleLimit
  /** Supply and drop are always free; only pipe and spacing are the user's to fix. */
  auto: AutoFlags
  /** The last outdoor temperature that the page was given. */
  lastTemperature?: { outdoorC: number; sourceLabel?: string }
}

export function defaultAutoFlags(): AutoFlags {
  return { pipe: false, spacing: false, supply: true, delta: true }
}

export function defaultUnderfloorState(): UnderfloorState {
  return {
    version: 1,
    settings: defaultUnderfloorSettings(),
    layout: 'spiral',
    maxRippleC: 4,
    auto: defaultAutoFlags(),
  }
}

/** Nothing in manual mode. */
export function selectionRequest(state: UnderfloorState): SelectionRequest | undefined {
  const { settings, auto, layout, maxRippleC, areaM2, loadWm2 } = state
  return settings.automaticCalculation ? { auto, layout, maxRippleC, areaM2, loadWm2 } : undefined
}
