import type { ResolvedStock } from '../order/input.ts'
import { capacityOf, type StockNumbers, stockNumbers } from '../order/stock-numbers.ts'
import type { CuttingPiece } from '../result/build-result.ts'

/** One material in numbers: its distinct piece sizes from the longest down and its stock rows. */
export interface MaterialModel extends StockNumbers {
  /** The pieces of each size, in their incoming order. */
  groups: CuttingPiece[][]
  sizes: Float64Array
  initialCounts: Int32Array
  total: number
  stocks: ResolvedStock[]
  hasWarehouse: boolean
}

/** Leaves out the pieces that no board can hold: no search could do anything for them. */
export function buildMaterialModel(pieces: CuttingPiece[], stocks: ResolvedStock[]): MaterialModel {
  const longest = Math.max(0, ...stocks.filter(({ quantity }) => quantity !== 0).map(capacityOf))
  const fitting = pieces.filter(piece => piece.size <= longest)
  const bySize = new Map<number, CuttingPiece[]>()
  for (const piece of fitting) {
    const group = bySize.get(piece.size)
    if (group) group.push(piece)
    else bySize.set(piece.size, [piece])
  }
  const ordered = [...bySize].sort(([a], [b]) => b - a)
  const total = fitting.length
  return {
    groups: ordered.map(([, group]) => group),
    sizes: Float64Array.from(ordered, ([size]) => size),
    initialCounts: Int32Array.from(ordered, ([, group]) => group.length),
    total,
    stocks,
    hasWarehouse: stocks.some(stock => stock.origin !== 'new'),
    ...stockNumbers(stocks, total),
  }
}
