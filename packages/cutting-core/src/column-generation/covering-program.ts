const TOLERANCE = 1e-9
const COLUMNS_AT_ONCE = 300

/**
 * A linear program that covers demands by columns at least cost, kept solved by the revised simplex method
 * with an explicit inverse. Rows are demands to reach or supplies not to exceed.
 */
export class CoveringProgram {
  readonly rows: number
  readonly #inverse: Float64Array
  /** The column in each place of the basis, and how much of it is used. */
  readonly basis: Int32Array
  readonly amounts: Float64Array
  readonly prices: Float64Array
  readonly #column: Float64Array
  readonly #pivotRow: Float64Array
  readonly #isBasic: boolean[] = []
  /** The columns that may come in, and the place among them where the last look ended. */
  #candidates: number[] = []
  #nextCandidate = 0
  readonly #costs: number[] = []
  readonly #entryStarts: number[] = [0]
  readonly #entryRows: number[] = []
  readonly #entryValues: number[] = []

  /**
   * Rows count as demands up to `demands`; an unmet one costs `penalty` a unit. What covers a demand may
   * serve the next one instead. That changes no optimum when demands go from the hardest to the easiest, but
   * keeps the prices in order, so that far fewer columns have to be tried.
   */
  constructor(rows: number, demands: number, penalty: number) {
    this.rows = rows
    this.#inverse = new Float64Array(rows * rows)
    this.basis = Int32Array.from({ length: rows }, (_, row) => row)
    this.amounts = new Float64Array(rows)
    this.prices = new Float64Array(rows)
    this.#column = new Float64Array(rows)
    this.#pivotRow = new Float64Array(rows)
    for (let row = 0; row < rows; row++) {
      this.addColumn([[row, 1]], row < demands ? penalty : 0)
      this.#isBasic[row] = true
      this.#inverse[row * rows + row] = 1
      this.prices[row] = row < demands ? penalty : 0
    }
    for (let row = 0; row < demands - 1; row++) {
      this.addColumn(
        [
          [row, -1],
          [row + 1, 1],
        ],
        0,
      )
    }
    this.addColumn([[demands - 1, -1]], 0)
  }

  get columns(): number {
    return this.#costs.length
  }

  addColumn(entries: Iterable<[row: number, value: number]>, cost: number): number {
    for (const [row, value] of entries) {
      this.#entryRows.push(row)
      this.#entryValues.push(value)
    }
    this.#entryStarts.push(this.#entryRows.length)
    this.#isBasic.push(false)
    this.#candidates.push(this.#costs.length)
    return this.#costs.push(cost) - 1
  }

  /** Sets what the rows demand or supply and keeps the basis, which may then need repair. */
  setDemands(demands: Float64Array): void {
    const { rows, amounts } = this
    const inverse = this.#inverse
    for (let place = 0; place < rows; place++) {
      let amount = 0
      for (let row = 0; row < rows; row++) amount += inverse[place * rows + row]! * demands[row]!
      amounts[place] = Math.abs(amount) < TOLERANCE ? 0 : amount
    }
  }

  #product(row: Float64Array, offset: number, column: number): number {
    let sum = 0
    const end = this.#entryStarts[column + 1]!
    for (let entry = this.#entryStarts[column]!; entry < end; entry++) {
      sum += row[offset + this.#entryRows[entry]!]! * this.#entryValues[entry]!
    }
    return sum
  }

