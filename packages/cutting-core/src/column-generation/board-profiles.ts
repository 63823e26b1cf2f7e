import type { StockNumbers } from '../order/stock-numbers.ts'

/** One material in numbers: pieces from the longest down, and rows of boards. */
export interface PlanningProblem extends Omit<StockNumbers, 'trims' | 'thresholds'> {
  sizes: Float64Array
  initialCounts: Int32Array
}

/** The problem with only so many of its pieces: the shortest, which fit wherever as many others do. */
export function withShortestPieces(problem: PlanningProblem, pieces: number): PlanningProblem {
  const counts = problem.initialCounts.slice()
  let tooMany = counts.reduce((sum, count) => sum + count, 0) - pieces
  for (let group = 0; tooMany > 0; group++) {
    const left = Math.min(tooMany, counts[group]!)
    counts[group]! -= left
    tooMany -= left
  }
  return { ...problem, initialCounts: counts }
}

/**
 * The problem with pieces and kerfs rounded up to whole millimetres, so that each of its plans is one of the
 * given problem too; nothing when they are whole already.
 */
export function inWholeMillimetres(problem: PlanningProblem): PlanningProblem | undefined {
  const roundUp = (tenths: number) => 10 * Math.ceil(tenths / 10)
  const { sizes, kerfs } = problem
  if ([...sizes, ...kerfs].every(tenths => tenths === roundUp(tenths))) return undefined
  return { ...problem, sizes: sizes.map(roundUp), kerfs: kerfs.map(roundUp) }
}

/** Rows whose boards are alike but for their number. */
export interface BoardProfile {
  rows: number[]
  length: number
  kerf: number
  /** What the pieces may fill, each counted with a kerf. */
  room: number
  isNew: boolean
  /** Boards of all rows together. */
  supply: number
}

export function boardProfiles(problem: PlanningProblem): BoardProfile[] {
  const { lengths, capacities, kerfs, isNew, initialStock, unlimited } = problem
  const profiles = new Map<string, BoardProfile>()
  for (const [row, boards] of initialStock.entries()) {
    if (boards === 0) continue
    const length = lengths[row]!
    const kerf = kerfs[row]!
    const room = capacities[row]! + kerf
    const key = [length, room, kerf, isNew[row]].join()
    const profile = profiles.get(key) ?? { rows: [], length, kerf, room, isNew: isNew[row] === 1, supply: 0 }
    profiles.set(key, profile)
    profile.rows.push(row)
    profile.supply += unlimited[row] === 1 ? Number.POSITIVE_INFINITY : boards
  }
  return [...profiles.values()]
}
