import { BOARDS, FIRST_REMNANT, LENGTH, MINUS_PIECES, NEW_BOARDS, NEW_LENGTH } from '../search/score.ts'
import type { PatternNumbers, PlanEntry } from './problem.ts'

/**
 * The objective as one vector, smaller is better: −pieces, new boards, their length, boards, their length,
 * then −remnant and −boards of each reusable remnant from the longest down, 0 after the last, and the waste.
 */
export class PlanScore {
  pieces = 0
  newBoards = 0
  newLength = 0
  boards = 0
  length = 0
  waste = 0
  /** Reusable remnants with their boards, from the longest down. */
  readonly #remnants: { remnant: number; boards: number }[] = []
  readonly #numbers: PatternNumbers

  constructor(numbers: PatternNumbers, plan: PlanEntry[] = []) {
    this.#numbers = numbers
    for (const entry of plan) this.#add(entry)
  }

  #add({ stock, counts, copies }: PlanEntry): void {
    const { sizes, capacities, kerfs } = this.#numbers
    let pieces = 0
    let free = capacities[stock]! + kerfs[stock]!
    for (const [group, count] of counts) {
      pieces += count
      free -= count * (sizes[group]! + kerfs[stock]!)
    }
    this.addBoards(stock, pieces, free, copies)
  }

  /** Counts boards of a row in, or out when negative: their pieces, and what is free after the last. */
  addBoards(stock: number, pieces: number, free: number, boards: number): void {
    const { lengths, kerfs, thresholds, isNew } = this.#numbers
    const kerf = kerfs[stock]!
    const remnant = Math.max(0, free - kerf)
    const reusable = remnant > 0 && remnant >= thresholds[stock]! ? remnant : 0
    const partLength = this.#numbers.capacities[stock]! - free - (pieces - 1) * kerf
    this.pieces += boards * pieces
    this.boards += boards
    this.length += boards * lengths[stock]!
    if (isNew[stock]) {
      this.newBoards += boards
      this.newLength += boards * lengths[stock]!
    }
    this.waste += boards * (lengths[stock]! - partLength - reusable)
    if (reusable > 0) this.#addRemnant(reusable, boards)
  }

  #addRemnant(remnant: number, boards: number): void {
    const remnants = this.#remnants
    let place = remnants.length
    while (place > 0 && remnants[place - 1]!.remnant <= remnant) place--
    const same = remnants[place]
    if (same?.remnant !== remnant) remnants.splice(place, 0, { remnant, boards })
    else if (same.boards + boards === 0) remnants.splice(place, 1)
    else same.boards += boards
  }

  /** Writes the vector; gives its length, or −1 when the target is too short for it. */
  write(target: Float64Array | number[], room = Number.POSITIVE_INFINITY): number {
    const remnants = this.#remnants
    if (FIRST_REMNANT + 2 * remnants.length + 2 > room) return -1
    target[MINUS_PIECES] = -this.pieces
    target[NEW_BOARDS] = this.newBoards
    target[NEW_LENGTH] = this.newLength
    target[BOARDS] = this.boards
    target[LENGTH] = this.length
    let end = FIRST_REMNANT
    for (const { remnant, boards } of remnants) {
      target[end++] = -remnant
      target[end++] = -boards
    }
    target[end++] = 0
    target[end++] = this.waste
    return end
  }

  toVector(): number[] {
    const vector: number[] = []
    this.write(vector)
    return vector
  }

  /** Whether the plan is better than one of the given vector. */
  isBetterThan(vector: number[]): boolean {
    const difference =
      -this.pieces - vector[MINUS_PIECES]! ||
      this.newBoards - vector[NEW_BOARDS]! ||
      this.newLength - vector[NEW_LENGTH]! ||
      this.boards - vector[BOARDS]! ||
      this.length - vector[LENGTH]!
    if (difference !== 0) return difference < 0
    let place = FIRST_REMNANT
    for (const { remnant, boards } of this.#remnants) {
      const longer = -remnant - vector[place++]! || -boards - vector[place++]!
      if (longer !== 0) return longer < 0
    }
    return (-vector[place]! || this.waste - vector[place + 1]!) < 0
  }
}