  #reducedCost(column: number): number {
    return this.#costs[column]! - this.#product(this.prices, 0, column)
  }

  #exchange(place: number, entering: number): void {
    const { rows, amounts, prices } = this
    const inverse = this.#inverse
    const pivotRow = this.#pivotRow
    const column = this.#column
    const reduced = this.#reducedCost(entering)
    const pivot = column[place]!
    const own = place * rows
    for (let row = 0; row < rows; row++) {
      pivotRow[row] = inverse[own + row]! / pivot
      inverse[own + row] = pivotRow[row]!
    }
    const amount = amounts[place]! / pivot
    for (let other = 0; other < rows; other++) {
      const factor = column[other]!
      if (other === place || factor === 0) continue
      const offset = other * rows
      for (let row = 0; row < rows; row++) inverse[offset + row]! -= factor * pivotRow[row]!
      const rest = amounts[other]! - factor * amount
      amounts[other] = Math.abs(rest) < TOLERANCE ? 0 : rest
    }
    amounts[place] = amount
    for (let row = 0; row < rows; row++) prices[row]! += reduced * pivotRow[row]!
    this.#isBasic[this.basis[place]!] = false
    this.#isBasic[entering] = true
    this.basis[place] = entering
  }

  #expand(entering: number): void {
    const { rows } = this
    const inverse = this.#inverse
    const column = this.#column
    for (let place = 0; place < rows; place++) column[place] = this.#product(inverse, place * rows, entering)
  }

  /** Mends a basis that new demands have left with a negative amount; false when there is none. */
  repairStep(): boolean {
    const { rows, amounts } = this
    let place = -1
    let least = -1e-7
    for (let candidate = 0; candidate < rows; candidate++) {
      if (amounts[candidate]! < least) {
        least = amounts[candidate]!
        place = candidate
      }
    }
    if (place < 0) return false
    let entering = -1
    let bestRatio = Number.POSITIVE_INFINITY
    let steepest = 0
    for (const column of this.#candidates) {
      if (this.#isBasic[column]) continue
      const slope = this.#product(this.#inverse, place * rows, column)
      if (slope > -1e-7) continue
      const ratio = Math.max(0, this.#reducedCost(column)) / -slope
      // Of equal ratios the steepest keeps the inverse accurate.
      if (ratio < bestRatio - TOLERANCE || (ratio <= bestRatio + TOLERANCE && slope < steepest)) {
        bestRatio = Math.min(ratio, bestRatio)
        steepest = slope
        entering = column
      }
    }
    if (entering < 0) return false
    this.#expand(entering)
    this.#exchange(place, entering)
    return true
  }

  /** A column that saves something: the best of the next few hundred that have one; −1 when there is none. */
  #nextSaving(): number {
    let entering = -1
    let least = -1e-7
    const candidates = this.#candidates
    for (let looked = 0; looked < candidates.length; looked++) {
      if (entering >= 0 && looked % COLUMNS_AT_ONCE === 0) break
      if (this.#nextCandidate >= candidates.length) this.#nextCandidate = 0
      const column = candidates[this.#nextCandidate++]!
      if (this.#isBasic[column]) continue
      const reduced = this.#reducedCost(column)
      if (reduced < least) {
        least = reduced
        entering = column
      }
    }
    return entering
  }

  /** Forgets the columns that would cost much more than they save, but never the first so many. */
  dropCostlyColumns(kept: number, limit: number): void {
    this.#candidates = this.#candidates.filter(
      column => column < kept || this.#isBasic[column] || this.#reducedCost(column) < limit,
    )
  }

  /** Brings in a column that saves something; false when none of them does. */
  improveStep(): boolean {
    const entering = this.#nextSaving()
    if (entering < 0) return false
    this.#expand(entering)
    const { rows, amounts } = this
    const column = this.#column
    let place = -1
    let smallest = Number.POSITIVE_INFINITY
    for (let candidate = 0; candidate < rows; candidate++) {
      const slope = column[candidate]!
      if (slope <= 1e-7) continue
      const ratio = Math.max(0, amounts[candidate]!) / slope
      if (ratio < smallest - 1e-10 || (ratio < smallest + 1e-10 && slope > column[place]!)) {
        smallest = Math.min(ratio, smallest)
        place = candidate
      }
    }
    if (place < 0) return false
    this.#exchange(place, entering)
    return true
  }
}
