/*
 * Factors a grid matrix once, so that many right sides can then be solved by two sweeps over the
 * stored entries. The cells are renumbered by an elimination order, a first pass over the
 * structure finds how many entries each column of L needs, and a second computes them row by row.
 * Both passes must walk the same tree in the same way, or the columns would not fit their room.
 * The factor is a snapshot: later changes to the matrix do not reach it.
 */
import { GridMatrix } from './grid-matrix'
import { nestedDissection } from './nested-dissection'

const NONE = -1
const NEIGHBOURS = 4

/** The matrix in the order of elimination: for each step, the neighbours that went before it. */
class OrderedRows {
  count: StaticArray<i32>
  neighbour: StaticArray<i32>
  value: StaticArray<f64>

  constructor(matrix: GridMatrix, order: StaticArray<i32>) {
    const cells = matrix.cells
    this.count = new StaticArray<i32>(cells)
    this.neighbour = new StaticArray<i32>(NEIGHBOURS * cells)
    this.value = new StaticArray<f64>(NEIGHBOURS * cells)
    const stepOf = new StaticArray<i32>(cells)
    for (let step = 0; step < cells; step++) stepOf[order[step]] = step
    for (let cell = 0; cell < cells; cell++) {
      // The matrix stores its couplings as positive amounts to be subtracted, so the sign turns
      // here. Zero couplings are left out and cause no entries in L.
      if (matrix.east[cell] !== 0) this.add(stepOf[cell], stepOf[cell + 1], -matrix.east[cell])
      if (matrix.north[cell] !== 0) this.add(stepOf[cell], stepOf[cell + matrix.columns], -matrix.north[cell])
    }
  }

  private add(step: i32, other: i32, value: f64): void {
    // Each pair is filed once, under whichever cell is eliminated later. A cell has at most four
    // neighbours, so its four slots suffice: the first two of step 7 go to entries 28 and 29.
    const later = max(step, other)
    const entry = NEIGHBOURS * later + this.count[later]
    this.count[later]++
    this.neighbour[entry] = min(step, other)
    this.value[entry] = value
  }
}

/**
 * The sparse factors L·D·Lᵀ of a grid matrix, by the up-looking method (Davis, Direct Methods for Sparse Linear
 * Systems, chapter 4): row after row of L, with the entries that the elimination tree foretells.
 */
export class CholeskyFactor {
  private order: StaticArray<i32>
  private pivot: StaticArray<f64>
  private work: StaticArray<f64>
  /** L below its diagonal, by columns. */
  private columnStart: StaticArray<i32>
  private entryRow: StaticArray<i32> = new StaticArray<i32>(0)
  private entryValue: StaticArray<f64> = new StaticArray<f64>(0)

  constructor(matrix: GridMatrix) {
    this.order = nestedDissection(matrix.columns, matrix.rows)
    this.pivot = new StaticArray<f64>(matrix.cells)
    this.work = new StaticArray<f64>(matrix.cells)
    this.columnStart = new StaticArray<i32>(matrix.cells + 1)
    const rows = new OrderedRows(matrix, this.order)
    this.eliminate(matrix, rows, this.layOut(rows))
  }

  /** Makes room for every column of L, and gives each step's parent in the elimination tree. */
  private layOut(rows: OrderedRows): StaticArray<i32> {
    const steps = this.order.length
    const start = this.columnStart
    const parent = new StaticArray<i32>(steps)
    const seenAt = new StaticArray<i32>(steps)
    for (let step = 0; step < steps; step++) {
      parent[step] = NONE
      seenAt[step] = step
      for (let index = 0; index < rows.count[step]; index++) {
        // The walk ends at a node already seen in this step, since the rest of its path has been
        // counted. The step marks itself beforehand, which stops the walk before it leaves the
        // finished part of the tree.
        for (
          let node = rows.neighbour[NEIGHBOURS * step + index];
          seenAt[node] !== step;
          node = parent[node]
        ) {
          if (parent[node] === NONE) parent[node] = step
          seenAt[node] = step
          start[node + 1]++
        }
      }
    }
    // The counts were stored one place ahead, so the running sum turns them into starts: columns
    // with 2, 0 and 1 entries give 0, 2, 2, 3.
    for (let step = 0; step < steps; step++) start[step + 1] += start[step]
    this.entryRow = new StaticArray<i32>(start[steps])
    this.entryValue = new StaticArray<f64>(start[steps])
    return parent
  }

  private eliminate(matrix: GridMatrix, rows: OrderedRows, parent: StaticArray<i32>): void {
    const steps = this.order.length
    const start = this.columnStart
    const entryRow = this.entryRow
    const entryValue = this.entryValue
    const pivots = this.pivot
    const row = this.work
    // The next free place in each column, which moves on as rows are added while the starts stay
    // fixed.
    const end = start.slice<StaticArray<i32>>()
    const seenAt = new StaticArray<i32>(steps)
    const pattern = new StaticArray<i32>(steps)

    for (let step = 0; step < steps; step++) {
      // The row's entries are the paths from its neighbours up the tree; they are stacked from the end of `pattern`.
      let first = steps
      seenAt[step] = step
      for (let index = 0; index < rows.count[step]; index++) {
        let node = rows.neighbour[NEIGHBOURS * step + index]
        row[node] = rows.value[NEIGHBOURS * step + index]
        let length = 0
        for (; seenAt[node] !== step; node = parent[node]) {
          pattern[length++] = node
          seenAt[node] = step
        }
        // A path is found from child to parent and keeps that order, in front of the paths stacked
        // before it. Each column is thus used only after those that still change its value.
        while (length > 0) pattern[--first] = pattern[--length]
      }

      let pivot = matrix.diagonal[this.order[step]]
      for (; first < steps; first++) {
        const column = pattern[first]
        const value = row[column]
        const last = end[column]
        // Clearing the value as it is used leaves the work array at zero for the next row.
        row[column] = 0
        for (let entry = start[column]; entry < last; entry++)
          row[entryRow[entry]] -= entryValue[entry] * value
        const multiplier = value / pivots[column]
        // With a diagonal of 4 and one neighbour of value -1 and pivot 4, the multiplier is -0.25
        // and the pivot becomes 3.75.
        pivot -= multiplier * value
        entryRow[last] = step
        entryValue[last] = multiplier
        end[column] = last + 1
      }
      pivots[step] = pivot
    }
  }

  /**
   * The right side is copied in full before the solution is written, so both may be the same
   * array. The work array belongs to the factor and is overwritten by each solve.
   */
  solve(rightSide: StaticArray<f64>, solution: StaticArray<f64>): void {
    const order = this.order
    const start = this.columnStart
    const entryRow = this.entryRow
    const entryValue = this.entryValue
    const pivots = this.pivot
    const work = this.work
    const steps = order.length
    for (let step = 0; step < steps; step++) work[step] = rightSide[order[step]]
    for (let step = 0; step < steps; step++) {
      const value = work[step]
      const last = start[step + 1]
      for (let entry = start[step]; entry < last; entry++) work[entryRow[entry]] -= entryValue[entry] * value
    }
    // Backwards, because a step needs the finished values of the later steps in its column.
    for (let step = steps - 1; step >= 0; step--) {
      let value = work[step] / pivots[step]
      const last = start[step + 1]
      for (let entry = start[step]; entry < last; entry++) value -= entryValue[entry] * work[entryRow[entry]]
      work[step] = value
      solution[order[step]] = value
    }
  }
}
