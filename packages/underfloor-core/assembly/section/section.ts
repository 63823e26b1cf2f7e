import { GridMatrix } from '../solver/grid-matrix'
import { GridSolver } from '../solver/grid-solver'
import { Status } from '../status'
import { Floor } from './floor'
import { Mesh } from './mesh'

/**
 * One geometry as a network of conductances, W/(m·K). It is built once and serves every field that is asked of it:
 * other temperatures change only the right side, other coefficients only the top and the bottom row.
 */
export class Section {
  floor: Floor
  mesh: Mesh
  /** Unless this is success, the section has no cells. */
  status: Status
  columns: i32
  rows: i32
  matrix: GridMatrix
  solver: GridSolver

  conductivity: StaticArray<f64>
  toSupply: StaticArray<f64>
  toReturn: StaticArray<f64>
  private isWater: StaticArray<bool>

  /** By column. */
  toRoom: StaticArray<f64>
  toBelow: StaticArray<f64>
  coefficientAbove: f64 = 0
  coefficientBelow: f64 = 0

  constructor(floor: Floor) {
    const mesh = new Mesh()
    const status = mesh.build(floor)
    const columns = status === Status.Success ? mesh.x.cells : 0
    const rows = status === Status.Success ? mesh.y.cells : 0
    const matrix = new GridMatrix(columns, rows)
    this.floor = floor
    this.mesh = mesh
    this.status = status
    this.columns = columns
    this.rows = rows
    this.matrix = matrix
    this.solver = new GridSolver(matrix)
    this.conductivity = new StaticArray<f64>(matrix.cells)
    this.toSupply = new StaticArray<f64>(matrix.cells)
    this.toReturn = new StaticArray<f64>(matrix.cells)
    this.isWater = new StaticArray<bool>(matrix.cells)
    this.toRoom = new StaticArray<f64>(columns)
    this.toBelow = new StaticArray<f64>(columns)
    this.fillMaterials()
    this.joinCells()
  }

  /** From the centre of a cell to its upper or lower face, m²·K/W. */
  halfCellResistance(row: i32, column: i32): f64 {
    return this.mesh.y.size(row) / 2 / this.conductivity[row * this.columns + column]
  }

  /** Sets the coefficients of the two outer faces, W/(m²·K). */
  setExchange(above: f64, below: f64): void {
    const topRow = this.rows - 1
    const diagonal = this.matrix.diagonal
    for (let column = 0; column < this.columns; column++) {
      const width = this.mesh.x.size(column)
      const toRoom = width / (this.halfCellResistance(topRow, column) + 1 / above)
      const toBelow = width / (this.halfCellResistance(0, column) + this.floor.lowerResistance + 1 / below)
      diagonal[topRow * this.columns + column] += toRoom - this.toRoom[column]
      diagonal[column] += toBelow - this.toBelow[column]
      this.toRoom[column] = toRoom
      this.toBelow[column] = toBelow
    }
    this.coefficientAbove = above
    this.coefficientBelow = below
  }

  /** Sideways from the nearer pipe axis. */
  private xFromAxis(cell: i32): f64 {
    const x = this.mesh.x.centre(cell % this.columns)
    return min(x, this.floor.spacing - x)
  }

  private yFromAxis(cell: i32): f64 {
    return abs(this.mesh.y.centre(cell / this.columns) - this.floor.radius)
  }

  private fillMaterials(): void {
    for (let cell = 0; cell < this.matrix.cells; cell++) {
      const x = this.xFromAxis(cell)
      const y = this.yFromAxis(cell)
      const fromAxis = sqrt(x * x + y * y)
      this.conductivity[cell] = this.floor.conductivityAt(this.mesh.y.centre(cell / this.columns), fromAxis)
      this.isWater[cell] = fromAxis < this.floor.boreRadius
      if (this.isWater[cell]) this.matrix.diagonal[cell] = 1
    }
  }

  private joinCells(): void {
    const x = this.mesh.x
    const y = this.mesh.y
    for (let row = 0; row < this.rows; row++) {
      for (let column = 0; column < this.columns; column++) {
        const cell = row * this.columns + column
        if (column + 1 < this.columns) {
          this.matrix.east[cell] = this.join(cell, cell + 1, y.size(row), x.size(column), x.size(column + 1))
        }
        if (row + 1 < this.rows) {
          this.matrix.north[cell] = this.join(
            cell,
            cell + this.columns,
            x.size(column),
            y.size(row),
            y.size(row + 1),
          )
        }
      }
    }
  }

  /** Gives the coupling of two neighbours, which is 0 unless both are solid. */
  private join(cell: i32, next: i32, faceLength: f64, size: f64, nextSize: f64): f64 {
    if (this.isWater[cell] || this.isWater[next]) {
      if (!this.isWater[cell]) this.joinToWater(cell, next, faceLength)
      if (!this.isWater[next]) this.joinToWater(next, cell, faceLength)
      return 0
    }
    const conductance =
      faceLength / (size / 2 / this.conductivity[cell] + nextSize / 2 / this.conductivity[next])
    this.matrix.diagonal[cell] += conductance
    this.matrix.diagonal[next] += conductance
    return conductance
  }

  /** The water begins at the circle of the bore, not at the face of its cell. */
  private joinToWater(solid: i32, water: i32, faceLength: f64): void {
    const isSupply = this.mesh.x.centre(water % this.columns) < this.floor.spacing / 2
    const x = abs(this.mesh.x.centre(solid % this.columns) - (isSupply ? 0.0 : this.floor.spacing))
    const y = this.yFromAxis(solid)
    const sideways = abs(solid - water) === 1
    const along = sideways ? x : y
    const across = sideways ? y : x
    const bore = this.floor.boreRadius
    const gap = abs(along - sqrt(max<f64>(0, bore * bore - across * across)))
    const conductance = (faceLength * this.conductivity[solid]) / max(gap, this.mesh.fineStep / 100)
    this.matrix.diagonal[solid] += conductance
    if (isSupply) this.toSupply[solid] += conductance
    else this.toReturn[solid] += conductance
  }
}
