import { unpackResult } from '@marlox/cutting-core'
import { Dexie } from 'dexie'
import type { CuttingOrder } from '../../model/order.ts'
import { calculate, workspaceOf } from '../../testing/workspaces.ts'

const STORES = [
  { state: 'id' },
  { snapshots: 'id' },
  { warehouseLots: 'id', warehouseCheckouts: 'id, sessionId', warehouseTransfers: 'id' },
]

/** Writes records, by store, as the release with this version of the database did. */
export async function writeOlderDatabase(name: string, version: number, records: Record<string, object[]>) {
  const db = new Dexie(name)
  db.version(version).stores(Object.assign({}, ...STORES.slice(0, version)))
  for (const [store, entries] of Object.entries(records)) await db.table(store).bulkPut(entries)
  db.close()
}

/** Three equal boards, stored one by one, beside the result as well, and without a calculation id. */
export function olderOrder(): CuttingOrder {
  const { calculationId: _, ...order } = calculate(workspaceOf('6000 0 Доска', '5000 3 Доска')).order
  const result = unpackResult(order.result!)
  return { ...order, result, boards: result.boards }
}
