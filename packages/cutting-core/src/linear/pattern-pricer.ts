import { greatestCommonDivisor } from '../order/lengths.ts'

const mostCells = 200_000
const mostChoices = 24_000_000

/**
 * Finds the most valuable set of pieces for a board of any capacity: a bounded knapsack over a scale of
 * the common divisor, one size a step.
 */
export class PatternPricer {
  /** False when the scale is too fine for a table. */
  readonly feasible: boolean
  private readonly weights: Int32Array
  private readonly unit: number
  private readonly cells: number
  /** Most value within each capacity, and the pieces of each size behind it. */
  private readonly value: Float64Array
  private readonly taken: Uint16Array
  private group = 0

  /** `sizes` with a kerf each, for boards of up to `room` (capacity and one kerf). */
  constructor(sizes: Float64Array, kerf: number, room: number) {
    this.unit = sizes.reduce((divisor, size) => greatestCommonDivisor(divisor, size + kerf), 0)
    this.cells = Math.floor(room / this.unit)
    this.feasible = this.cells <= mostCells && (this.cells + 1) * sizes.length <= mostChoices
    const cells = this.feasible ? this.cells + 1 : 0
    this.weights = Int32Array.from(sizes, size => (size + kerf) / this.unit)
    this.value = new Float64Array(cells)
    this.taken = new Uint16Array(cells * sizes.length)
  }

  restart(): void {
    this.value.fill(0)
    this.group = 0
  }

  /** Weighs up the pieces of one more size; true when all have been. */
  step(counts: Int32Array, values: Float64Array): boolean {
    const group = this.group++
    if (group >= this.weights.length) return true
    const { cells, value } = this
    const weight = this.weights[group]!
    const gain = values[group]!
    const taken = this.taken.subarray(group * (cells + 1), (group + 1) * (cells + 1))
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

  private cellOf(room: number): number {
    return Math.floor(room / this.unit)
  }

  mostValue(room: number): number {
    return this.value[this.cellOf(room)]!
  }

  /** The pieces of each size that make up the most value. */
  pattern(room: number): [group: number, pieces: number][] {
    const pattern: [number, number][] = []
    let cell = this.cellOf(room)
    for (let group = this.weights.length - 1; group >= 0; group--) {
      const pieces = this.taken[group * (this.cells + 1) + cell]!
      if (pieces === 0) continue
      pattern.push([group, pieces])
      cell -= pieces * this.weights[group]!
    }
    return pattern.reverse()
  }
}
