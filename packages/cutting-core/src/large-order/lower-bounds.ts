/*
 * Divides the total piece length by the longest board in stock, and whatever the offcuts cannot
 * hold by the longest new board.
 */
import type { PatternNumbers, PatternProblem } from './problem.ts'

/** Least boards and new boards of any plan that places so many pieces, by their length alone. */
export function patternLowerBounds(
  { stocks }: PatternProblem,
  { sizes, initialCounts, capacities, isNew }: PatternNumbers,
  pieces: number,
): { all: number; fresh: number } {
  let length = 0
  let missing = pieces
  for (let group = sizes.length - 1; group >= 0 && missing > 0; group--) {
    const taken = Math.min(missing, initialCounts[group]!)
    length += taken * sizes[group]!
    missing -= taken
  }
  let longest = 0
  let longestNew = 0
  let offcuts = 0
  for (const [index, { quantity }] of stocks.entries()) {
    const capacity = capacities[index]!
    // An empty row must not count as the longest, which would loosen the bounds.
    if (quantity === 0) continue
    longest = Math.max(longest, capacity)
    if (isNew[index]) longestNew = Math.max(longestNew, capacity)
    else offcuts += capacity * (quantity ?? 0)
  }
  // With 25,000 of pieces, 4,000 of offcuts and 6,000 a board: 25,000 / 6,000 gives 5 boards,
  // 21,000 / 6,000 gives 4 new ones.
  return {
    all: longest > 0 ? Math.ceil(length / longest) : 0,
    fresh: longestNew > 0 ? Math.max(0, Math.ceil((length - offcuts) / longestNew)) : 0,
  }
}
