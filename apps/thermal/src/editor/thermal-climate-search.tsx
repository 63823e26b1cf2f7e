/*
 * Lets the user pick a settlement and writes its climate into the shared thermal input. The search
 * box loads the climate through fetchOptionClimate, hands it to onChoose, and applyClimate merges
 * it into the input. Nothing is held here: the chosen place is read back from input.climate.
 */
import { NORMATIVE_PROFILES } from '@marlox/climate-selector/normative-profiles'
import type { EnvelopeInput } from '@marlox/thermal-core'
import { ClimateSearch } from '@marlox/ui'
import { fetchOptionClimate } from '../climate/settlement-climate.ts'
import { applyClimate } from '../model/outside-conditions.ts'

/**
 * Takes a function of the previous input, not a finished input, so a climate that arrives after
 * other edits is applied to the newest state instead of overwriting it with a stale copy.
 */
export type SetInput = (change: (previous: EnvelopeInput) => EnvelopeInput) => void

interface ThermalClimateSearchProps {
  input: EnvelopeInput
  setInput: SetInput
}

/** The settlement box: the climate of the place chosen becomes that of the construction. */
export function ThermalClimateSearch({ input, setInput }: ThermalClimateSearchProps) {
  return (
    <ClimateSearch
      place={input.climate}
      load={fetchOptionClimate}
      onChoose={climate => setInput(previous => applyClimate(previous, climate))}
      recentKey="quenvar-thermal-recent-climates-v1"
      offline={NORMATIVE_PROFILES}
      preparingText="Для этого поселения климат ERA5-Land ещё готовится. Пока можно задать параметры вручную."
      emptyText="Пункт не найден. Используйте ручные параметры."
    />
  )
}
