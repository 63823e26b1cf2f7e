import { numberFieldText, parseNumberField, useTyping } from '@marlox/ui'
import type { KeyboardEvent } from 'react'

export type PositiveText = ReturnType<typeof usePositiveText>

/**
 * An input for a number above 0. Emptied it has none if that is `optional`, else the last confirmed one again, as after
 * a text that gives no number, of which `notify` tells. The next number clears that notice.
 */
export function usePositiveText(
  value: number | undefined,
  onNumber: (value: number | undefined) => void,
  notify: (text: string) => void,
  { optional = false } = {},
) {
  const { typing, type, ending } = useTyping(
    value ?? null,
    next => {
      notify('')
      onNumber(next ?? undefined)
    },
    text => (text.trim() === '' && optional ? null : positiveNumberOf(text)),
  )

  function tellRefused() {
    if (typing?.refused) notify('Введите положительное число с точкой или запятой')
  }

  return {
    /** Something is typed that is not confirmed yet. */
    isTyping: typing !== undefined,
    input: {
      value: typing?.text ?? numberFieldText(value),
      invalid: typing?.refused,
      onChange: type,
      onKeyDown(event: KeyboardEvent) {
        if (event.key === 'Enter') tellRefused()
        ending.onKeyDown(event)
      },
      onBlur() {
        tellRefused()
        ending.onBlur()
      },
    },
  }
}

function positiveNumberOf(text: string): number | undefined {
  const value = parseNumberField(text)
  return value > 0 ? value : undefined
}
