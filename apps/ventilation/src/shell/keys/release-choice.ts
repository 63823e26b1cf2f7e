const CHOICES = 'select, [type="radio"]'

/**
 * Gives the keys back to the drawing once something was chosen with the pointer. Who chooses with the keys may go on
 * with them.
 */
export function releaseChoices(signal: AbortSignal): void {
  let pressedOn: EventTarget | null = null
  addEventListener('keydown', ({ target }) => (pressedOn = target), { capture: true, signal })
  addEventListener('keyup', () => (pressedOn = null), { capture: true, signal })
  addEventListener(
    'change',
    ({ target }) => {
      if (target === pressedOn || !(target instanceof HTMLElement)) return
      if (target.matches(CHOICES) && !target.closest('dialog')) target.blur()
    },
    { signal },
  )
}
