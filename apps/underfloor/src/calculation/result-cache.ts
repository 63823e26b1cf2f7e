import type { SectionReply } from '@marlox/underfloor-core'

export type SectionAnswer = Pick<SectionReply, 'result' | 'issue' | 'selected'>

const CAPACITY = 12

/** The latest answers by their cache keys. The one stored first goes first, however often it is read. */
export class ResultCache {
  readonly #answers = new Map<string, SectionAnswer>()

  get(cacheKey: string): SectionAnswer | undefined {
    return this.#answers.get(cacheKey)
  }

  set(cacheKey: string, answer: SectionAnswer): void {
    this.#answers.set(cacheKey, answer)
    if (this.#answers.size > CAPACITY) this.#answers.delete(this.#answers.keys().next().value!)
  }
}
