import { numberFieldText, parseNumberField, useTyping } from '@marlox/ui'

export type PositiveText = ReturnType<typeof usePositiveText>

/** An input for a number above 0. Emptied it has none if that is `optional`, else the last confirmed one again. */
export function usePositiveText(
  value: number | undefined,
  onNumber: (value: number | undefined) => void,
  { optional = false } = {},
) {
  const { typing, type, ending } = useTyping(
    value ?? null,
    next => onNumber(next ?? undefined),
    text => (text.trim() === '' && optional ? null : positiveNumberOf(text)),
  )
  return {
    /** Something is typed that is not confirmed yet. */
    isTyping: typing !== undefined,
    input: {
      value: typing?.text ?? numberFieldText(value),
      invalid: typing?.refused,
      onChange: type,
      ...ending,
    },
  }
}

function positiveNumberOf(text: string): number | undefined {
  const value = parseNumberField(text)
  return value > 0 ? value : undefined
}
