import type { MouseEventHandler } from 'react'

/**
 * For a button that adds or deletes without asking. A double click would add the same rows twice, or delete the row
 * that has just moved under the pointer.
 */
export function oncePerDoubleClick(action: () => void): MouseEventHandler {
  return event => {
    if (event.detail !== 2) action()
  }
}
