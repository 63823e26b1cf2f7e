/*
 * Turns what the climate strip reports into two things: a temperature snapshot for a floor on
 * ground, and a state update for the air below the floor. Both functions are pure and take their
 * figure from the five-day temperature of a ready profile. A profile exists only in the `ready`
 * status, so each function checks the status before reading it.
 */
import { type ClimateProfile, climateSourceLabel, type NormativeProfile } from '@marlox/climate-selector'
import { withSection } from '../state/underfloor-settings.ts'
import type { UnderfloorState } from '../state/underfloor-state.ts'
import type { TemperatureSnapshot } from './temperature-store.ts'

/** With an id and a cold five-day temperature: `loadClimate` lets no other through. */
export type Climate = NormativeProfile & Partial<ClimateProfile>

export type ClimateStripStatus =
  | { status: 'unavailable' | 'loading' }
  | { status: 'error'; message: string }
  | { status: 'ready'; profile: Climate }

export function climateTemperature(strip: ClimateStripStatus): TemperatureSnapshot {
  if (strip.status === 'unavailable') {
    return { status: 'unavailable', message: 'Выберите населённый пункт для расчёта по грунту' }
  }
  // `loading` and `error` already have the shape of a snapshot, so they pass through as they are.
  if (strip.status !== 'ready') return strip
  const { coldFiveDayC, locality, region } = strip.profile
  // An empty locality or region is dropped before joining, so no stray separator is left.
  const sourceLabel = [locality, region, climateSourceLabel(strip.profile)].filter(Boolean).join(' · ')
  return { status: 'ready', outdoorC: coldFiveDayC, sourceLabel }
}

/** A newly chosen settlement sets the air below, until the user has typed a temperature. */
export function adoptLowerAirClimate(state: UnderfloorState, strip: ClimateStripStatus): UnderfloorState {
  const { lowerAirClimateId, isAirBelowTyped } = state
  // The same state object comes back when there is nothing to adopt, so a repeated report of one
  // settlement changes nothing.
  if (strip.status !== 'ready' || strip.profile.id === lowerAirClimateId) return state
  const { id, coldFiveDayC } = strip.profile
  // The id is recorded even where a typed temperature is kept, so this settlement then counts as
  // adopted.
  return {
    ...state,
    lowerAirClimateId: id,
    settings: isAirBelowTyped ? state.settings : withSection(state.settings, { airBelowC: coldFiveDayC }),
  }
}
