import type { ResolvedStock } from '../order/input.ts'
import { toTenths } from '../order/lengths.ts'
import type { CuttingPiece } from '../result/build-result.ts'

/**
 * One material in numbers: its distinct piece sizes from the longest down and its stock rows. Lengths are
 * tenths of a millimetre in doubles, since their sums may pass 2³¹.
 */
export interface MaterialModel {
  /** The pieces of each size, in their incoming order. */
  groups: CuttingPiece[][]
  sizes: Float64Array
  initialCounts: Int32Array
  total: number
  stocks: ResolvedStock[]
  lengths: Float64Array
  trims: Float64Array
  /** Length less trim. */
  capacities: Float64Array
  kerfs: Float64Array
  thresholds: Float64Array
  isNew: Uint8Array
  hasWarehouse: boolean
  /** Boards of each row; a row can never give more than one for each piece. */
  initialStock: Int32Array
  /** 1 for rows that cannot run out. */
  unlimited: Uint8Array
}

/** Leaves out the pieces that no board can hold: no search could do anything for them. */
export function buildMaterialModel(pieces: CuttingPiece[], stocks: ResolvedStock[]): MaterialModel {
  const capacities = Float64Array.from(stocks, stock => toTenths(stock.lengthMm) - toTenths(stock.trimMm))
  const longest = Math.max(0, ...capacities.filter((_, row) => stocks[row]!.quantity !== 0))
  const fitting = pieces.filter(piece => piece.size <= longest)
  const bySize = new Map<number, CuttingPiece[]>()
  for (const piece of fitting) {
    const group = bySize.get(piece.size)
    if (group) group.push(piece)
    else bySize.set(piece.size, [piece])
  }
  const ordered = [...bySize].sort(([a], [b]) => b - a)
  const total = fitting.length
  const tenths = (read: (stock: ResolvedStock) => number) =>
    Float64Array.from(stocks, stock => toTenths(read(stock)))
  return {
    groups: ordered.map(([, group]) => group),
    sizes: Float64Array.from(ordered, ([size]) => size),
    initialCounts: Int32Array.from(ordered, ([, group]) => group.length),
    total,
    stocks,
    lengths: tenths(stock => stock.lengthMm),
    trims: tenths(stock => stock.trimMm),
    capacities,
    kerfs: tenths(stock => stock.kerfMm),
    thresholds: tenths(stock => stock.minRemnantMm),
    isNew: Uint8Array.from(stocks, stock => (stock.origin === 'new' ? 1 : 0)),
    hasWarehouse: stocks.some(stock => stock.origin !== 'new'),
    initialStock: Int32Array.from(stocks, stock => Math.min(stock.quantity ?? total, total)),
    unlimited: Uint8Array.from(stocks, stock => (stock.quantity === null || stock.quantity >= total ? 1 : 0)),
  }
}
