/*
 * Holds one immutable state object and tells its listeners after a change, which makes subscribed
 * React components render again.
 */
import { useSyncExternalStore } from 'react'

/** A part of the page's state with the commands that change it. Views follow it through `useObserved`. */
export class Observable<State extends object> {
  #state: State
  readonly #listeners = new Set<() => void>()

  constructor(state: State) {
    this.#state = state
  }

  get state(): State {
    return this.#state
  }

  /**
   * An arrow field stays the same bound function, so React does not subscribe anew on each render.
   */
  readonly subscribe = (listener: () => void): (() => void) => {
    this.#listeners.add(listener)
    return () => this.#listeners.delete(listener)
  }

  protected set(changes: Partial<State>): void {
    const fields = Object.keys(changes) as (keyof State)[]
    // Setting equal values tells nobody, so views do not render for nothing.
    if (fields.every(field => changes[field] === this.#state[field])) return
    // React compares snapshots by identity, so a change needs a new object.
    this.#state = { ...this.#state, ...changes }
    for (const listener of this.#listeners) listener()
  }
}

export function useObserved<State extends object>(source: Observable<State>): State {
  return useSyncExternalStore(source.subscribe, () => source.state)
}
