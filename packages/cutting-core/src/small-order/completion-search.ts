import type { PlannedBoards } from '../column-generation/planned-boards.ts'
import { PatternWalk } from '../search/pattern-walk.ts'
import { BOARDS, FIRST_REMNANT, LENGTH, MINUS_PIECES, NEW_BOARDS, NEW_LENGTH } from '../search/score.ts'
import { StateMemo } from '../search/state-memo.ts'
import type { MaterialSearch } from './material-search.ts'
import { RemnantList } from './remnant-list.ts'
import { canHaveLongerRemnants } from './remnant-outlook.ts'
import { toBins } from './to-bins.ts'
import { uniformRow } from './uniform-profile.ts'

const MEMO_ENTRIES = 100_000
/** Remnants of a state that the memo can tell apart; states with more are not remembered. */
const MEMO_REMNANTS = 16

/**
 * Depth-first search that adds one whole board a level, each with a piece of the largest size left. When
 * it runs to its end the best plan is proven: in primary mode its pieces and new boards, else everything.
 *
 * The state of every level lies in preallocated arrays, so a search of any depth can stop after each step.
 */
export class CompletionSearch {
  readonly #search: MaterialSearch
  readonly #primary: boolean
  readonly #state: Int32Array
  readonly #counts: Int32Array
  readonly #boardsLeft: Int32Array
  readonly #rowOrder: Int32Array
  readonly #walk: PatternWalk
  readonly #remnants: RemnantList
  readonly #memo: StateMemo
  readonly #memoValue: Float64Array
  /** The row whose profile all boards share, or −1. */
  readonly #profile: number

  #depth = 0
  #arriving = true
  #ended = false

  // Totals of the boards above each level.
  readonly #placed: Int32Array
  readonly #newBoards: Int32Array
  readonly #boards: Int32Array
  readonly #newLength: Float64Array
  readonly #length: Float64Array
  readonly #waste: Float64Array
  // The choice made at each level: a board of a row, or the pieces of the largest size left out.
  readonly #group: Int32Array
  readonly #rowIndex: Int32Array
  readonly #leftOut: Int32Array
  readonly #remnant: Float64Array

  constructor(search: MaterialSearch, primary: boolean) {
    const { model } = search
    const { sizes, total, initialCounts, initialStock, unlimited } = model
    this.#search = search
    this.#primary = primary
    this.#state = new Int32Array(sizes.length + initialStock.length)
    this.#counts = this.#state.subarray(0, sizes.length)
    this.#boardsLeft = this.#state.subarray(sizes.length)
    this.#counts.set(initialCounts)
    this.#boardsLeft.set(initialStock)
    this.#rowOrder = this.#orderRows()
    this.#remnants = new RemnantList(total + 1)
    this.#profile = uniformRow(model)
    // How many boards are left of a row that cannot run out makes no difference between states.
    const limits = initialStock.map((boards, row) => (unlimited[row] ? 0 : boards))
    this.#memoValue = new Float64Array(primary ? 2 : 6 + MEMO_REMNANTS)
    this.#memo = new StateMemo([...initialCounts, ...limits], this.#memoValue.length, MEMO_ENTRIES)

    const levels = total + sizes.length + 2
    this.#walk = new PatternWalk(model, this.#counts, levels)
    this.#placed = new Int32Array(levels)
    this.#newBoards = new Int32Array(levels)
    this.#boards = new Int32Array(levels)
    this.#newLength = new Float64Array(levels)
    this.#length = new Float64Array(levels)
    this.#waste = new Float64Array(levels)
    this.#group = new Int32Array(levels)
    this.#rowIndex = new Int32Array(levels)
    this.#leftOut = new Int32Array(levels)
    this.#remnant = new Float64Array(levels)
  }

