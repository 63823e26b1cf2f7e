import type { KeyboardEvent, MouseEvent } from 'react'
import { passFocusOn } from './pass-focus-on.ts'

/**
 * For a button that adds, deletes or saves a file without asking. The further clicks of a quick series and a held key
 * would do so again, or delete what has just moved under the pointer.
 */
export function oncePerPress<Element>(action: (event: MouseEvent<Element>) => void) {
  return {
    ref: passFocusOn,
    onClick(event: MouseEvent<Element>) {
      if (event.detail < 2) action(event)
    },
    onKeyDown(event: KeyboardEvent<Element>) {
      if (event.repeat && event.key === 'Enter') event.preventDefault()
    },
  }
}
