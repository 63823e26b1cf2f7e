/*
 * Ranks two cutting results criterion by criterion, for sorting plans or keeping the better one. A
 * board weighs as many times as boardCopies gives, both among new boards and among remnants, so a
 * packed result ranks level with its unpacked form. Lengths pass through toTenths before they are
 * subtracted.
 */
import { toTenths } from '../order/lengths.ts'
import { boardCopies } from './boards.ts'
import type { CuttingResult } from './result.ts'

export function newBoardCount(result: CuttingResult): number {
  return result.boards.reduce(
    (count, board) => count + (board.stock.origin === 'new' ? boardCopies(board) : 0),
    0,
  )
}

interface RemnantRun {
  remnant: number
  copies: number
}

function remnantsFromLongest(result: CuttingResult): RemnantRun[] {
  return result.boards
    .map(board => ({ remnant: board.reusable ? toTenths(board.remnantMm) : 0, copies: boardCopies(board) }))
    .sort((a, b) => b.remnant - a.remnant)
}

/**
 * Compares the runs as if each copy stood alone, without expanding them; both lists must run from
 * the longest down. Remnants 300, 300 against 300, 200: one shared copy is used up, then 200 - 300
 * gives -100 and `a` wins. compareResults gets here only when the board counts tie.
 */
function compareRemnants(a: RemnantRun[], b: RemnantRun[]): number {
  let indexA = 0
  let indexB = 0
  let restA = a[0]?.copies ?? 0
  let restB = b[0]?.copies ?? 0
  while (indexA < a.length && indexB < b.length) {
    const difference = b[indexB]!.remnant - a[indexA]!.remnant
    if (difference !== 0) return difference
    const shared = Math.min(restA, restB)
    restA -= shared
    restB -= shared
    if (restA === 0) restA = a[++indexA]?.copies ?? 0
    if (restB === 0) restB = b[++indexB]?.copies ?? 0
  }
  return 0
}

/**
 * Negative when `a` is the better plan: most pieces placed, fewest new boards, least new stock, fewest
 * boards, least stock, longest reusable remnants, least waste; the first difference decides.
 */
export function compareResults(a: CuttingResult, b: CuttingResult): number {
  return (
    b.summary.partCount - a.summary.partCount ||
    newBoardCount(a) - newBoardCount(b) ||
    toTenths(a.summary.newLengthMm) - toTenths(b.summary.newLengthMm) ||
    a.summary.boardCount - b.summary.boardCount ||
    toTenths(a.summary.inputLengthMm) - toTenths(b.summary.inputLengthMm) ||
    compareRemnants(remnantsFromLongest(a), remnantsFromLongest(b)) ||
    toTenths(a.summary.wasteMm) - toTenths(b.summary.wasteMm)
  )
}
