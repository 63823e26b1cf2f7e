export interface CuttingMaterial {
  id: string
  name: string
  /** Saw kerf of stocks that carry none. */
  kerfMm: number
  /** Remnant threshold of stocks that carry none. */
  minRemnantMm: number
}

export interface StockInput {
  id: string
  label: string
  materialId: string
  lengthMm: number
  /** Boards available; null means unlimited, which only new stock may be. */
  quantity: number | null
  kerfMm?: number
  /** A remnant at least this long is kept for later orders. */
  minRemnantMm?: number
  /** Cut off at the start of every board. */
  trimMm: number
  /** Bought for the order, or taken from the warehouse of offcuts. */
  origin: 'new' | 'offcut'
}

export interface PartInput {
  id: string
  label: string
  materialId: string
  lengthMm: number
  quantity: number
  /** Carried unchanged onto every placed piece. */
  sourceRef?: unknown
}

/** A checked, self-contained order: what the optimiser receives and results are compared against. */
export interface CuttingInput {
  schemaVersion: 1
  materials: CuttingMaterial[]
  stocks: StockInput[]
  parts: PartInput[]
}

/** A stock row whose kerf and remnant threshold are settled. */
export interface ResolvedStock extends StockInput {
  kerfMm: number
  minRemnantMm: number
}

/** Takes kerf and remnant threshold from the material where the row leaves them out. */
export function resolveStock(stock: StockInput, materials: CuttingMaterial[]): ResolvedStock {
  const material = materials.find(candidate => candidate.id === stock.materialId)
  return {
    ...stock,
    kerfMm: stock.kerfMm ?? material?.kerfMm ?? 0,
    minRemnantMm: stock.minRemnantMm ?? material?.minRemnantMm ?? 0,
  }
}

export function pieceTotal(input: CuttingInput): number {
  return input.parts.reduce((total, part) => total + part.quantity, 0)
}
