/** Tells the user's edits that reach the worker from all other calculations, for the usage statistics. */
export class PendingChange {
  #key?: string

  /** An edit leads from one calculation key to another. */
  changed(previousKey: string, nextKey: string): void {
    if (previousKey !== nextKey) this.#key = nextKey
  }

  /** Whether this is the request of the last edit, and it was posted. That is so at most once. */
  request(key: string, isPosted: boolean): boolean {
    if (key !== this.#key) return false
    this.#key = undefined
    return isPosted
  }
}
