import { materialIdOf } from '@marlox/cutting-core'
import { Dexie, type Table, type Transaction } from 'dexie'
import type { WarehouseCheckout, WarehouseLot, WarehouseTransfer } from '../model/warehouse-records.ts'
import type { CuttingWorkspace, SavedSnapshot } from '../model/workspace.ts'
import { hasSavedList, isReadableOrder, isReadableWorkspace, isSavedEntry } from './readable-records.ts'
import { normalizeStoredOrder, orderFingerprint, withoutBoards } from './stored-order.ts'

export const DATABASE_NAME = 'quenvar-cutting-v3'
export const WORKSPACE_ID = 'workspace'

interface WorkspaceRecord {
  id: string
  value: CuttingWorkspace
}

export function workspaceRecord(workspace: CuttingWorkspace): WorkspaceRecord {
  return { id: WORKSPACE_ID, value: { ...workspace, order: withoutBoards(workspace.order) } }
}

/** Keeps the workspace's record small however many calculations are saved. */
export async function moveSavedOrdersToSnapshots(
  workspace: CuttingWorkspace,
  snapshots: Table<SavedSnapshot>,
): Promise<void> {
  for (const entry of workspace.savedCalculations ?? []) {
    if (!isSavedEntry(entry) || !entry.order) continue
    const { id, name, savedAt, order } = entry
    entry.fingerprint = await orderFingerprint(order)
    await snapshots.put({ id, name, savedAt, fingerprint: entry.fingerprint, order: withoutBoards(order) })
    delete entry.order
  }
  workspace.orderFingerprint = await orderFingerprint(workspace.order)
}

async function splitOffSnapshots(upgrade: Transaction): Promise<void> {
  const state = upgrade.table<WorkspaceRecord>('state')
  const record = await state.get(WORKSPACE_ID)
  if (!record || !hasSavedList(record.value)) return
  await moveSavedOrdersToSnapshots(record.value, upgrade.table('snapshots'))
  await state.put(record)
}

/** An order of a shape that this release cannot read stays as it is: it must not keep the database shut. */
async function packStoredOrders(upgrade: Transaction): Promise<void> {
  const snapshots = upgrade.table<SavedSnapshot>('snapshots')
  const fingerprints = new Map<string, string>()
  for (const snapshot of await snapshots.toArray()) {
    if (!isReadableOrder(snapshot.order)) continue
    const order = withoutBoards(normalizeStoredOrder(snapshot.order))
    const fingerprint = await orderFingerprint(order)
    await snapshots.put({ ...snapshot, order, fingerprint })
    fingerprints.set(snapshot.id, fingerprint)
  }
  const state = upgrade.table<WorkspaceRecord>('state')
  const workspace = (await state.get(WORKSPACE_ID))?.value
  if (!isReadableWorkspace(workspace)) return
  workspace.orderFingerprint = await orderFingerprint(normalizeStoredOrder(workspace.order))
  for (const entry of workspace.savedCalculations ?? []) {
    entry.fingerprint = fingerprints.get(entry.id) ?? entry.fingerprint
  }
  await state.put(workspaceRecord(workspace))
}

async function identifyLotMaterials(upgrade: Transaction): Promise<void> {
  await upgrade
    .table<WarehouseLot>('warehouseLots')
    .toCollection()
    .modify(lot => {
      if (typeof lot.material === 'string') lot.materialId = materialIdOf(lot.material)
    })
}

export class CuttingDatabase extends Dexie {
  declare state: Table<WorkspaceRecord, string>
  declare snapshots: Table<SavedSnapshot, string>
  declare warehouseLots: Table<WarehouseLot, string>
  declare warehouseCheckouts: Table<WarehouseCheckout, string>
  declare warehouseTransfers: Table<WarehouseTransfer, string>

  constructor(name = DATABASE_NAME) {
    // Strict: a commit is reported only once it is on the disk.
    super(name, { chromeTransactionDurability: 'strict' })
    this.version(1).stores({ state: 'id' })
    this.version(2).stores({ snapshots: 'id' }).upgrade(splitOffSnapshots)
    this.version(3).stores({
      warehouseLots: 'id',
      warehouseCheckouts: 'id, sessionId',
      warehouseTransfers: 'id',
    })
    this.version(4).upgrade(packStoredOrders)
    this.version(5).upgrade(identifyLotMaterials)
  }
}
