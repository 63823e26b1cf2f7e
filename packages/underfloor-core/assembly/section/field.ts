import { Status } from '../status'
import { Section } from './section'

const BALANCE_TOLERANCE: f64 = 1e-5

/**
 * A temperature field of a section. Every temperature here is an offset from the room air, and the flows are those of
 * one spacing, W/m. Solved again, it starts from its last solution.
 */
export class Field {
  section: Section
  private offsets: StaticArray<f64>
  private rightSide: StaticArray<f64>

  /** Over the supply axis, over every column, over the return axis. */
  surface: StaticArray<f64>
  screedTop: StaticArray<f64>
  meanSurface: f64 = 0
  meanScreedTop: f64 = 0
  meanUnderside: f64 = 0

  heatUp: f64 = 0
  heatDown: f64 = 0
  pipeHeat: f64 = 0
  /** The part of it that the return pipe gives. */
  returnHeat: f64 = 0
  balance: f64 = 0
  iterations: i32 = 0
  exchangePasses: i32 = 0

  constructor(section: Section) {
    this.section = section
    this.offsets = new StaticArray<f64>(section.matrix.cells)
    this.rightSide = new StaticArray<f64>(section.matrix.cells)
    this.surface = new StaticArray<f64>(section.columns + 2)
    this.screedTop = new StaticArray<f64>(section.columns + 2)
  }

  /** At the section's present coefficients. */
  solve(supplyWater: f64, returnWater: f64, lower: f64): Status {
    const section = this.section
    const toSupply = section.toSupply
    const toReturn = section.toReturn
    const rightSide = this.rightSide
    const offsets = this.offsets
    for (let cell = 0; cell < rightSide.length; cell++)
      rightSide[cell] = toSupply[cell] * supplyWater + toReturn[cell] * returnWater
    for (let column = 0; column < section.columns; column++)
      rightSide[column] += section.toBelow[column] * lower

    const status = section.solver.solve(rightSide, offsets)
    if (status !== Status.Success) return status
    this.iterations = section.solver.iterations

    let supplyHeat: f64 = 0
    let returnHeat: f64 = 0
    for (let cell = 0; cell < offsets.length; cell++) {
      supplyHeat += toSupply[cell] * (supplyWater - offsets[cell])
      returnHeat += toReturn[cell] * (returnWater - offsets[cell])
    }
    this.returnHeat = returnHeat
    this.pipeHeat = supplyHeat + returnHeat
    this.readFaces(lower)
    const throughput = max(abs(this.pipeHeat), abs(this.heatUp) + abs(this.heatDown))
    this.balance = abs(this.pipeHeat - this.heatUp - this.heatDown) / max<f64>(1, throughput)
    return this.balance <= BALANCE_TOLERANCE ? Status.Success : Status.HeatImbalance
  }

  private readFaces(lower: f64): void {
    const section = this.section
    const columns = section.columns
    const topRow = section.rows - 1
    const screedRow = section.mesh.topScreedRow
    const offsets = this.offsets
    this.heatUp = this.heatDown = this.meanSurface = this.meanScreedTop = this.meanUnderside = 0

    for (let column = 0; column < columns; column++) {
      const width = section.mesh.x.size(column)
      const top = offsets[topRow * columns + column]
      const screedCell = screedRow * columns + column
      const up = section.toRoom[column] * top
      const down = section.toBelow[column] * (offsets[column] - lower)
      const outOfScreed =
        screedRow === topRow
          ? up
          : section.matrix.north[screedCell] * (offsets[screedCell] - offsets[screedCell + columns])

      const surface = top - (up / width) * section.halfCellResistance(topRow, column)
      const screedTop =
        offsets[screedCell] - (outOfScreed / width) * section.halfCellResistance(screedRow, column)
      const toUnderside = section.halfCellResistance(0, column) + section.floor.lowerResistance
      const share = width / section.floor.spacing
      this.surface[column + 1] = surface
      this.screedTop[column + 1] = screedTop
      this.meanSurface += surface * share
      this.meanScreedTop += screedTop * share
      this.meanUnderside += (offsets[column] - (down / width) * toUnderside) * share
      this.heatUp += up
      this.heatDown += down
    }
    this.extendToAxes(this.surface)
    this.extendToAxes(this.screedTop)
  }

  /** By the line through the two nearest columns; the mesh is the same at both ends. */
  private extendToAxes(profile: StaticArray<f64>): void {
    const x = this.section.mesh.x
    const reach = x.centre(0) / (x.centre(1) - x.centre(0))
    const last = profile.length - 1
    profile[0] = profile[1] + (profile[1] - profile[2]) * reach
    profile[last] = profile[last - 1] + (profile[last - 1] - profile[last - 2]) * reach
  }
}
