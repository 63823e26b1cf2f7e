import { numberFieldText, parseNumberField, useTyping } from '@marlox/ui'

/** The properties of an input for a number above 0; its owner has none while the input is empty. */
export type PositiveText = ReturnType<typeof usePositiveText>

export function usePositiveText(value: number | undefined, onNumber: (value: number | undefined) => void) {
  const { typing, type, ending } = useTyping(
    value ?? null,
    next => onNumber(next ?? undefined),
    positiveNumberOf,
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

/** Null for an empty text, nothing for one that is no such number. */
function positiveNumberOf(text: string): number | null | undefined {
  if (text.trim() === '') return null
  const value = parseNumberField(text)
  return value > 0 ? value : undefined
}
