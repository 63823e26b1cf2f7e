import type { Measurement } from '@marlox/ventilation-core'
import { holderOfKey } from '../keys/shortcuts.ts'
import type { Studio } from '../studio.ts'
import {
  beginsValue,
  filterMeasurementText,
  formatMeasurementText,
  parseMeasurementText,
} from './measurement-text.ts'

/** A typed text belongs to one tool's one kind of value. Gives the function that ends the watch. */
export function dropOutdatedTypedText(studio: Studio): () => void {
  return studio.editor.subscribe(({ measurement }, { measurement: before }) => {
    if (measurement?.owner !== before?.owner || measurement?.inputKind !== before?.inputKind) {
      dropTypedText(studio)
    }
  })
}

export function dropTypedText({ screen }: Studio): void {
  screen.setState({ typedText: undefined })
}

/** Types into the field although it has no focus. False for a key that is not for the field. */
export function typeWithoutFocus(studio: Studio, measurement: Measurement, event: KeyboardEvent): boolean {
  const { typedText, shortcuts } = studio.screen.getState()
  const { key, code, ctrlKey, metaKey } = event
  // Left out, a character within the value would make another number of the digits around it.
  const isWithin = typedText && /^\S$/.test(key) && !holderOfKey(shortcuts, code)
  if (!ctrlKey && !metaKey && (isWithin || beginsValue(key))) {
    const text = filterMeasurementText((typedText ?? '') + key, measurement.inputKind)
    studio.screen.setState({ typedText: text.replace(/^0+(?=\d)/, '') })
  } else if (key === 'Backspace') {
    studio.screen.setState({ typedText: (typedText ?? formatMeasurementText(measurement)).slice(0, -1) })
  } else if (key === 'Enter') applyMeasurement(studio, measurement, event)
  else return false
  return true
}

/** Enter. A text that does not read stays for correction, and a held key applies no second value. */
export function applyMeasurement(
  studio: Studio,
  measurement: Measurement,
  { shiftKey: axisOnly, repeat }: Pick<KeyboardEvent, 'shiftKey' | 'repeat'>,
): void {
  if (repeat) return
  const text = studio.screen.getState().typedText ?? formatMeasurementText(measurement)
  const values = parseMeasurementText(text, measurement.inputKind)
  if (!values) return
  studio.commands.execute('applyMeasurement', { ...values, axisOnly })
  dropTypedText(studio)
}

export function cancelMeasurement(studio: Studio): void {
  dropTypedText(studio)
  studio.commands.execute('cancelMeasurement')
}
