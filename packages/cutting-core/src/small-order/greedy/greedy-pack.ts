import type { ResolvedStock } from '../../order/input.ts'
import { toTenths } from '../../order/lengths.ts'
import type { CuttingBin, CuttingPiece } from '../../result/build-result.ts'

type OpenBoardRule = 'least-free' | 'first' | 'most-free'

const OPEN_BOARD_RULES: OpenBoardRule[] = ['least-free', 'first', 'most-free', 'least-free']

/** The stock rows of one material in the order in which boards are opened, and its open boards. */
interface MaterialYard {
  rows: { stock: ResolvedStock; length: number; trim: number; left: number }[]
  bins: CuttingBin[]
  free: number[]
  kerf: number[]
}

function materialYards(stocks: ResolvedStock[], longestFirst: boolean): Map<string, MaterialYard> {
  const yards = new Map<string, MaterialYard>()
  const sign = longestFirst ? -1 : 1
  // Rows arrive sorted by id, which settles ties.
  const ordered = stocks.toSorted(
    (a, b) =>
      Number(a.origin === 'new') - Number(b.origin === 'new') ||
      sign * (toTenths(a.lengthMm) - toTenths(b.lengthMm)),
  )
  for (const stock of ordered) {
    const yard = yards.get(stock.materialId) ?? { rows: [], bins: [], free: [], kerf: [] }
    yards.set(stock.materialId, yard)
    yard.rows.push({
      stock,
      length: toTenths(stock.lengthMm),
      trim: toTenths(stock.trimMm),
      left: stock.quantity ?? Number.POSITIVE_INFINITY,
    })
  }
  return yards
}

function fittingBin({ free, kerf }: MaterialYard, size: number, rule: OpenBoardRule): number {
  let chosen = -1
  for (let index = 0; index < free.length; index++) {
    const space = free[index]!
    if (space < size + kerf[index]!) continue
    if (chosen < 0) chosen = index
    else if (rule === 'least-free' ? space < free[chosen]! : space > free[chosen]!) chosen = index
    if (rule === 'first') break
  }
  return chosen
}

/**
 * Places each piece in turn on an open board or on a new one, offcuts before new stock. The strategy
 * number chooses which board; pieces that fit nowhere are left out.
 */
export function greedyPack(pieces: CuttingPiece[], stocks: ResolvedStock[], strategy: number): CuttingBin[] {
  const yards = materialYards(stocks, strategy % 5 === 3)
  const rule = OPEN_BOARD_RULES[strategy % 4]!
  const opened: CuttingBin[] = []
  for (const piece of pieces) {
    const yard = yards.get(piece.input.materialId)
    if (!yard) continue
    const index = fittingBin(yard, piece.size, rule)
    if (index >= 0) {
      const used = piece.size + yard.kerf[index]!
      const bin = yard.bins[index]!
      bin.pieces.push(piece)
      bin.end += used
      yard.free[index]! -= used
      continue
    }
    const row = yard.rows.find(({ length, trim, left }) => left > 0 && trim + piece.size <= length)
    if (!row) continue
    row.left--
    const bin = { stock: row.stock, pieces: [piece], end: row.trim + piece.size }
    opened.push(bin)
    yard.bins.push(bin)
    yard.free.push(row.length - bin.end)
    yard.kerf.push(toTenths(row.stock.kerfMm))
  }
  return opened
}
