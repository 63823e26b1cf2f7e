/** A tap is a Ctrl key that goes down and comes up with no other key in between. */
class CtrlTapDetector {
  #pressed?: string
  #used = false

  keyDown(code: string, repeat = false): void {
    const isCtrl = code === 'ControlLeft' || code === 'ControlRight'
    if (isCtrl && repeat) return
    if (this.#pressed) this.#used = true
    else if (isCtrl) this.#pressed = code
  }

  /** True when this ends a tap. */
  keyUp(code: string): boolean {
    if (code !== this.#pressed) return false
    const tapped = !this.#used
    this.reset()
    return tapped
  }

  reset(): void {
    this.#pressed = undefined
    this.#used = false
  }
}

/** Gives the function that stops listening. */
export function listenCtrlTap(
  target: EventTarget,
  accepts: (event: KeyboardEvent) => boolean,
  onTap: () => void,
): () => void {
  const detector = new CtrlTapDetector()
  const listening = new AbortController()
  const { signal } = listening
  const onKey = (anyEvent: Event) => {
    const event = anyEvent as KeyboardEvent
    if (!accepts(event)) detector.reset()
    else if (event.type === 'keydown') detector.keyDown(event.code, event.repeat)
    else if (detector.keyUp(event.code)) onTap()
  }
  for (const type of ['keydown', 'keyup']) target.addEventListener(type, onKey, { capture: true, signal })
  for (const type of ['blur', 'pointerdown'])
    target.addEventListener(type, () => detector.reset(), { signal })
  return () => listening.abort()
}
