type Interval = [from: number, to: number]

/** The most stretches that an event may carry. */
const KEPT_STRETCHES = 64

/** Sorted intervals without overlaps; touching ones become one. */
export function mergeIntervals(pairs: readonly Interval[]): Interval[] {
  const merged: Interval[] = []
  for (const [from, to] of pairs.filter(([from, to]) => to >= from).sort((a, b) => a[0] - b[0])) {
    const last = merged.at(-1)
    if (last && from <= last[1]) last[1] = Math.max(last[1], to)
    else merged.push([from, to])
  }
  return merged
}

/** The intervals as far as they lie within a session. */
export function sinceStart(visible: readonly Interval[], startedAt: number): Interval[] {
  return visible
    .map(([from, to]): Interval => [Math.max(from, startedAt), to])
    .filter(([from, to]) => to >= from)
}

/** When a page was visible during the current session. */
export class VisibleTime {
  /** Start of the current stretch, none while the page is hidden. */
  start?: number
  #completed: Interval[] = []
  #complete = true

  /** What an event made now tells of the session. */
  report(now: number): { visible: Interval[]; visibilityComplete: boolean } {
    const stretches =
      this.start === undefined
        ? this.#completed
        : mergeIntervals([...this.#completed, [Math.min(this.start, now), now]])
    return {
      visible: stretches.slice(0, KEPT_STRETCHES),
      visibilityComplete: this.#complete && stretches.length <= KEPT_STRETCHES,
    }
  }

  /** Ends the current stretch. */
  hide(now: number): void {
    const { visible, visibilityComplete } = this.report(Math.max(this.start ?? now, now))
    this.#completed = visible
    this.#complete = visibilityComplete
    this.start = undefined
  }

  /** Forgets what lies before a new session. */
  beginSession(startedAt: number): void {
    this.#completed = []
    this.#complete = true
    if (this.start !== undefined) this.start = Math.max(this.start, startedAt)
  }

  clear(): void {
    this.#completed = []
    this.#complete = true
    this.start = undefined
  }
}
