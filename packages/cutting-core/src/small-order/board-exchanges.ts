/*
 * Searches small sets of boards from the best plan again while the rest stay as they are. Each
 * call of `step` either picks a set and builds a smaller search from its pieces and the stock left
 * to it, or moves that search on by one step. Improvements go back to the main search joined with
 * the kept boards, and later sets are drawn from whatever plan is best by then.
 */
import type { CuttingBin } from '../result/build-result.ts'
import type { SearchPhase } from '../search/records.ts'
import { CompletionSearch } from './completion-search.ts'
import { MaterialSearch } from './material-search.ts'

const STEPS_PER_EXCHANGE = 2000
const MOST_STRIDES = 12

/** Improves a plan by cutting one, two or three of its boards anew, as well as it can be done. */
export class BoardExchanges {
  readonly #search: MaterialSearch
  readonly #boards: number
  #chosen = 1
  #start = 0
  #stride = 0
  #kept: CuttingBin[] = []
  #part: MaterialSearch | undefined
  #partSearch: CompletionSearch | undefined
  #partBest: CuttingBin[] = []
  #steps = 0

  constructor(search: MaterialSearch) {
    this.#search = search
    this.#boards = search.best.length
  }

  get phase(): SearchPhase {
    return this.#chosen === 1 ? 'board-repacking' : 'board-exchange'
  }

  /** Takes up one set of boards or goes on with it; true when every set has been tried. */
  step(): boolean {
    if (this.#search.allProven) return true
    if (!this.#partSearch) {
      if (!this.#nextSet()) return true
      this.#takeUp()
      return false
    }
    const ended = this.#partSearch.step()
    // Must come before the part is dropped, as its last step may have found a better cut.
    this.#offer()
    if (ended || this.#part!.allProven || ++this.#steps >= STEPS_PER_EXCHANGE) this.#partSearch = undefined
    return false
  }

  /**
   * Goes through the strides of one start, then the next start, and only then adds a board to the
   * set. With 5 boards, pairs take strides 1 to 4 from start 0, then from start 1.
   */
  #nextSet(): boolean {
    const strides = this.#chosen === 1 ? 1 : Math.min(this.#boards - 1, MOST_STRIDES)
    if (++this.#stride > strides) {
      this.#stride = 1
      this.#start++
    }
    if (this.#start >= this.#boards) {
      this.#start = 0
      this.#chosen++
    }
    return this.#chosen <= Math.min(3, this.#boards)
  }

  #takeUp(): void {
    const { best, model } = this.#search
    // Positions can coincide: with 4 boards, start 0 and stride 2, three choices give 0, 2 and 0
    // again, so only two boards are cut anew.
    const positions = new Set<number>()
    for (let index = 0; index < this.#chosen; index++) {
      positions.add((this.#start + index * this.#stride) % best.length)
    }
    const boards = best.filter((_, position) => positions.has(position))
    this.#kept = best.filter((_, position) => !positions.has(position))
    const used = new Map<string, number>()
    for (const { stock } of this.#kept) used.set(stock.id, (used.get(stock.id) ?? 0) + 1)
    // Of a row with 5 boards, 3 of them kept, the part may cut 2.
    const stocks = model.stocks.map(stock =>
      stock.quantity === null ? stock : { ...stock, quantity: stock.quantity - (used.get(stock.id) ?? 0) },
    )
    const pieces = boards.flatMap(bin => bin.pieces)
    this.#part = new MaterialSearch(pieces, stocks, boards)
    this.#partBest = this.#part.best
    this.#partSearch = this.#part.allProven ? undefined : new CompletionSearch(this.#part, false)
    this.#steps = 0
  }

  #offer(): void {
    const { best } = this.#part!
    if (best === this.#partBest) return
    this.#partBest = best
    // The part works with reduced quantities, so its boards get their full stock rows back by id.
    const rows = new Map(this.#search.model.stocks.map(stock => [stock.id, stock]))
    this.#search.consider([...this.#kept, ...best.map(bin => ({ ...bin, stock: rows.get(bin.stock.id)! }))])
  }
}
