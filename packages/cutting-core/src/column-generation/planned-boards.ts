import type { PlanningProblem } from './board-profiles.ts'

/** Boards of one row that are cut alike. */
export interface PlannedBoards {
  row: number
  counts: [group: number, pieces: number][]
  copies: number
}

/** What the best known plan of a material places, and on what new boards. */
export interface PlanStanding {
  pieces: number
  newBoards: number
  newLength: number
}

/** One material of an order as a problem of its own, with its share of the best known plan. */
export interface MaterialShare {
  numbers: PlanningProblem & { thresholds: Float64Array; total: number }
  standing(): PlanStanding
  /** Boards taken from each row, and the longest reusable remnant or 0. */
  usage(): { boards: Int32Array; longestRemnant: number }
  /** Takes another way to cut the material when it is better. */
  offer(plan: PlannedBoards[]): void
}

/** The same boards, each pattern moved to the shortest new ones that hold it; `rowsLeft` follows the moves. */
export function onShortestBoards(
  { sizes, lengths, capacities, kerfs, isNew, unlimited }: PlanningProblem,
  boards: PlannedBoards[],
  rowsLeft: Int32Array,
): PlannedBoards[] {
  return boards.map(({ row, counts, copies }) => {
    if (!isNew[row]) return { row, counts, copies }
    const holds = (other: number) => {
      const filled = counts.reduce(
        (sum, [group, pieces]) => sum + pieces * (sizes[group]! + kerfs[other]!),
        0,
      )
      return isNew[other] && filled <= capacities[other]! + kerfs[other]!
    }
    let shortest = row
    for (let other = 0; other < lengths.length; other++) {
      const isLeft = unlimited[other] || rowsLeft[other]! >= copies
      if (lengths[other]! < lengths[shortest]! && isLeft && holds(other)) shortest = other
    }
    rowsLeft[row]! += copies
    rowsLeft[shortest]! -= copies
    return { row: shortest, counts, copies }
  })
}
