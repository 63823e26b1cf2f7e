import { PatternWalk } from '../search/pattern-walk.ts'
import { MINUS_PIECES, NEW_BOARDS } from '../search/score.ts'
import { StateMemo } from '../search/state-memo.ts'
import { PlanScore } from './plan-score.ts'
import type { PatternNumbers, PlanEntry } from './problem.ts'

const MOST_FRAMES = 2000
const MEMO_ENTRIES = 2000
/** States are remembered only near the top, where they cut off most. */
const MEMO_DEPTH = 20
const MEMO_LENGTH = 7 + 2 * MEMO_DEPTH

/** The best plan that a search has to beat. */
export interface PlanRecord {
  /** As `PlanScore` writes it. */
  readonly score: number[]
  /** Takes a better plan; the search goes on changing the entries' list, not the entries. */
  accept(plan: PlanEntry[]): void
}

/**
 * Depth-first search that adds one pattern a level, on as many boards as possible first. In proof mode it
 * only tries what could save a new board. The state of each level lies in preallocated arrays.
 */
export class PatternSearch {
  /** A plan was too deep to follow, so that the end of the search proves nothing. */
  capped = false
  readonly #numbers: PatternNumbers
  readonly #record: PlanRecord
  readonly #proof: boolean
  readonly #allNew: boolean
  readonly #state: Int32Array
  readonly #counts: Int32Array
  readonly #available: Int32Array
  readonly #walk: PatternWalk
  readonly #score: PlanScore
  readonly #memo: StateMemo
  readonly #memoValue = new Float64Array(MEMO_LENGTH)
  readonly #frames: number

  #depth = 0
  #arriving = true
  #ended = false
  #left: number
  readonly #group: Int32Array
  readonly #stock: Int32Array
  readonly #copies: Int32Array
  readonly #leftOut: Int32Array

  constructor(numbers: PatternNumbers, record: PlanRecord, proof: boolean) {
    const { initialCounts, initialStock, unlimited, isNew } = numbers
    this.#numbers = numbers
    this.#record = record
    this.#proof = proof
    this.#allNew = isNew.every(flag => flag === 1)
    this.#state = new Int32Array(initialCounts.length + initialStock.length)
    this.#counts = this.#state.subarray(0, initialCounts.length)
    this.#available = this.#state.subarray(initialCounts.length)
    this.#counts.set(initialCounts)
    this.#available.set(initialStock)
    this.#left = numbers.total
    this.#score = new PlanScore(numbers)
    // How many boards are left of a row that cannot run out makes no difference between states.
    const limits = initialStock.map((boards, row) => (unlimited[row] ? 0 : boards))
    this.#memo = new StateMemo([...initialCounts, ...limits], MEMO_LENGTH, MEMO_ENTRIES)

    this.#frames = Math.min(MOST_FRAMES, numbers.total + initialCounts.length + 2)
    this.#walk = new PatternWalk(numbers, this.#counts, this.#frames)
    this.#group = new Int32Array(this.#frames)
    this.#stock = new Int32Array(this.#frames)
    this.#copies = new Int32Array(this.#frames)
    this.#leftOut = new Int32Array(this.#frames)
  }

