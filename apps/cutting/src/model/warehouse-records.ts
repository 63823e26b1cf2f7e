/** The copies of one packed board that a lot's pieces were left from. */
interface SourceBoardRange {
  baseId: string
  /** Copies still in the lot. */
  count: number
  ids?: string[]
  /** The first copy still in the lot; absent means 0. */
  start?: number
}

interface LotSource {
  sourceCalculationId?: string
  sourceBoardId?: string
  sourceBoardRange?: SourceBoardRange
}

/** Equal pieces that entered the warehouse together. */
export interface WarehouseLot extends LotSource {
  id: string
  createdAt: string
  material: string
  materialId: string
  lengthMm: number
  kerfMm: number
  trimMm: number
  minRemnantMm: number
  quantity: number
}

export interface WarehouseAllocation {
  lotId: string
  quantity: number
}

/** Pieces of a lot that a session has reserved for a stock row. */
export interface WarehouseCheckout extends WarehouseAllocation {
  id: string
  rowId: string
  sessionId: string
}

/** Pieces of a lot written off as used. */
export interface WarehouseConsumption extends WarehouseAllocation, LotSource {}

export interface WarehouseTransfer {
  /** The calculation's id when there is one, so that no calculation is transferred twice. */
  id: string
  calculationId?: string
  createdAt: string
  consumed: WarehouseConsumption[]
  receivedLotIds: string[]
}

export interface WarehouseState {
  lots: WarehouseLot[]
  checkouts: WarehouseCheckout[]
}

/** A row of the warehouse screen: the free or the reserved pieces of all lots that are alike. */
export interface WarehousePosition {
  key: string
  material: string
  lengthMm: number
  quantity: number
  status: 'available' | 'checkout'
  kerfMm: number
  trimMm: number
  allocations: WarehouseAllocation[]
}
