/*
 * Turns the page's stored state and the outdoor temperature into a section calculation, and
 * returns the state, the result with its advice, and the functions that change the state. A user's
 * edit is first reported to `pendingChange` as a pair of cache keys, before and after, and then
 * merged into the state. When the calculation asks the worker for a key, `pendingChange` tells
 * whether that request counts for the statistics. The pipe loop that the calculation selects flows
 * back into the state once no number is half typed.
 */
import { type FloorSection, isFloorSlab, type PipeLoop, pipeLoopOf } from '@marlox/underfloor-core'
import { useEffect, useRef, useState, useSyncExternalStore } from 'react'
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
  // Created in the initializer, so the object that hears of an edit is still there when the worker
  // request for it comes in a later render.
  const [pendingChange] = useState(() => new PendingChange())
  /** The state before the user typed an air below. */
  const untyped = useRef<UnderfloorState>(undefined)
  const temperature = useSyncExternalStore(temperatureStore.subscribe, temperatureStore.getSnapshot)
  // An undefined load is stored but not counted as an edit.
  const load = usePositiveText(state.loadWm2, loadWm2 => apply({ loadWm2 }, loadWm2 !== undefined), notify)
  const area = usePositiveText(state.areaM2, areaM2 => apply({ areaM2 }, areaM2 !== undefined), notify, {
    optional: true,
  })
  const { settings } = state
  const ground = groundTemperature(sectionOf(settings).lowerBoundary, temperature)

  const calculation = useSectionCalculation(buildSectionInput(settings, ground.outdoorC), {
    selection: selectionRequest(state),
    blockedIssue: ground.issue,
    onWorkerRequest(key, isPosted) {
      // The request is passed to `pendingChange` even where `statistics` is absent; only the
      // counting is skipped then.
      if (pendingChange.request(key, isPosted)) statistics?.parameterChanged()
    },
  })

  const toTick = boxesToTick(calculation.issue, state.auto)

  // What was chosen for half a number is shown and not kept: the whole one may have no variant.
  const { selected } = calculation
  const shown = selected ? { ...state, settings: { ...settings, ...selected } } : state
  // This runs during render, so the condition must turn false once the selected loop is stored, or
  // rendering would repeat without end.
  if (selected && !isSameLoop(settings, selected) && !load.isTyping && !area.isTyping) setState(shown)

  useEffect(() => {
    // Any other status leaves the last known temperature in place for `changeSection` to fall back
    // on.
    if (temperature.status !== 'ready') return
    const { outdoorC, sourceLabel } = temperature
    setState(newest => ({ ...newest, lastTemperature: { outdoorC, sourceLabel } }))
  }, [temperature, setState])

  function countAsEdit(next: UnderfloorState, nextTemperature = temperature) {
    pendingChange.changed(calculationKey(state, temperature), calculationKey(next, nextTemperature))
  }

  // The merge is shallow: a patch with `settings` replaces them whole, so it must hold complete
  // settings.
  function apply(patch: Partial<UnderfloorState>, isCounted = true) {
    if (isCounted) countAsEdit({ ...state, ...patch })
    setState(newest => ({ ...newest, ...patch }))
  }

  function changeSettings(patch: Partial<UnderfloorSettings>, more?: Partial<UnderfloorState>) {
    const candidate = { ...settings, ...patch }
    const refusal = refusalOf(candidate)
    // The refusal is empty for usable settings, so a good change also clears the previous notice.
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
      const { airBelowC } = patch
      if (airBelowC === undefined) return changeSettings(withSection(settings, patch))
      // Taken at the first typed value and kept through later ones. With 5 °C from the settlement,
      // typing 8 and then 9 still leaves the state with 5 here.
      if (!state.isAirBelowTyped) untyped.current = state
      const { lowerAirClimateId, settings: before } = untyped.current ?? {}
      if (!isBroughtBack || !before || sectionOf(before).airBelowC !== airBelowC)
        return changeSettings(withSection(settings, patch), { isAirBelowTyped: true })
      // Another settlement may have been chosen since.
      const { outdoorC = airBelowC } = state.lastTemperature ?? {}
      // Bringing back 5 restores 5 if the settlement is the same. If one with −20 °C was chosen
      // meanwhile, −20 is stored, and the air no longer counts as typed.
      const settlementC = lowerAirClimateId === state.lowerAirClimateId ? airBelowC : outdoorC
      changeSettings(withSection(settings, { airBelowC: settlementC }), { isAirBelowTyped: undefined })
    },
    followClimate(strip: ClimateStripStatus) {
      setState(newest => adoptLowerAirClimate(newest, strip))
      // The connected source never signals a change by itself, so a later strip needs another
      // call.
      temperatureStore.connect({ getSnapshot: () => climateTemperature(strip), subscribe: () => undefined })
    },
    // Reports the keys that the choice would lead to and stores nothing; `followClimate` changes
    // the state.
    countClimateChoice(profile: Climate) {
      const strip = { status: 'ready', profile } as const
      countAsEdit(adoptLowerAirClimate(state, strip), climateTemperature(strip))
    },
  }
}

/**
 * Uses the same input and selection request as the calculation in the hook. Whatever is added to
 * one belongs in the other, or edits are compared by the wrong key.
 */
function calculationKey(state: UnderfloorState, temperature: TemperatureSnapshot): string {
  const { outdoorC } = groundTemperature(sectionOf(state.settings).lowerBoundary, temperature)
  return sectionCacheKey(buildSectionInput(state.settings, outdoorC), selectionRequest(state))
}

function isSameLoop(first: PipeLoop, second: PipeLoop): boolean {
  return JSON.stringify(pipeLoopOf(first)) === JSON.stringify(pipeLoopOf(second))
}

/** Empty for settings that can be used. */
function refusalOf(settings: UnderfloorSettings): string {
  // Thin timber is tested before the general check, because it has a more exact message.
  const { slab } = sectionOf(settings)
  if (slab?.kind === 'timber' && !isFloorSlab(slab)) return TIMBER_TOO_THIN
  return isUnderfloorSettings(settings)
    ? ''
    : 'Проверьте параметры: толщины и стенка трубы должны быть положительными'
}
