import { type FloorSection, isFloorSlab, type PipeLoop, pipeLoopOf } from '@marlox/underfloor-core'
import { useEffect, useState, useSyncExternalStore } from 'react'
import { TIMBER_TOO_THIN } from '../build-up/help/comparison.ts'
import { buildSectionInput, sectionCacheKey } from '../calculation/section-input.ts'
import { useSectionCalculation } from '../calculation/use-section-calculation.ts'
import {
  adoptLowerAirClimate,
  type Climate,
  type ClimateStripStatus,
  climateTemperature,
} from '../climate/strip-status.ts'
import {
  groundTemperature,
  type TemperatureSnapshot,
  type TemperatureStore,
} from '../climate/temperature-store.ts'
import { boxesToTick, withAdvice } from '../contour/boxes-to-tick.ts'
import { usePositiveText } from '../contour/use-positive-text.ts'
import {
  defaultSection,
  isUnderfloorSettings,
  sectionOf,
  type UnderfloorSettings,
  withSection,
} from '../state/underfloor-settings.ts'
import { selectionRequest, type UnderfloorState } from '../state/underfloor-state.ts'
import { useStoredState } from '../state/use-stored-state.ts'
import { PendingChange } from './pending-change.ts'
import { statistics } from './statistics.ts'

/** The page's state, its calculation, and the ways in which the state changes. */
export function useUnderfloor(temperatureStore: TemperatureStore) {
  const [notice, notify] = useState('')
  const [state, setState] = useStoredState(notify)
  const [pendingChange] = useState(() => new PendingChange())
  const temperature = useSyncExternalStore(temperatureStore.subscribe, temperatureStore.getSnapshot)
  const load = usePositiveText(state.loadWm2, loadWm2 => apply({ loadWm2 }, loadWm2 !== undefined))
  const area = usePositiveText(state.areaM2, areaM2 => apply({ areaM2 }, areaM2 !== undefined), {
    optional: true,
  })
  const { settings } = state
  const ground = groundTemperature(sectionOf(settings).lowerBoundary, temperature)

  const calculation = useSectionCalculation(buildSectionInput(settings, ground.outdoorC), {
    selection: selectionRequest(state),
    blockedIssue: ground.issue,
    onWorkerRequest(key, isPosted) {
      if (pendingChange.request(key, isPosted)) statistics?.parameterChanged()
    },
  })

  const toTick = boxesToTick(calculation.issue, state.auto)

  // What was chosen for half a number is shown and not kept: the whole one may have no variant.
  const { selected } = calculation
  const shown = selected ? { ...state, settings: { ...settings, ...selected } } : state
  if (selected && !isSameLoop(settings, selected) && !load.isTyping && !area.isTyping) setState(shown)

  useEffect(() => {
    if (temperature.status !== 'ready') return
    const { outdoorC, sourceLabel } = temperature
    setState(newest => ({ ...newest, lastTemperature: { outdoorC, sourceLabel } }))
  }, [temperature, setState])

  function countAsEdit(next: UnderfloorState, nextTemperature = temperature) {
    pendingChange.changed(calculationKey(state, temperature), calculationKey(next, nextTemperature))
  }

  function apply(patch: Partial<UnderfloorState>, isCounted = true) {
    if (isCounted) countAsEdit({ ...state, ...patch })
    setState(newest => ({ ...newest, ...patch }))
  }

  function changeSettings(patch: Partial<UnderfloorSettings>, more?: Partial<UnderfloorState>) {
    const candidate = { ...settings, ...patch }
    const refusal = refusalOf(candidate)
    notify(refusal)
    if (!refusal) apply({ settings: candidate, ...more })
  }

  return {
    state: shown,
    input: buildSectionInput(shown.settings, ground.outdoorC),
    load,
    area,
    calculation: { ...calculation, issue: withAdvice(calculation.issue, toTick) },
    toTick,
    notice,
    notify,
    apply,
    changeSettings,
    changeSection(patch: Partial<FloorSection>, isBroughtBack = false) {
      const untypedC = temperature.status === 'ready' ? temperature.outdoorC : defaultSection().airBelowC
      const isAirBelowTyped = isBroughtBack && patch.airBelowC === untypedC ? undefined : true
      changeSettings(withSection(settings, patch), 'airBelowC' in patch ? { isAirBelowTyped } : {})
    },
    followClimate(strip: ClimateStripStatus) {
      setState(newest => adoptLowerAirClimate(newest, strip))
      temperatureStore.connect({ getSnapshot: () => climateTemperature(strip), subscribe: () => undefined })
    },
    countClimateChoice(profile: Climate) {
      const strip = { status: 'ready', profile } as const
      countAsEdit(adoptLowerAirClimate(state, strip), climateTemperature(strip))
    },
  }
}

function calculationKey(state: UnderfloorState, temperature: TemperatureSnapshot): string {
  const { outdoorC } = groundTemperature(sectionOf(state.settings).lowerBoundary, temperature)
  return sectionCacheKey(buildSectionInput(state.settings, outdoorC), selectionRequest(state))
}

function isSameLoop(first: PipeLoop, second: PipeLoop): boolean {
  return JSON.stringify(pipeLoopOf(first)) === JSON.stringify(pipeLoopOf(second))
}

/** Empty for settings that can be used. */
function refusalOf(settings: UnderfloorSettings): string {
  const { slab } = sectionOf(settings)
  if (slab?.kind === 'timber' && !isFloorSlab(slab)) return TIMBER_TOO_THIN
  return isUnderfloorSettings(settings)
    ? ''
    : 'Проверьте параметры: толщины и стенка трубы должны быть положительными'
}
