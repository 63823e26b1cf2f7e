import { NORMATIVE_PROFILES } from '@marlox/climate-selector/normative-profiles'
import { fetchOptionClimate } from '@marlox/climate-selector/settlement-climate'
import { ClimateSearch } from '@marlox/climate-selector/views'
import { type EnvelopeClimate, type EnvelopeInput, RECENT_CLIMATES_KEY } from '@marlox/thermal-core'
import { applyClimate } from '../../model/outside-conditions.ts'

export type SetInput = (change: (previous: EnvelopeInput) => EnvelopeInput) => void

interface ThermalClimateSearchProps {
  climate: EnvelopeClimate
  setInput: SetInput
  onBusy?: (busy: boolean) => void
  /** Told about a choice that came to nothing. */
  onFault?: () => void
}

/** The settlement box: the climate of the place chosen becomes that of the construction. */
export function ThermalClimateSearch({ climate, setInput, onBusy, onFault }: ThermalClimateSearchProps) {
  return (
    <ClimateSearch
      place={climate}
      load={fetchOptionClimate}
      onChoose={chosen => setInput(previous => applyClimate(previous, chosen))}
      onBusy={onBusy}
      onStatus={kind => kind === 'error' && onFault?.()}
      recentKey={RECENT_CLIMATES_KEY}
      offline={NORMATIVE_PROFILES}
      withoutClimateAdvice="Выберите другой населённый пункт или задайте параметры вручную."
      emptyText="Пункт не найден. Используйте ручные параметры."
    />
  )
}
