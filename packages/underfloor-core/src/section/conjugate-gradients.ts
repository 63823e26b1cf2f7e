import { SECTION_MESSAGES } from './messages.ts'

/** A symmetric five-point system: the diagonal less the couplings to the four neighbours. */
export interface GridSystem {
  columns: number
  diagonal: Float64Array
  east: Float64Array
  north: Float64Array
  rightSide: Float64Array
}

const MOST_ITERATIONS = 6000

/** Writes the matrix times the vector into `product`, and gives the vector times that. */
function multiply(system: GridSystem, vector: Float64Array, product: Float64Array): number {
  const { columns, diagonal, east, north } = system
  const cells = vector.length
  let curvature = 0
  for (let cell = 0; cell < cells; cell++) {
    // The last column has no east coupling, so the ends of the rows need no care.
    let sum = diagonal[cell]! * vector[cell]!
    if (cell > 0) sum -= east[cell - 1]! * vector[cell - 1]!
    if (cell + 1 < cells) sum -= east[cell]! * vector[cell + 1]!
    if (cell >= columns) sum -= north[cell - columns]! * vector[cell - columns]!
    if (cell + columns < cells) sum -= north[cell]! * vector[cell + columns]!
    product[cell] = sum
    curvature += sum * vector[cell]!
  }
  return curvature
}

/** Conjugate gradients from zero, with the diagonal as preconditioner, to a relative residual of 1e-10. */
export function conjugateGradients(system: GridSystem): { solution: Float64Array; iterations: number } {
  const { diagonal, rightSide } = system
  const cells = diagonal.length
  const solution = new Float64Array(cells)
  const product = new Float64Array(cells)
  const residual = rightSide.slice()
  const direction = residual.map((value, cell) => value / diagonal[cell]!)
  let weightedNorm = residual.reduce((sum, value, cell) => sum + value * direction[cell]!, 0)
  let norm = residual.reduce((sum, value) => sum + value * value, 0)
  const threshold = Math.max(1e-24, 1e-20 * norm)

  let iterations = 0
  for (; norm > threshold; iterations++) {
    if (iterations === MOST_ITERATIONS) throw new Error(SECTION_MESSAGES[5])
    const curvature = multiply(system, direction, product)
    if (!(curvature > 0 && Number.isFinite(curvature))) throw new Error(SECTION_MESSAGES[4])
    const step = weightedNorm / curvature
    let nextWeightedNorm = 0
    norm = 0
    for (let cell = 0; cell < cells; cell++) {
      solution[cell]! += step * direction[cell]!
      const rest = residual[cell]! - step * product[cell]!
      residual[cell] = rest
      norm += rest * rest
      nextWeightedNorm += (rest * rest) / diagonal[cell]!
    }
    const turn = nextWeightedNorm / weightedNorm
    for (let cell = 0; cell < cells; cell++) {
      direction[cell] = residual[cell]! / diagonal[cell]! + turn * direction[cell]!
    }
    weightedNorm = nextWeightedNorm
  }
  return { solution, iterations }
}
