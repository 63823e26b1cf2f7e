import { historyDirectionOf } from '@marlox/ui'

/** Whose a key is: the drawing's, the measurement field's, or that of some other field, menu or dialog. */
export type KeyOwner = 'drawing' | 'measurement' | 'other'

const OTHER_OWNERS = 'input, select, textarea, [role="menu"], [aria-haspopup="menu"][aria-expanded="true"]'

export function keyOwner(event: KeyboardEvent): KeyOwner {
  const { target } = event
  if (document.querySelector('dialog:modal')) return 'other'
  if (!(target instanceof Element)) return 'drawing'
  if (target.closest('[data-measurement-field]')) return 'measurement'
  // A field keeps the undo key to itself while something is typed into it.
  if (target.matches('input') && historyDirectionOf(event)) return 'drawing'
  return target.closest(OTHER_OWNERS) ? 'other' : 'drawing'
}
