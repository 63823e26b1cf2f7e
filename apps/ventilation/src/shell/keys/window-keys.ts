import { historyDirectionOf } from '@marlox/ui'
import { cancelMeasurement, dropTypedText, typeWithoutFocus } from '../measurement/typed-text.ts'
import type { Studio } from '../studio.ts'
import type { KeyOwner } from './key-owner.ts'
import { runShortcut } from './run-shortcut.ts'
import { captureShortcut } from './shortcut-capture.ts'
import { holderOfKey } from './shortcuts.ts'

/** Routes every key of the page. The first rule that applies takes it. */
export function handleWindowKey(studio: Studio, event: KeyboardEvent, owner: KeyOwner): void {
  const taken =
    captureShortcut(studio, event) ||
    marksPage(event) ||
    (owner !== 'other' && event.key === 'Tab' && cycleDimension(studio)) ||
    (owner === 'drawing' && takeDrawingKey(studio, event))
  if (taken) event.preventDefault()
}

/** Ctrl+A outside of a text would mark every caption of the window. */
function marksPage({ ctrlKey, metaKey, code, target }: KeyboardEvent): boolean {
  const isText = target !== null && 'selectionStart' in target && target.selectionStart !== null
  return (ctrlKey || metaKey) && code === 'KeyA' && !isText
}

function cycleDimension({ editor, commands }: Studio): boolean {
  const { tool, measurement, wallStartAnchor } = editor.getState()
  const kind = measurement?.inputKind
  if (tool === 'wall' && (wallStartAnchor || kind === 'wall-anchor-end')) commands.execute('cycleWallAnchor')
  else if (tool === 'move' && kind === 'wall-clearance') commands.execute('cycleWallClearance')
  else if (tool === 'window' || tool === 'opening') commands.execute('cycleWindowAnchor')
  else return false
  return true
}

function takeDrawingKey(studio: Studio, event: KeyboardEvent): boolean {
  const { tool, measurement, cycleWallAlignment } = studio.editor.getState()
  const { key, code } = event
  const isPlain = !event.ctrlKey && !event.altKey && !event.metaKey
  if (measurement?.editable && typeWithoutFocus(studio, measurement, event)) return true
  // The viewport may have used it to give up a rectangle.
  if (key === 'Escape') return event.defaultPrevented || stepBack(studio)

  const direction = historyDirectionOf(event)
  const shortcut = isPlain && holderOfKey(studio.screen.getState().shortcuts, code)
  if (direction) studio.travelInHistory(direction)
  else if (key === 'Tab' && tool === 'wall') cycleWallAlignment()
  else if (key === 'Shift' && tool === 'window') {
    // A held key would toggle to and fro.
    if (!event.repeat) studio.commands.execute('toggleWindowElevationReference')
  } else if (shortcut) {
    if (!event.repeat) runShortcut(studio, shortcut.action)
  } else if (code === 'Delete' || (code === 'Backspace' && !studio.afterEntry)) studio.deleteSelected()
  else return false
  return true
}

/** Escape ends the innermost thing that is under way. Leaving the tool leaves the key to the browser too. */
function stepBack(studio: Studio): boolean {
  const editor = studio.editor.getState()
  const { tool } = editor
  if (tool === 'wall') {
    dropTypedText(studio)
    editor.cancelWallStepOrExit()
  } else if (tool === 'move' && editor.moveActive) studio.commands.execute('cancelMove')
  else if (tool === 'window' || tool === 'opening') {
    cancelMeasurement(studio)
    editor.setTool('select')
  } else if (editor.measurement) cancelMeasurement(studio)
  else if (editor.sectionPlaneSettings) studio.commands.execute('sectionPlaneSettings')
  else {
    studio.finishDrawing()
    editor.setTool('select')
    // Whoever edits the walls finds no other way back.
    editor.generateWalls()
    return false
  }
  return true
}
