import { Status } from '../status'
import { CholeskyFactor } from './cholesky-factor'
import { GridMatrix } from './grid-matrix'

const MOST_ITERATIONS = 6000

function dot(first: StaticArray<f64>, second: StaticArray<f64>): f64 {
  let sum: f64 = 0
  for (let cell = 0, cells = first.length; cell < cells; cell++) sum += first[cell] * second[cell]
  return sum
}

function addScaled(target: StaticArray<f64>, scale: f64, addend: StaticArray<f64>): void {
  for (let cell = 0, cells = target.length; cell < cells; cell++) target[cell] += scale * addend[cell]
}

/**
 * Conjugate gradients to a relative residual of 1e-10, preconditioned by the exact factors of the matrix as it was at
 * the first solution. That one takes one iteration; after a change of the surface coefficients a few do.
 */
export class GridSolver {
  iterations: i32 = 0
  private matrix: GridMatrix
  private factor: CholeskyFactor | null = null
  private residual: StaticArray<f64>
  private direction: StaticArray<f64>
  private scratch: StaticArray<f64>

  constructor(matrix: GridMatrix) {
    this.matrix = matrix
    this.residual = new StaticArray<f64>(matrix.cells)
    this.direction = new StaticArray<f64>(matrix.cells)
    this.scratch = new StaticArray<f64>(matrix.cells)
  }

  /** Improves `solution` in place. */
  solve(rightSide: StaticArray<f64>, solution: StaticArray<f64>): Status {
    const matrix = this.matrix
    const residual = this.residual
    const direction = this.direction
    const scratch = this.scratch
    if (!this.factor) this.factor = new CholeskyFactor(matrix)
    const factor = this.factor!

    const rightNorm = dot(rightSide, rightSide)
    // A start left by other temperatures would end near zero instead of at it.
    if (rightNorm === 0) solution.fill(0)
    const threshold = max<f64>(1e-24, 1e-20 * rightNorm)
    matrix.multiply(solution, scratch)
    for (let cell = 0; cell < matrix.cells; cell++) residual[cell] = rightSide[cell] - scratch[cell]
    direction.fill(0)

    let weightedNorm: f64 = 1
    for (this.iterations = 0; dot(residual, residual) > threshold; this.iterations++) {
      if (this.iterations === MOST_ITERATIONS) return Status.SolverTooSlow
      factor.solve(residual, scratch)
      const nextWeightedNorm = dot(residual, scratch)
      const turn = nextWeightedNorm / weightedNorm
      for (let cell = 0; cell < matrix.cells; cell++) direction[cell] = scratch[cell] + turn * direction[cell]
      weightedNorm = nextWeightedNorm

      matrix.multiply(direction, scratch)
      const curvature = dot(direction, scratch)
      if (!(curvature > 0 && isFinite(curvature))) return Status.SolverBreakdown
      addScaled(solution, weightedNorm / curvature, direction)
      addScaled(residual, -weightedNorm / curvature, scratch)
    }
    return Status.Success
  }
}
