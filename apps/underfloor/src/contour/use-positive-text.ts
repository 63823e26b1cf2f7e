import { parseNumberField } from '@marlox/ui'
import { useState } from 'react'

/** The properties of an input whose text stays as typed, while its owner gets a number above 0 or none. */
export function usePositiveText(initial: number | undefined, onNumber: (value: number | undefined) => void) {
  const [text, setText] = useState(initial === undefined ? '' : String(initial))
  return {
    value: text,
    invalid: text.trim() !== '' && positiveNumberOf(text) === undefined,
    onChange(typed: string) {
      setText(typed)
      onNumber(positiveNumberOf(typed))
    },
  }
}

function positiveNumberOf(text: string): number | undefined {
  const value = parseNumberField(text)
  return value > 0 ? value : undefined
}