  /** Enters one state or tries one more pattern from one; true when the search has ended. */
  step(): boolean {
    if (this.#ended) return true
    const depth = this.#depth
    if (this.#arriving) {
      this.#arriving = false
      if (this.#score.isBetterThan(this.#record.score)) this.#record.accept(this.#plan())
      if (this.#isExhausted()) return this.#leave()
      this.#stock[depth] = -1
      this.#copies[depth] = 0
      this.#leftOut[depth] = 0
      return false
    }
    if (this.#nextCopies() || this.#nextPattern()) {
      this.#takeBoards()
      return false
    }
    return this.#leaveSizeOut() ? false : this.#leave()
  }

  #plan(): PlanEntry[] {
    const plan: PlanEntry[] = []
    for (let level = 0; level < this.#depth; level++) {
      if (this.#leftOut[level]! > 0) continue
      plan.push({
        stock: this.#stock[level]!,
        counts: this.#walk.entries(level),
        copies: this.#copies[level]!,
      })
    }
    return plan
  }

  #isExhausted(): boolean {
    const score = this.#score
    const record = this.#record
    const left = this.#left
    const depth = this.#depth
    const bestPieces = -record.score[MINUS_PIECES]!
    const reachable = score.pieces + left
    if (reachable < bestPieces) return true
    if (reachable === bestPieces) {
      const more = score.newBoards - record.score[NEW_BOARDS]!
      if (more > 0 || (more === 0 && this.#proof && this.#allNew)) return true
    }
    const group = this.#counts.findIndex(count => count > 0)
    if (group < 0) return true
    this.#group[depth] = group
    if (depth > MEMO_DEPTH) return false
    const length = score.write(this.#memoValue, MEMO_LENGTH)
    if (length < 0) return false
    this.#memoValue.fill(0, length)
    return this.#memo.covers(this.#state, this.#memoValue)
  }

  /** The same pattern on one board fewer. */
  #nextCopies(): boolean {
    const depth = this.#depth
    if (this.#stock[depth]! < 0 || this.#copies[depth]! <= 1) return false
    this.#copies[depth]!--
    return true
  }

  #nextPattern(): boolean {
    const depth = this.#depth
    const walk = this.#walk
    const available = this.#available
    const { sizes, capacities, groupMaterials, rowMaterials } = this.#numbers
    const group = this.#group[depth]!
    let found = this.#stock[depth]! >= 0 && walk.advance(depth)
    while (!found && ++this.#stock[depth]! < available.length) {
      const stock = this.#stock[depth]!
      if (available[stock] === 0 || rowMaterials[stock] !== groupMaterials[group]) continue
      if (capacities[stock]! < sizes[group]!) continue
      walk.start(depth, stock, group)
      found = true
    }
    if (found) this.#copies[depth] = Math.min(available[this.#stock[depth]!]!, walk.mostCopies(depth))
    return found
  }

  /** Goes one level down with the level's pattern, unless another pattern does all it does. */
  #takeBoards(): void {
    const depth = this.#depth
    const walk = this.#walk
    const copies = this.#copies[depth]!
    walk.take(depth, copies)
    const hopeless = this.#proof && walk.isDominated(depth)
    if (depth + 1 >= this.#frames) this.capped = true
    if (hopeless || depth + 1 >= this.#frames) {
      walk.putBack(depth, copies)
      return
    }
    const stock = this.#stock[depth]!
    const pieces = walk.pieceCount(depth)
    this.#available[stock]! -= copies
    this.#score.addBoards(stock, pieces, walk.roomLeft(depth), copies)
    this.#left -= pieces * copies
    this.#depth++
    this.#arriving = true
  }

  /** When not all pieces can be placed, a better plan may do without the largest size left. */
  #leaveSizeOut(): boolean {
    const depth = this.#depth
    const counts = this.#counts
    if (-this.#record.score[MINUS_PIECES]! >= this.#numbers.total) return false
    if (depth + 1 >= this.#frames) {
      this.capped = true
      return false
    }
    const group = this.#group[depth]!
    this.#leftOut[depth] = counts[group]!
    this.#left -= counts[group]!
    counts[group] = 0
    this.#walk.skip(depth)
    this.#depth++
    this.#arriving = true
    return true
  }

  /** Goes back to the last level that still has patterns to try; true when there is none. */
  #leave(): boolean {
    while (this.#depth > 0) {
      const depth = --this.#depth
      if (this.#leftOut[depth] === 0) {
        const copies = this.#copies[depth]!
        const stock = this.#stock[depth]!
        const pieces = this.#walk.pieceCount(depth)
        this.#walk.putBack(depth, copies)
        this.#available[stock]! += copies
        this.#score.addBoards(stock, pieces, this.#walk.roomLeft(depth), -copies)
        this.#left += pieces * copies
        return false
      }
      this.#counts[this.#group[depth]!] = this.#leftOut[depth]!
      this.#left += this.#leftOut[depth]!
    }
    this.#ended = true
    return true
  }
}
