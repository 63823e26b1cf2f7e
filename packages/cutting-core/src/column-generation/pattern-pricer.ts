import { greatestCommonDivisor } from '../order/lengths.ts'

/** Pieces of one size on a board that a table can hold. */
const MOST_PIECES = 65_535

/** The large tables of the pricers of one planner, which work in turn: one table for each kerf serves all. */
export class PricingTables {
  readonly #tables = new Map<number, Uint16Array>()

  forKerf(kerf: number, length: number): Uint16Array {
    const known = this.#tables.get(kerf)
    if (known && known.length >= length) return known
    const table = new Uint16Array(length)
    this.#tables.set(kerf, table)
    return table
  }
}

/**
 * Finds the most valuable set of pieces for a board of any capacity: a bounded knapsack over whole cells of
 * length, one size a step.
 */
export class PatternPricer {
  /** False when lengths are rounded up to cells, so that better sets may be missed. */
  readonly isExact: boolean
  readonly #weights: Int32Array
  readonly #unit: number
  readonly cells: number
  /** Most value within each capacity, and the pieces of each size behind it. */
  readonly #value: Float64Array
  #taken: Uint16Array = new Uint16Array(0)
  readonly #kerf: number
  readonly #tables: PricingTables
  #group = 0

  /** `sizes` with a kerf each, for boards of up to `room` (capacity and one kerf). */
  constructor(sizes: Float64Array, kerf: number, room: number, mostCells: number, tables: PricingTables) {
    this.#kerf = kerf
    this.#tables = tables
    const divisor = sizes.reduce((common, size) => greatestCommonDivisor(common, size + kerf), 0)
    const smallest = (sizes.at(-1)! + kerf) / divisor
    const limit = Math.min(mostCells, smallest * MOST_PIECES)
    const coarseness = Math.max(1, Math.ceil(room / divisor / limit))
    this.isExact = coarseness === 1
    this.#unit = divisor * coarseness
    this.cells = Math.floor(room / this.#unit)
    this.#weights = Int32Array.from(sizes, size =>
      Math.min(Math.ceil((size + kerf) / this.#unit), this.cells + 1),
    )
    this.#value = new Float64Array(this.cells + 1)
  }

  restart(): void {
    this.#taken = this.#tables.forKerf(this.#kerf, (this.cells + 1) * this.#weights.length)
    this.#value.fill(0)
    this.#group = 0
  }

  /** Weighs up the pieces of one more size; true when all have been. */
  step(counts: Int32Array, values: Float64Array): boolean {
    const group = this.#group++
    if (group >= this.#weights.length) return true
    const { cells } = this
    const value = this.#value
    const weight = this.#weights[group]!
    const gain = values[group]!
    const taken = this.#taken.subarray(group * (cells + 1), (group + 1) * (cells + 1))
    taken.fill(0)
    const fitting = Math.floor(cells / weight)
    if (gain <= 0 || counts[group] === 0) return false
    if (counts[group]! >= fitting) {
      for (let cell = weight; cell <= cells; cell++) {
        const more = value[cell - weight]! + gain
        if (more > value[cell]!) {
          value[cell] = more
          taken[cell] = taken[cell - weight]! + 1
        }
      }
      return false
    }
    let left = counts[group]!
    for (let chunk = 1; left > 0; chunk *= 2) {
      const pieces = Math.min(chunk, left)
      const step = pieces * weight
      const added = pieces * gain
      for (let cell = cells; cell >= step; cell--) {
        const more = value[cell - step]! + added
        if (more > value[cell]!) {
          value[cell] = more
          taken[cell] = taken[cell - step]! + pieces
        }
      }
      left -= pieces
    }
    return false
  }

  #cellOf(room: number): number {
    return Math.floor(room / this.#unit)
  }

  mostValue(room: number): number {
    return this.#value[this.#cellOf(room)]!
  }

  /** The pieces of each size that make up the most value, from the longest down. */
  pattern(room: number): [group: number, pieces: number][] {
    return this.#patternIn(this.#cellOf(room))
  }

  /** Value of the best pattern that holds one more piece of the group than it would by itself. */
  mostValueWith(group: number, room: number, worth: number): number {
    const cell = this.#cellOf(room) - this.#weights[group]!
    return cell < 0 ? 0 : this.#value[cell]! + worth
  }

  patternWith(group: number, room: number): [group: number, pieces: number][] {
    const pattern = this.#patternIn(this.#cellOf(room) - this.#weights[group]!)
    const own = pattern.find(([other]) => other === group)
    if (own) own[1]++
    else pattern.push([group, 1])
    return pattern.sort(([a], [b]) => a - b)
  }

  #patternIn(capacity: number): [group: number, pieces: number][] {
    const pattern: [number, number][] = []
    let cell = capacity
    for (let group = this.#weights.length - 1; group >= 0; group--) {
      const pieces = this.#taken[group * (this.cells + 1) + cell]!
      if (pieces === 0) continue
      pattern.push([group, pieces])
      cell -= pieces * this.#weights[group]!
    }
    return pattern.reverse()
  }
}
