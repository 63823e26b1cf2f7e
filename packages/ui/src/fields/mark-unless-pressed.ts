import type { FocusEvent } from 'react'

/**
 * For a field that a key or its dialog enters: what is typed next replaces the text, as after the Tab key. A press marks
 * what it means itself.
 */
export function markUnlessPressed({ currentTarget: field }: FocusEvent<HTMLInputElement>): void {
  if (!field.matches(':active')) field.select()
}
