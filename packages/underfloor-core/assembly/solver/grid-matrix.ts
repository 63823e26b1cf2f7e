/** A symmetric five-point matrix over the cells `row * columns + column`: the diagonal less the couplings. */
export class GridMatrix {
  columns: i32
  rows: i32
  cells: i32
  diagonal: StaticArray<f64>
  /** 0 in the last column, so the ends of the rows need no care. */
  east: StaticArray<f64>
  north: StaticArray<f64>

  constructor(columns: i32, rows: i32) {
    const cells = columns * rows
    this.columns = columns
    this.rows = rows
    this.cells = cells
    this.diagonal = new StaticArray<f64>(cells)
    this.east = new StaticArray<f64>(cells)
    this.north = new StaticArray<f64>(cells)
  }

  multiply(vector: StaticArray<f64>, product: StaticArray<f64>): void {
    const columns = this.columns
    const cells = this.cells
    const diagonal = this.diagonal
    const east = this.east
    const north = this.north
    for (let cell = 0; cell < cells; cell++) {
      let sum = diagonal[cell] * vector[cell]
      if (cell > 0) sum -= east[cell - 1] * vector[cell - 1]
      if (cell + 1 < cells) sum -= east[cell] * vector[cell + 1]
      if (cell >= columns) sum -= north[cell - columns] * vector[cell - columns]
      if (cell + columns < cells) sum -= north[cell] * vector[cell + columns]
      product[cell] = sum
    }
  }
}
