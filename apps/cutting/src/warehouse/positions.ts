import type {
  WarehouseAllocation,
  WarehouseLot,
  WarehousePosition,
  WarehouseState,
} from '../model/warehouse-records.ts'

/** Lots with equal keys are shown and taken together. */
export function positionKey(lot: WarehouseLot): string {
  return JSON.stringify([lot.materialId, lot.lengthMm, lot.kerfMm, lot.trimMm, lot.minRemnantMm])
}

export function totalQuantity(allocations: readonly WarehouseAllocation[]): number {
  return allocations.reduce((total, allocation) => total + allocation.quantity, 0)
}

/** Every lot with the number of its pieces that checkouts hold, and of the others. */
export function lotBalances({ lots, checkouts }: WarehouseState) {
  const byLot = Map.groupBy(checkouts, checkout => checkout.lotId)
  return lots.map(lot => {
    const checkout = totalQuantity(byLot.get(lot.id) ?? [])
    return { lot, checkout, available: lot.quantity - checkout }
  })
}

export function warehousePositions(state: WarehouseState): WarehousePosition[] {
  const positions = new Map<string, WarehousePosition>()
  for (const balance of lotBalances(state)) {
    const { id: lotId, material, lengthMm, kerfMm, trimMm } = balance.lot
    for (const status of ['available', 'checkout'] as const) {
      const quantity = balance[status]
      if (quantity <= 0) continue
      const key = `${positionKey(balance.lot)}:${status}`
      const position = positions.get(key) ?? {
        key,
        material,
        lengthMm,
        quantity: 0,
        status,
        kerfMm,
        trimMm,
        allocations: [],
      }
      position.quantity += quantity
      position.allocations.push({ lotId, quantity })
      positions.set(key, position)
    }
  }
  return [...positions.values()]
}
