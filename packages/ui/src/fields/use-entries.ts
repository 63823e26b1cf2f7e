import { type ChangeEvent, type InputEvent, type KeyboardEvent, useRef } from 'react'
import { flushSync } from 'react-dom'
import { historyDirectionOf } from './history-keys.ts'

/**
 * The undo key in a field. The browser remembers strokes, not entries, and would stop at half a number. So it only
 * tells which field the key means, also from elsewhere; that one then has the last confirmed text again.
 */
export function useEntries(text: string, onChange: (text: string, isConfirmed?: boolean) => void) {
  /** Confirmed texts, and whether what stands in the field is none yet. */
  const entries = useRef({ before: [] as string[], undone: [] as string[], isTyping: false })

  function keepConfirmed() {
    const { before, isTyping } = entries.current
    if (!isTyping && before.at(-1) !== text) before.push(text)
  }

  function travel(from: string[], to: string[]) {
    const last = from.findLastIndex(other => other !== text)
    if (last < 0) return
    const [given] = from.splice(last)
    if (!entries.current.isTyping) to.push(text)
    entries.current.isTyping = false
    flushSync(() => onChange(given!, true))
  }

  return {
    onInput(event: InputEvent<HTMLInputElement>) {
      const { before, undone } = entries.current
      const { inputType } = event.nativeEvent
      const field = event.currentTarget
      // Behind a dialog nobody would see the change.
      if (document.activeElement !== field) return
      if (inputType === 'historyUndo') travel(before, undone)
      else if (inputType === 'historyRedo') travel(undone, before)
      else return
      // As at the entry, what is typed next replaces the text that then stands there.
      field.select()
    },
    onChange({ target, nativeEvent }: ChangeEvent<HTMLInputElement>) {
      if ((nativeEvent as globalThis.InputEvent).inputType?.startsWith('history')) return
      keepConfirmed()
      entries.current.undone = []
      entries.current.isTyping = true
      onChange(target.value)
    },
    onKeyDown(event: KeyboardEvent) {
      keepConfirmed()
      if (event.key === 'Enter') entries.current.isTyping = false
      // What is typed is the field's to take back, every other step the page's, if that has a history.
      else if (entries.current.isTyping && historyDirectionOf(event)) event.stopPropagation()
    },
    onBlur() {
      entries.current.isTyping = false
    },
  }
}
