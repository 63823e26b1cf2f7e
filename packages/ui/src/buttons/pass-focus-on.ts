import { ignoreRestOfPress } from './ignore-rest-of-press.ts'

/** A notice is there for a moment only. */
const CONTROLS = ':is(a[href], button, input, select, textarea):not(:disabled, [role="alert"] *)'

/**
 * For the `ref` of a control that goes by its own press. Who pressed it by a key then is at what follows it, or else
 * at what stands before it.
 */
export function passFocusOn(control: HTMLElement | null) {
  return () => {
    if (!control?.matches(':focus-visible')) return
    const controls = [...(control.closest('dialog') ?? document).querySelectorAll<HTMLElement>(CONTROLS)]
    const place = controls.indexOf(control)
    const nearest = [...controls.slice(place), ...controls.slice(0, place).reverse()]
    queueMicrotask(() => {
      if (document.activeElement !== document.body) return
      nearest.find(other => other.tabIndex >= 0 && other.checkVisibility())?.focus()
      ignoreRestOfPress()
    })
  }
}
