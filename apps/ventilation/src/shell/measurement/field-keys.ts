/*
 * Decides what a key does while the measurement field has the focus. The handler asks takeKey,
 * which acts and answers whether it used the key; only then is the key kept from the browser and
 * from outer handlers. Results go out as studio commands, editor actions or changes to the typed
 * text.
 */
import { historyDirectionOf } from '@marlox/ui'
import type { Measurement, MeasurementInputKind } from '@marlox/ventilation-core'
import type { KeyboardEvent } from 'react'
import type { Studio } from '../studio.ts'
import { applyMeasurement, cancelMeasurement, dropTypedText } from './typed-text.ts'

type Cycle = 'cycleWallAnchor' | 'cycleWallClearance' | 'cycleWindowAnchor'

const TAB_COMMANDS: Partial<Record<MeasurementInputKind, Cycle>> = {
  'wall-anchor': 'cycleWallAnchor',
  'wall-anchor-end': 'cycleWallAnchor',
  'wall-clearance': 'cycleWallClearance',
  'window-position': 'cycleWindowAnchor',
  'opening-position': 'cycleWindowAnchor',
}

/** The keys of the measurement field while it has the focus. */
export function handleFieldKey(studio: Studio, event: KeyboardEvent<HTMLInputElement>): void {
  if (!takeKey(studio, event)) return
  event.preventDefault()
  event.stopPropagation()
}

/**
 * The order of the checks matters: cancelling a move and travelling in history come before the
 * editable check, so both work in a field that is only showing a value.
 */
function takeKey(studio: Studio, event: KeyboardEvent<HTMLInputElement>): boolean {
  const { measurement, moveActive, finishWall, setTool } = studio.editor.getState()
  const { key, currentTarget: field } = event
  if (key === 'Escape' && moveActive) {
    studio.commands.execute('cancelMove')
    field.blur()
    return true
  }
  const direction = historyDirectionOf(event)
  if (direction) {
    studio.travelInHistory(direction)
    return true
  }
  // Escape in a read-only field is not taken, so it can still reach handlers further out.
  if (!measurement?.editable) return false

  // A kind without an entry gives undefined: Tab at 'wall-vector' falls through to false, and the
  // browser moves the focus as usual.
  const cycle = key === 'Tab' && measurement.inputKind && TAB_COMMANDS[measurement.inputKind]
  if (cycle) studio.commands.execute(cycle)
  else if (key === 'Enter') applyMeasurement(studio, measurement, event)
  else if (key === 'Escape') {
    stepBack(studio, measurement.owner)
    field.blur()
  } else if (event.code === 'Space') {
    // Space ends the work whatever the owner is, unlike Escape, which goes back as far as stepBack
    // decides.
    cancelMeasurement(studio)
    finishWall()
    setTool('select')
    field.blur()
  } else return false
  return true
}

/**
 * How far Escape goes depends on the owner: a line keeps its tool, a window or opening returns to
 * 'select', and the remaining owners drop the typed text and leave the step to the editor.
 */
function stepBack(studio: Studio, owner: Measurement['owner']): void {
  const { setTool, cancelWallStepOrExit } = studio.editor.getState()
  if (owner === 'move') studio.commands.execute('cancelMove')
  else if (owner === 'line') cancelMeasurement(studio)
  else if (owner === 'window' || owner === 'opening') {
    cancelMeasurement(studio)
    setTool('select')
  } else {
    dropTypedText(studio)
    cancelWallStepOrExit()
  }
}
