import type { ResolvedStock } from './input.ts'
import { toTenths } from './lengths.ts'

/** Stock rows as numbers. Lengths are tenths of a millimetre in doubles, since their sums may pass 2³¹. */
export interface StockNumbers {
  lengths: Float64Array
  trims: Float64Array
  /** Length less trim. */
  capacities: Float64Array
  kerfs: Float64Array
  thresholds: Float64Array
  isNew: Uint8Array
  /** Boards of each row; a row can never give more than one for each piece. */
  initialStock: Int32Array
  /** 1 for rows that cannot run out. */
  unlimited: Uint8Array
}

/** `pieces` is the number of pieces to cut. */
export function stockNumbers(stocks: ResolvedStock[], pieces: number): StockNumbers {
  const tenths = (read: (stock: ResolvedStock) => number) =>
    Float64Array.from(stocks, stock => toTenths(read(stock)))
  return {
    lengths: tenths(stock => stock.lengthMm),
    trims: tenths(stock => stock.trimMm),
    capacities: Float64Array.from(stocks, capacityOf),
    kerfs: tenths(stock => stock.kerfMm),
    thresholds: tenths(stock => stock.minRemnantMm),
    isNew: Uint8Array.from(stocks, stock => (stock.origin === 'new' ? 1 : 0)),
    initialStock: Int32Array.from(stocks, stock => Math.min(stock.quantity ?? pieces, pieces)),
    unlimited: Uint8Array.from(stocks, stock =>
      stock.quantity === null || stock.quantity >= pieces ? 1 : 0,
    ),
  }
}

/** What the pieces and the cuts between them may take of a board, in tenths of a millimetre. */
export function capacityOf({ lengthMm, trimMm }: ResolvedStock): number {
  return toTenths(lengthMm) - toTenths(trimMm)
}
