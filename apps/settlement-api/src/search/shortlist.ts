import { comparePlaces } from '@marlox/climate-selector/search-text'

interface Entry<Value> {
  score: number
  id: string
  locality: string
  value: Value
}

/** The best of many search candidates, in the order in which the user sees them. */
export class Shortlist<Value> {
  #entries: Entry<Value>[] = []
  #limit: number

  constructor(limit: number) {
    this.#limit = limit
  }

  /** A candidate below this score has no place in the list. */
  get lowestScore(): number {
    return this.#entries.length < this.#limit ? -Infinity : (this.#entries.at(-1) as Entry<Value>).score
  }

  add(entry: Entry<Value>): void {
    const entries = this.#entries
    let at = entries.length
    while (at > 0 && isBefore(entry, entries[at - 1] as Entry<Value>)) at--
    if (at >= this.#limit) return
    entries.splice(at, 0, entry)
    if (entries.length > this.#limit) entries.pop()
  }

  get values(): Value[] {
    return this.#entries.map(entry => entry.value)
  }
}

function isBefore(a: Entry<unknown>, b: Entry<unknown>): boolean {
  return a.score > b.score || (a.score === b.score && comparePlaces(a, b) < 0)
}
