/*
 * Turns the floor's cross-section into one linear equation per cell for the solver. Cells first
 * get a material and a kind, solid or water. Then faces between neighbours become conductances,
 * faces on water become sources at the supply or return temperature, and the bottom and top rows
 * are tied to what lies beyond them. The conductances to water, room and below are also kept
 * apart, so that heat flows can be worked out from the solved temperatures.
 */
import { PIPE_WALL_CONDUCTIVITY } from '../floor/materials.ts'
import type { GridSystem } from './conjugate-gradients.ts'
import { cellCentre, cellSize, layerLevels, type Mesh } from './mesh.ts'
import type { SectionNumbers } from './section-numbers.ts'

/** The heat balance of every cell, for its temperature above the room air. Conductances are in W/(m·K). */
export interface CellBalances extends GridSystem {
  /**
   * Of the material in the cell, unlike the conductances beside it.
   */
  conductivity: Float64Array
  /**
   * Zero for a cell that does not touch supply water.
   */
  toSupply: Float64Array
  toReturn: Float64Array
  /** By column. */
  toRoom: Float64Array
  toBelow: Float64Array
}

/**
 * Must be zero, because a new Uint8Array starts at zero and cells outside the bore are not
 * assigned.
 */
const SOLID = 0
const SUPPLY_WATER = 1
const RETURN_WATER = 2

function cellMaterials(floor: SectionNumbers, { xNodes, yNodes, columns, rows }: Mesh) {
  const spacing = floor.spacingMm / 1000
  // Halves the diameter and turns it into metres: 16 mm gives 0.008, and a 2 mm wall leaves a bore
  // radius of 0.006.
  const radius = floor.pipeDiameterMm / 2000
  const boreRadius = radius - floor.pipeWallMm / 1000
  const levels = layerLevels(floor)
  // Height 0 is the underside of the pipe, which rests on the insulation, so the axis lies at y =
  // radius. The tests depend on their order: the slab levels must come before y < 0, which would
  // otherwise claim them for the insulation.
  const conductivityAt = (y: number, fromAxis: number) => {
    if (y < levels.slabBottom) return floor.underSlabConductivity
    if (y < levels.slabTop) return floor.slabConductivity
    if (y < 0) return floor.insulationConductivity
    if (y > levels.supportTop) return floor.coveringConductivity
    if (y > levels.screedTop) return floor.supportConductivity
    return fromAxis < radius ? PIPE_WALL_CONDUCTIVITY : floor.screedConductivity
  }

  const conductivity = new Float64Array(columns * rows)
  const kind = new Uint8Array(columns * rows)
  for (let cell = 0; cell < kind.length; cell++) {
    const x = cellCentre(xNodes, cell % columns)
    const y = cellCentre(yNodes, Math.floor(cell / columns))
    // The supply axis is at x = 0 and the return axis at x = spacing. The nearer one counts: with
    // a spacing of 0.2, x = 0.15 is 0.05 from the return.
    const fromAxis = Math.sqrt(Math.min(x, spacing - x) ** 2 + (y - radius) ** 2)
    conductivity[cell] = conductivityAt(y, fromAxis)
    if (fromAxis < boreRadius) kind[cell] = x < spacing / 2 ? SUPPLY_WATER : RETURN_WATER
  }
  return { conductivity, kind, spacing, radius, boreRadius }
}

