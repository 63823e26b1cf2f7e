import type { KeyboardEvent } from 'react'

/**
 * The Tab key leads from number to number of a row, so that none that is typed next is lost on a button between them.
 * Backwards it also reaches these.
 */
export function goToNextNumber(event: KeyboardEvent<HTMLElement>): void {
  if (event.key !== 'Tab' || event.shiftKey) return
  const numbers = [...event.currentTarget.querySelectorAll<HTMLInputElement>('.ui-number:enabled')]
  const index = numbers.indexOf(event.target as HTMLInputElement)
  const next = numbers[index + 1]
  if (index < 0 || !next) return
  event.preventDefault()
  next.focus()
  next.select()
}
