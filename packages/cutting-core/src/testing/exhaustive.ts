/*
 * Works out reference scores for checking the optimizer on tiny orders. exhaustiveOptimum tries
 * the placements piece by piece and returns the criteria of the best plan, while resultCriteria
 * rebuilds the boards of a finished result and throws where they do not add up. Both end in the
 * same criteria function, so their vectors can be compared entry by entry.
 */
import type { CuttingInput, ResolvedStock } from '../order/input.ts'
import { resolveStock } from '../order/input.ts'
import type { CuttingResult } from '../result/result.ts'

/**
 * Here used runs from the start of the board to the end of its last piece: trim, pieces and the
 * kerfs between them, without the cut after the last.
 */
interface OpenBoard {
  stock: ResolvedStock
  used: number
  pieces: number
}

/**
 * Whole numbers keep sums and comparisons exact: 0.1 + 0.2 is not 0.3 in floating point, but 1 + 2
 * is 3.
 */
const tenths = (mm: number) => Math.round(mm * 10)

/** The seven criteria of a set of filled boards, smaller is better, worked out from first principles. */
function criteria(boards: OpenBoard[]): number[] {
  const fresh = boards.filter(({ stock }) => stock.origin === 'new')
  const lengths = (list: OpenBoard[]) => list.reduce((sum, { stock }) => sum + tenths(stock.lengthMm), 0)
  const remnants = boards.map(({ stock, used }) => {
    // One more kerf goes for the cut behind the last piece: 3000 long, 2130 used and a kerf of 30
    // leave 840. A negative rest counts as 0.
    const remnant = tenths(stock.lengthMm) - used - tenths(stock.kerfMm)
    return remnant > 0 && remnant >= tenths(stock.minRemnantMm) ? remnant : 0
  })
  const kept = remnants.reduce((sum, remnant) => sum + remnant, 0)
  const pieceLength = boards.reduce(
    (sum, { stock, used, pieces }) => sum + used - tenths(stock.trimMm) - (pieces - 1) * tenths(stock.kerfMm),
    0,
  )
  return [
    -boards.reduce((sum, { pieces }) => sum + pieces, 0),
    fresh.length,
    lengths(fresh),
    boards.length,
    lengths(boards),
    ...remnants.sort((a, b) => b - a).map(remnant => -remnant),
    lengths(boards) - pieceLength - kept,
  ]
}

/**
 * The first differing entry decides. Vectors of unequal length already differ at index 3, the
 * board count, so remnants are compared only between plans with equally many boards.
 */
function isLess(a: number[], b: number[]): boolean {
  const index = a.findIndex((value, place) => value !== b[place])
  return index >= 0 && a[index]! < b[index]!
}

/** The criteria of the best plan of a tiny order, by trying every way to cut it. */
export function exhaustiveOptimum(input: CuttingInput): number[] {
  const stocks = input.stocks.map(stock => resolveStock(stock, input.materials))
  const pieces = input.parts
    .flatMap(part => Array.from({ length: part.quantity }, () => part))
    .sort((a, b) => a.lengthMm - b.lengthMm)
  const opened = new Map<ResolvedStock, number>()
  const boards: OpenBoard[] = []
  let best = criteria([])
  // Goes depth first: a piece lands on an open board, on a new one or nowhere, and each branch
  // undoes its change before the next begins.
  const place = (index: number) => {
    const piece = pieces[index]
    if (!piece) {
      const found = criteria(boards)
      if (isLess(found, best)) best = found
      return
    }
    const size = tenths(piece.lengthMm)
    for (const board of [...boards]) {
      const cut = tenths(board.stock.kerfMm) + size
      if (board.stock.materialId !== piece.materialId) continue
      // The closing cut needs no room, so a piece may end exactly at the board's end.
      if (board.used + cut > tenths(board.stock.lengthMm)) continue
      board.used += cut
      board.pieces++
      place(index + 1)
      board.used -= cut
      board.pieces--
    }
    for (const stock of stocks) {
      const used = tenths(stock.trimMm) + size
      const count = opened.get(stock) ?? 0
      if (stock.materialId !== piece.materialId || used > tenths(stock.lengthMm)) continue
      if (count >= (stock.quantity ?? Number.POSITIVE_INFINITY)) continue
      opened.set(stock, count + 1)
      boards.push({ stock, used, pieces: 1 })
      place(index + 1)
      boards.pop()
      opened.set(stock, count)
    }
    // Tried even for a piece that fits: with one board of 100 and pieces of 50 and 60, leaving out
    // the 50 can give less waste.
    place(index + 1)
  }
  place(0)
  return best
}

/** The criteria of a finished result, read from its physical boards; fails on a plan that cannot be cut. */
export function resultCriteria(input: CuttingInput, result: CuttingResult): number[] {
  const boards: OpenBoard[] = []
  const used = new Map<string, number>()
  const placed = new Map<string, number>()
  for (const board of result.boards) {
    const { stock } = board
    const kerf = tenths(stock.kerfMm)
    const source = input.stocks.find(({ id }) => id === stock.id)
    if (!source) throw new Error(`Unknown stock ${stock.id}`)
    const copies = board.copies ?? 1
    used.set(stock.id, (used.get(stock.id) ?? 0) + copies)
    if (used.get(stock.id)! > (source.quantity ?? Number.POSITIVE_INFINITY))
      throw new Error('Too many boards')
    let cursor = tenths(stock.trimMm)
    let pieces = 0
    for (const part of board.parts) {
      const row = input.parts.find(({ id }) => id === part.partId)
      // An unknown part fails here too, because row is undefined then.
      if (row?.materialId !== stock.materialId) throw new Error('Wrong material')
      const count = part.copies ?? 1
      if (tenths(part.startMm) !== cursor) throw new Error('A part is out of place')
      // With the cursor at 100, two copies of 1000, a kerf of 30 and a cut of 30 after them, the
      // next part must start at 2160.
      cursor += count * tenths(row.lengthMm) + (count - 1) * kerf + tenths(part.cutAfterMm)
      pieces += count
      placed.set(row.id, (placed.get(row.id) ?? 0) + count * copies)
    }
    const last = tenths(board.parts.at(-1)!.cutAfterMm)
    if (cursor > tenths(stock.lengthMm)) throw new Error('A board is overfull')
    if (tenths(stock.lengthMm) - cursor !== tenths(board.remnantMm)) throw new Error('Wrong remnant')
    // The last cut comes off again because criteria subtracts a kerf itself. Each copy becomes its
    // own board, so its remnant is listed.
    for (let copy = 0; copy < copies; copy++) boards.push({ stock, used: cursor - last, pieces })
  }
  for (const { id, quantity } of input.parts) {
    const missing = result.unmet.find(part => part.id === id)?.quantity ?? 0
    // Equality catches surplus pieces as well as missing ones.
    if ((placed.get(id) ?? 0) + missing !== quantity) throw new Error(`Pieces of ${id} are lost`)
  }
  return criteria(boards)
}