  /** Offcuts first; then, to save boards, the longest row or, to save length, the shortest. */
  #orderRows(): Int32Array {
    const { isNew, capacities, lengths, initialStock, unlimited, kerfs } = this.#search.model
    const order = Int32Array.from(initialStock.keys()).sort(
      (a, b) =>
        isNew[a]! - isNew[b]! ||
        (this.#primary ? capacities[b]! - capacities[a]! : lengths[a]! - lengths[b]!) ||
        a - b,
    )
    if (!this.#primary) return order
    // A longer row that never runs out holds whatever a shorter new one does.
    const longest = order.find(row => isNew[row] === 1 && unlimited[row] === 1 && initialStock[row]! > 0)
    if (longest === undefined) return order
    return order.filter(
      row =>
        row === longest ||
        !isNew[row] ||
        capacities[row]! > capacities[longest]! ||
        kerfs[row]! < kerfs[longest]!,
    )
  }

  /** Enters one state or tries one more board from one; true when the search has ended. */
  step(): boolean {
    if (this.#ended) return true
    const search = this.#search
    const primary = this.#primary
    if (search.allProven || (primary && search.primaryProven)) return this.#end()
    if (this.#arriving) {
      this.#arriving = false
      if (this.#isBetterThanBest()) search.consider(toBins(search.model, this.#chosenBoards()))
      if (this.#isExhausted()) return this.#leave()
      this.#rowIndex[this.#depth] = -1
      this.#leftOut[this.#depth] = 0
      return false
    }
    if (this.#nextPattern()) {
      this.#takeBoard()
      return false
    }
    return this.#leaveSizeOut() ? false : this.#leave()
  }

  #end(): true {
    this.#ended = true
    if (this.#primary) this.#search.provePrimary()
    else this.#search.proveAll()
    return true
  }

  #isBetterThanBest(): boolean {
    const depth = this.#depth
    const remnants = this.#remnants
    const best = this.#search.bestScore
    const difference =
      -this.#placed[depth]! - best[MINUS_PIECES]! ||
      this.#newBoards[depth]! - best[NEW_BOARDS]! ||
      this.#newLength[depth]! - best[NEW_LENGTH]! ||
      this.#boards[depth]! - best[BOARDS]! ||
      this.#length[depth]! - best[LENGTH]!
    if (difference !== 0) return difference < 0
    const boards = best[BOARDS]!
    for (let place = 0; place < boards; place++) {
      const longer = -remnants.at(place) - best[FIRST_REMNANT + place]!
      if (longer !== 0) return longer < 0
    }
    return this.#waste[depth]! < best[FIRST_REMNANT + boards]!
  }

  #chosenBoards(): PlannedBoards[] {
    const boards: PlannedBoards[] = []
    for (let level = 0; level < this.#depth; level++) {
      if (this.#leftOut[level]! > 0) continue
      const counts = this.#walk.entries(level)
      boards.push({ row: this.#rowOrder[this.#rowIndex[level]!]!, counts, copies: 1 })
    }
    return boards
  }

  /** Whether nothing better than the best plan can follow from the state at this level. */
  #isExhausted(): boolean {
    const depth = this.#depth
    const counts = this.#counts
    const { bounds, mostPieces, placed: bestPlaced } = this.#search
    const placed = this.#placed[depth]!
    const reachable = Math.min(mostPieces, placed + bounds.upperCount(counts, this.#boardsLeft))
    if (reachable < bestPlaced) return true
    const group = counts.findIndex(count => count > 0)
    if (group < 0) return true
    this.#group[depth] = group
    if (reachable === bestPlaced && !this.#canBeBetter(bestPlaced - placed)) return true
    return this.#isRemembered()
  }

  /** Whether a plan that places `missing` more pieces, and so as many as the best one, may still be better. */
  #canBeBetter(missing: number): boolean {
    const depth = this.#depth
    const { bounds, model, bestScore } = this.#search
    const usedNew = this.#newBoards[depth]!
    const more = bounds.newBounds(this.#counts, this.#boardsLeft, missing)
    const newBoards = usedNew + more
    if (this.#primary) return newBoards < bestScore[NEW_BOARDS]!
    if (newBoards > bestScore[NEW_BOARDS]!) return false
    if (model.hasWarehouse)
      return usedNew < bestScore[NEW_BOARDS]! || this.#newLength[depth]! <= bestScore[NEW_LENGTH]!
    if (this.#boards[depth]! + more !== bestScore[BOARDS]) return true
    const length = this.#length[depth]! + bounds.cheapest(this.#boardsLeft, more)
    return length <= bestScore[LENGTH]! && this.#remnantsCanGrow(more)
  }

  #remnantsCanGrow(boardsToCome: number): boolean {
    const profile = this.#profile
    const counts = this.#counts
    const remnants = this.#remnants
    const search = this.#search
    if (profile < 0 || search.placed < search.model.total) return true
    return canHaveLongerRemnants(search.model, profile, counts, boardsToCome, remnants, search.bestScore)
  }

  #isRemembered(): boolean {
    const depth = this.#depth
    const memoValue = this.#memoValue
    const remnants = this.#remnants
    memoValue[0] = -this.#placed[depth]!
    memoValue[1] = this.#newBoards[depth]!
    if (!this.#primary) {
      if (remnants.size > MEMO_REMNANTS) return false
      memoValue[2] = this.#newLength[depth]!
      memoValue[3] = this.#boards[depth]!
      memoValue[4] = this.#length[depth]!
      for (let place = 0; place < MEMO_REMNANTS; place++) memoValue[5 + place] = -remnants.at(place)
      memoValue[5 + MEMO_REMNANTS] = this.#waste[depth]!
    }
    return this.#memo.covers(this.#state, memoValue)
  }

  #nextPattern(): boolean {
    const depth = this.#depth
    const walk = this.#walk
    const rowOrder = this.#rowOrder
    if (this.#rowIndex[depth]! >= 0 && walk.advance(depth)) return true
    const { capacities, sizes } = this.#search.model
    const size = sizes[this.#group[depth]!]!
    while (++this.#rowIndex[depth]! < rowOrder.length) {
      const row = rowOrder[this.#rowIndex[depth]!]!
      if (this.#boardsLeft[row]! > 0 && capacities[row]! >= size) {
        walk.start(depth, row, this.#group[depth]!)
        return true
      }
    }
    return false
  }

  /** Cuts a board to the level's pattern and goes one level down, unless another pattern does all it does. */
  #takeBoard(): void {
    const depth = this.#depth
    const walk = this.#walk
    const { lengths, trims, kerfs, thresholds, isNew } = this.#search.model
    walk.take(depth)
    if (this.#primary && walk.isDominated(depth)) {
      walk.putBack(depth)
      return
    }
    const row = this.#rowOrder[this.#rowIndex[depth]!]!
    this.#boardsLeft[row]!--
    const rest = walk.roomLeft(depth)
    const pieces = walk.pieceCount(depth)
    const remnant = Math.max(0, rest - kerfs[row]!)
    const reusable = remnant > 0 && remnant >= thresholds[row]! ? remnant : 0
    const cuts = (pieces - 1) * kerfs[row]! + rest - remnant
    this.#remnant[depth] = reusable
    this.#remnants.add(reusable)

    const below = depth + 1
    this.#placed[below] = this.#placed[depth]! + pieces
    this.#newBoards[below] = this.#newBoards[depth]! + isNew[row]!
    this.#boards[below] = this.#boards[depth]! + 1
    this.#newLength[below] = this.#newLength[depth]! + (isNew[row] ? lengths[row]! : 0)
    this.#length[below] = this.#length[depth]! + lengths[row]!
    this.#waste[below] = this.#waste[depth]! + trims[row]! + cuts + remnant - reusable
    this.#depth = below
    this.#arriving = true
  }

  /** When not all pieces can be placed, a better plan may do without the largest size left. */
  #leaveSizeOut(): boolean {
    const depth = this.#depth
    const search = this.#search
    const counts = this.#counts
    if (search.placed >= search.model.total) return false
    const group = this.#group[depth]!
    this.#leftOut[depth] = counts[group]!
    counts[group] = 0
    const below = depth + 1
    for (const totals of [
      this.#placed,
      this.#newBoards,
      this.#boards,
      this.#newLength,
      this.#length,
      this.#waste,
    ]) {
      totals[below] = totals[depth]!
    }
    this.#walk.skip(depth)
    this.#depth = below
    this.#arriving = true
    return true
  }

  /** Goes back to the last level that still has boards to try; true when there is none. */
  #leave(): boolean {
    while (this.#depth > 0) {
      const depth = --this.#depth
      if (this.#leftOut[depth] === 0) {
        this.#walk.putBack(depth)
        this.#boardsLeft[this.#rowOrder[this.#rowIndex[depth]!]!]!++
        this.#remnants.remove(this.#remnant[depth]!)
        return false
      }
      this.#counts[this.#group[depth]!] = this.#leftOut[depth]!
    }
    return this.#end()
  }
}
