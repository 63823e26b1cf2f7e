/*
 * Connects the shared settlement search to the input of the thermal calculation. Opening the box
 * records the outside conditions then in use. A choice passes that record to applyChosenClimate
 * together with the input as it stands at that moment and the chosen climate, and the result
 * becomes the new input.
 */
import { NORMATIVE_PROFILES } from '@marlox/climate-selector/normative-profiles'
import { fetchOptionClimate } from '@marlox/climate-selector/settlement-climate'
import { ClimateSearch } from '@marlox/climate-selector/views'
import { type EnvelopeInput, RECENT_CLIMATES_KEY } from '@marlox/thermal-core'
import { useRef } from 'react'
import { applyChosenClimate, type OutsideConditions } from '../../model/outside-conditions.ts'

/**
 * Takes an updater, not a finished input, so a choice builds on edits made since the box was last
 * drawn.
 */
export type SetInput = (change: (previous: EnvelopeInput) => EnvelopeInput) => void

export type ClimateInUse = Pick<EnvelopeInput, 'climate'> & OutsideConditions

interface ThermalClimateSearchProps {
  inUse: ClimateInUse
  setInput: SetInput
  onBusy?: (busy: boolean) => void
  /** Told about a choice that came to nothing. */
  onFault?: () => void
}

/** The settlement box: the climate of the place chosen becomes that of the construction. */
export function ThermalClimateSearch({ inUse, setInput, onBusy, onFault }: ThermalClimateSearchProps) {
  // A ref, because only the handlers read it: storing the conditions must not draw the box again.
  const whenOpened = useRef<OutsideConditions>(inUse)
  return (
    <ClimateSearch
      place={inUse.climate}
      load={fetchOptionClimate}
      onOpen={() => {
        whenOpened.current = inUse
      }}
      onChoose={chosen => setInput(previous => applyChosenClimate(previous, chosen, whenOpened.current))}
      onBusy={onBusy}
      onStatus={kind => kind === 'error' && onFault?.()}
      recentKey={RECENT_CLIMATES_KEY}
      offline={NORMATIVE_PROFILES}
      withoutClimateAdvice="Выберите другой населённый пункт или задайте параметры вручную."
      emptyText="Пункт не найден. Используйте ручные параметры."
    />
  )
}
