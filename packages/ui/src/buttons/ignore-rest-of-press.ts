const PRESSES = ['mousedown', 'click', 'dblclick', 'keydown'] as const

/**
 * For what opens or closes by a press. The rest of that press, the second click of a double click or a held key, would
 * press whatever now lies under the pointer or has the focus.
 */
export function ignoreRestOfPress(): void {
  const nextPress = new AbortController()
  function judge(event: MouseEvent | KeyboardEvent) {
    const isRest = event instanceof KeyboardEvent ? event.repeat : event.detail > 1
    if (!isRest) return nextPress.abort()
    event.preventDefault()
    event.stopImmediatePropagation()
  }
  for (const kind of PRESSES)
    document.addEventListener(kind, judge, { capture: true, signal: nextPress.signal })
}
