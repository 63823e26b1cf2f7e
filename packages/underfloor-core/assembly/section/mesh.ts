import { Status } from '../status'
import { Floor } from './floor'

const MOST_CELLS_OF_STRETCH: f64 = 2000
const MOST_CELLS = 250_000

/** The nodes along one direction, m. */
class Axis {
  nodes: f64[] = []
  isTooLong: bool = false

  get cells(): i32 {
    return this.nodes.length - 1
  }

  /** Goes on from the last node in equal cells no larger than the step. */
  extend(from: f64, to: f64, step: f64): void {
    const cells = max<f64>(1, ceil((to - from) / step - 1e-9))
    if (!(cells <= MOST_CELLS_OF_STRETCH)) this.isTooLong = true
    else for (let node: f64 = 1; node <= cells; node++) this.nodes.push(from + ((to - from) * node) / cells)
  }

  /** A layer that the floor lacks has no cells. */
  addLayer(from: f64, to: f64, step: f64): void {
    if (to > from) this.extend(from, to, step)
  }

  size(cell: i32): f64 {
    return this.nodes[cell + 1] - this.nodes[cell]
  }

  centre(cell: i32): f64 {
    return (this.nodes[cell] + this.nodes[cell + 1]) / 2
  }
}

/** Node for node the mesh of the built-in solver. */
export class Mesh {
  x: Axis = new Axis()
  y: Axis = new Axis()
  topScreedRow: i32 = 0
  fineStep: f64 = 0

  build(floor: Floor): Status {
    if (!(floor.holdsPipe && floor.meshFactor > 0)) return Status.InvalidDimensions
    this.fineStep = min<f64>(0.00025, floor.pipeWallMm / 8000) * floor.meshFactor
    this.layColumns(floor)
    this.layRows(floor)
    if (this.x.isTooLong || this.y.isTooLong) return Status.StretchTooLong
    return this.x.cells * this.y.cells > MOST_CELLS ? Status.TooManyCells : Status.Success
  }

  private layColumns(floor: Floor): void {
    const x = this.x
    const bandWidth = min<f64>(floor.radius + 0.002, floor.spacing / 2 - 0.0001)
    x.nodes.push(0)
    x.extend(0, bandWidth, this.fineStep)
    const bandCells = x.cells
    x.extend(bandWidth, floor.spacing - bandWidth, 0.002 * floor.meshFactor)
    for (let node = bandCells - 1; node >= 0; node--) x.nodes.push(floor.spacing - x.nodes[node])
  }

  private layRows(floor: Floor): void {
    const y = this.y
    const factor = floor.meshFactor
    y.nodes.push(floor.bottom)
    y.addLayer(floor.bottom, floor.slabBottom, 0.004 * factor)
    y.addLayer(floor.slabBottom, floor.slabTop, 0.008 * factor)
    y.addLayer(floor.slabTop, 0, 0.004 * factor)
    y.addLayer(0, 2 * floor.radius, this.fineStep)
    y.addLayer(2 * floor.radius, floor.screedTop, 0.002 * factor)
    this.topScreedRow = y.cells - 1
    y.addLayer(floor.screedTop, floor.supportTop, 0.002 * factor)
    y.addLayer(floor.supportTop, floor.surface, 0.002 * factor)
  }
}
