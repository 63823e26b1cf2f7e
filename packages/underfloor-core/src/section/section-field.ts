/*
 * Solves one steady temperature field over half of a pipe pair's strip and reduces it to flows,
 * mean temperatures and profiles. Mesh, balances and conjugate gradients run in that order; the
 * solution then goes through readColumn column by column, and readField sums the columns. Inside,
 * temperatures are offsets from the room air, and airAboveC is added back only in means and
 * profiles. Errors thrown on the way come out as an issue.
 */
import type { CalculationOutcome } from '../contract.ts'
import { type CellBalances, cellBalances } from './cell-balances.ts'
import { conjugateGradients } from './conjugate-gradients.ts'
import { buildMesh, cellCentre, cellSize, type Mesh } from './mesh.ts'
import { SECTION_MESSAGES } from './messages.ts'
import type { SectionNumbers } from './section-numbers.ts'
import type { SectionProfilePoint } from './section-result.ts'

/**
 * Relative to the flows: with 16 W/m passing through the half strip, about 0.00016 W/m may go
 * missing.
 */
const BALANCE_TOLERANCE = 1e-5

/** One temperature field, at fixed coefficients of the two outer faces in W/(m²·K). */
export function solveSectionField(
  floor: SectionNumbers,
  coefficientAbove: number,
  coefficientBelow: number,
): CalculationOutcome {
  // Mesh limits, solver breakdown and a failed balance are all thrown as errors; here their
  // messages become the issue, and an empty message gives way to the general text.
  try {
    const mesh = buildMesh(floor)
    const balances = cellBalances(floor, mesh, coefficientAbove, coefficientBelow)
    const { solution, iterations } = conjugateGradients(balances)
    const result = {
      ...readField(floor, mesh, balances, solution),
      coefficientAboveWm2K: coefficientAbove,
      coefficientBelowWm2K: coefficientBelow,
      exchangeIterations: 0,
      cells: solution.length,
      iterations,
    }
    return { result }
  } catch (error) {
    return { issue: (error instanceof Error && error.message) || 'Не удалось рассчитать разрез' }
  }
}

/** Flows, and the temperatures of the faces above the room air, over one column of cells. */
function readColumn(
  floor: SectionNumbers,
  mesh: Mesh,
  balances: CellBalances,
  field: Float64Array,
  column: number,
) {
  const { columns, rows, topScreedRow } = mesh
  const width = cellSize(mesh.xNodes, column)
  // Rows run upward, so row 0 is the lowest layer and `rows - 1` touches the room.
  const at = (row: number) => field[row * columns + column]!
  const halfCellResistance = (row: number) =>
    cellSize(mesh.yNodes, row) / 2 / balances.conductivity[row * columns + column]!

  const up = balances.toRoom[column]! * at(rows - 1)
  // The air below is put on the same scale: 5 °C under a room of 20 °C counts as -15.
  const down = balances.toBelow[column]! * (at(0) - (floor.lowerC - floor.airAboveC))
  // A bare screed has no row above it to exchange heat with, so what leaves it is the flow to the
  // room.
  const outOfScreed =
    topScreedRow === rows - 1
      ? up
      : balances.north[topScreedRow * columns + column]! * (at(topScreedRow) - at(topScreedRow + 1))
  // The field holds cell centres. A face lies half a cell further on, so its temperature is the
  // centre's less the flux, flow over width, times the resistance between. The underside also lies
  // beyond lowerResistance.
  return {
    x: cellCentre(mesh.xNodes, column),
    width,
    up,
    down,
    surface: at(rows - 1) - (up / width) * halfCellResistance(rows - 1),
    screed: at(topScreedRow) - (outOfScreed / width) * halfCellResistance(topScreedRow),
    underside: at(0) - (down / width) * (halfCellResistance(0) + floor.lowerResistance),
  }
}

type Column = ReturnType<typeof readColumn>
type Face = 'surface' | 'screed' | 'underside'

/** The columns of a face, and over both pipe axes the line through the two nearest. */
function profileOf(floor: SectionNumbers, columns: Column[], face: Face): SectionProfilePoint[] {
  const points = columns.map(column => ({
    xMm: column.x * 1000,
    temperatureC: floor.airAboveC + column[face],
  }))
  // Both differences of x change sign together at the right end, so one formula serves both axes.
  // With 30.00 at 0.125 mm and 29.98 at 0.375 mm, the axis at 0 gets 30.01.
  const extended = (xMm: number, near: SectionProfilePoint, far: SectionProfilePoint) => ({
    xMm,
    temperatureC:
      near.temperatureC + ((near.temperatureC - far.temperatureC) * (near.xMm - xMm)) / (far.xMm - near.xMm),
  })
  return [
    extended(0, points[0]!, points[1]!),
    ...points,
    extended(floor.spacingMm, points.at(-1)!, points.at(-2)!),
  ]
}

function readField(floor: SectionNumbers, mesh: Mesh, balances: CellBalances, field: Float64Array) {
  const { airAboveC, supplyC, returnC, spacingMm } = floor
  const columns = Array.from({ length: mesh.columns }, (_, index) =>
    readColumn(floor, mesh, balances, field, index),
  )
  const sum = (term: (column: Column) => number) => columns.reduce((total, column) => total + term(column), 0)
  // Columns are narrow near the pipes and wide between them, so each counts by its width; the
  // widths add up to the spacing.
  const meanC = (face: Face) => airAboveC + sum(column => column[face] * column.width) / (spacingMm / 1000)

  const up = sum(column => column.up)
  const down = sum(column => column.down)
  const fromPipe = (toPipe: Float64Array, waterC: number) =>
    field.reduce((total, offset, cell) => total + toPipe[cell]! * (waterC - airAboveC - offset), 0)
  const fromReturn = fromPipe(balances.toReturn, returnC)
  const fromPipes = fromPipe(balances.toSupply, supplyC) + fromReturn
  // The divisor is at least 1 W/m, so a floor without flows gives 0 and not 0/0.
  const balanceRelative =
    Math.abs(fromPipes - up - down) / Math.max(1, Math.abs(fromPipes), Math.abs(up) + Math.abs(down))
  // Written as a negation so that NaN is refused too.
  if (!(balanceRelative <= BALANCE_TOLERANCE)) throw new Error(SECTION_MESSAGES[6])

  const profile = profileOf(floor, columns, 'surface')
  const screedProfile = profileOf(floor, columns, 'screed')
  const figures = {
    supplySurfaceC: profile[0]!.temperatureC,
    returnSurfaceC: profile.at(-1)!.temperatureC,
    // The mirror image of the spacing holds the other halves of both pipes.
    heatAboveWm: 2 * up,
    heatBelowWm: 2 * down,
    pipeHeatWm: 2 * fromPipes,
    returnHeatWm: 2 * fromReturn,
    balanceRelative,
    meanSurfaceAboveC: meanC('surface'),
    meanSurfaceBelowC: meanC('underside'),
    meanScreedC: meanC('screed'),
  }
  // The ends are extrapolated and belong to no figure, so they are checked apart.
  const screedEnds = [screedProfile[0]!.temperatureC, screedProfile.at(-1)!.temperatureC]
  if (![...Object.values(figures), ...screedEnds].every(Number.isFinite)) throw new Error(SECTION_MESSAGES[8])
  return { ...figures, profile, screedProfile }
}