export function cellBalances(
  floor: SectionNumbers,
  mesh: Mesh,
  coefficientAbove: number,
  coefficientBelow: number,
): CellBalances {
  const { xNodes, yNodes, columns, rows } = mesh
  const { conductivity, kind, spacing, radius, boreRadius } = cellMaterials(floor, mesh)
  const perCell = () => new Float64Array(columns * rows)
  const [diagonal, east, north] = [perCell(), perCell(), perCell()]
  const [rightSide, toSupply, toReturn] = [perCell(), perCell(), perCell()]

  const addSource = (cell: number, conductance: number, temperatureC: number) => {
    diagonal[cell]! += conductance
    // The unknowns are temperatures above the room air, so the source is shifted likewise. Water
    // at 40 over a room at 20 with a conductance of 2 adds 40; the room itself adds 0.
    rightSide[cell]! += conductance * (temperatureC - floor.airAboveC)
  }

  /** The water begins at the circle of the bore, not at the face of its cell. */
  const addWater = (solid: number, water: number, faceLength: number, sideways: boolean) => {
    const isSupply = kind[water] === SUPPLY_WATER
    const x = Math.abs(cellCentre(xNodes, solid % columns) - (isSupply ? 0 : spacing))
    const y = Math.abs(cellCentre(yNodes, Math.floor(solid / columns)) - radius)
    const [along, across] = sideways ? [x, y] : [y, x]
    // Distance from the cell centre to the bore circle, measured along the direction of the face's
    // normal. With a bore radius of 8 mm, a centre 9 mm along and 0 across leaves 1 mm. The inner
    // maximum keeps the root real when the cell lies beside the circle.
    const gap = Math.abs(along - Math.sqrt(Math.max(0, boreRadius ** 2 - across ** 2)))
    // A centre almost on the circle would give an endless conductance, so the gap has a floor of a
    // hundredth of the fine step.
    const conductance = (faceLength * conductivity[solid]!) / Math.max(gap, mesh.fineStep / 100)
    addSource(solid, conductance, isSupply ? floor.supplyC : floor.returnC)
    const sums = isSupply ? toSupply : toReturn
    // Added up and not assigned, since a cell may touch water by more than one face.
    sums[solid]! += conductance
  }

  const join = (cell: number, next: number, faceLength: number, size: number, nextSize: number) => {
    const sideways = next === cell + 1
    if (kind[cell] === SOLID && kind[next] === SOLID) {
      // Two half cells in series, so the poorer conductor rules. A 10 mm face between 10 mm cells
      // of 1.2 and 0.034 gives 0.01 / (0.00417 + 0.14706) = 0.066.
      const conductance = faceLength / (size / 2 / conductivity[cell]! + nextSize / 2 / conductivity[next]!)
      diagonal[cell]! += conductance
      diagonal[next]! += conductance
      const couplings = sideways ? east : north
      // Stored once, on the western or southern cell of the pair, as a positive number. A face
      // between two water cells gets nothing.
      couplings[cell] = conductance
    } else if (kind[cell] === SOLID) addWater(cell, next, faceLength, sideways)
    else if (kind[next] === SOLID) addWater(next, cell, faceLength, sideways)
  }

  for (let row = 0; row < rows; row++) {
    const height = cellSize(yNodes, row)
    for (let column = 0; column < columns; column++) {
      const cell = row * columns + column
      const width = cellSize(xNodes, column)
      // A water cell has no couplings and no source, so its row would be all zeros and the system
      // singular. With 1 on the diagonal it solves to 0.
      if (kind[cell] !== SOLID) diagonal[cell] = 1
      // Joining only eastwards and northwards visits each inner face once. The left and right
      // edges get no face at all, so no heat crosses them.
      if (column + 1 < columns) join(cell, cell + 1, height, width, cellSize(xNodes, column + 1))
      if (row + 1 < rows) join(cell, cell + columns, width, height, cellSize(yNodes, row + 1))
    }
  }

  // Besides returning the conductances of a row, this adds them to the balances, so it must run
  // once per boundary.
  const outerFaces = (row: number, resistance: number, temperatureC: number) =>
    Float64Array.from({ length: columns }, (_, column) => {
      const cell = row * columns + column
      const conductance =
        cellSize(xNodes, column) / (cellSize(yNodes, row) / 2 / conductivity[cell]! + resistance)
      addSource(cell, conductance, temperatureC)
      return conductance
    })
  // The exchange at the underside and the resistance beyond it act in series with half of the
  // bottom cell.
  const toBelow = outerFaces(0, floor.lowerResistance + 1 / coefficientBelow, floor.lowerC)
  const toRoom = outerFaces(rows - 1, 1 / coefficientAbove, floor.airAboveC)

  return { columns, diagonal, east, north, rightSide, conductivity, toSupply, toReturn, toRoom, toBelow }
}
