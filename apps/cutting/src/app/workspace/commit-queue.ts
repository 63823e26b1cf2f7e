interface Turn {
  field: string | undefined
  job: () => Promise<void>
  done: Promise<void>
}

/** Runs the page's work on the store one job after the other, in the order in which the user asked for it. */
export class CommitQueue {
  /** Jobs running or waiting. */
  pending = 0
  #idle: Promise<unknown> = Promise.resolve()
  #lastWaiting: Turn | undefined

  /**
   * A job that sets a whole `field` replaces the one before it while that still waits to set the same field, so
   * that a slow disk never falls behind the typing by more than one commit.
   */
  add(job: () => Promise<void>, field?: string): Promise<void> {
    if (field !== undefined && this.#lastWaiting?.field === field) {
      this.#lastWaiting.job = job
      return this.#lastWaiting.done
    }
    this.pending++
    const turn: Turn = { field, job, done: this.#idle.then(() => this.#run(turn)) }
    this.#lastWaiting = turn
    this.#idle = turn.done.catch(() => {})
    return turn.done
  }

  /** Resolves once all that is queued now has ended, in whichever way. */
  async settled(): Promise<void> {
    await this.#idle
  }

  async #run(turn: Turn): Promise<void> {
    if (this.#lastWaiting === turn) this.#lastWaiting = undefined
    try {
      await turn.job()
    } finally {
      this.pending--
    }
  }
}
