/*
 * Keeps the workspace, its saved calculations and the offcut warehouse in IndexedDB through Dexie.
 * `load` has to come first, because it creates the workspace record without which `#commit`
 * throws. A change then goes through `#commit`, which reads workspace and warehouse, lets a
 * mutation alter them in memory, checks the two against each other and writes them back, all in
 * one transaction. The waiting offer is kept apart from that path.
 */
import { materialIdOf } from '@marlox/cutting-core'
import type { Table } from 'dexie'
import type { CuttingOrder } from '../model/order.ts'
import type { WarehousePosition, WarehouseState } from '../model/warehouse-records.ts'
import {
  type CuttingWorkspace,
  createWorkspace,
  type SavedSnapshot,
  type WaitingOffer,
  WORKSPACE_SCHEMA,
} from '../model/workspace.ts'
import { changePositionQuantity } from '../warehouse/change-quantity.ts'
import { checkoutAvailableLots, claimWarehouseSession } from '../warehouse/checkout.ts'
import { dropStaleCheckouts, verifyWarehouse } from '../warehouse/consistency.ts'
import { lotBalances } from '../warehouse/positions.ts'
import { makeTransfer } from '../warehouse/transfer.ts'
import {
  CuttingDatabase,
  DATABASE_NAME,
  moveSavedOrdersToSnapshots,
  WORKSPACE_ID,
  workspaceRecord,
} from './database.ts'
import {
  isReadableCheckout,
  isReadableLot,
  isReadableOffer,
  isReadableOrder,
  isReadableSnapshot,
  isReadableWorkspace,
} from './readable-records.ts'
import { SAVED_NOT_FOUND } from './saved-calculations.ts'
import { ensureCalculationId, normalizeStoredOrder } from './stored-order.ts'

/** Beside the workspace, which every commit writes anew. */
const OFFER_ID = 'offer'
/**
 * The first `load` deletes these unread, so a name belongs here only once nothing in that database
 * is wanted.
 */
const LEGACY_DATABASES = ['quenvar-cutting-v1', 'quenvar-cutting-v2']
const NEWER_WORKSPACE =
  'Данные сохранены более новой версией программы. Обновите программу, чтобы открыть их.'
const UNREADABLE_WORKSPACE =
  'Прежний ввод не удалось прочитать, он отложен. Сохранённые расчёты и склад остались.'
const UNREADABLE_SAVED = 'Сохранённый расчёт повреждён, открыть его нельзя.'

/** Changes both in place; when it fails, nothing is written. It may read the database meanwhile. */
type Mutation = (workspace: CuttingWorkspace, state: WarehouseState) => unknown

const idsOf = (records: { id: string }[] = []) => records.map(record => record.id)

function missingIds(before: string[], after: { id: string }[] | undefined): string[] {
  const kept = new Set(idsOf(after))
  return before.filter(id => !kept.has(id))
}

/**
 * Makes the table match `after`. It deletes only ids listed in `before`, so a damaged record,
 * which the read left out, is not swept away. Both writes rely on the caller's transaction.
 */
async function replaceRecords<Entry extends { id: string }>(
  table: Table<Entry, string>,
  before: string[],
  after: Entry[],
) {
  await table.bulkDelete(missingIds(before, after))
  await table.bulkPut(after)
}

/** The only way to the database. Every change is one transaction over all its stores. */
export class CuttingWorkspaceStore {
  readonly db: CuttingDatabase
  /** What the user must know of the workspace that was loaded; empty for nothing. */
  notice = ''
  #legacyCleared = false

  constructor(db = new CuttingDatabase()) {
    this.db = db
  }

  /** Nobody waits for the deletion: a tab of an earlier release can block it for ever. */
  #clearLegacy(): void {
    if (this.#legacyCleared || this.db.name !== DATABASE_NAME) return
    this.#legacyCleared = true
    for (const name of LEGACY_DATABASES) indexedDB.deleteDatabase(name)
  }

  /**
   * Ends in one of three ways: the stored workspace, a fresh one with any unreadable record put
   * aside first, or a refusal that writes nothing when the data comes from a later schema.
   */
  async load(): Promise<CuttingWorkspace> {
    this.#clearLegacy()
    const { db } = this
    // Only the first opening goes by itself.
    if (db.hasFailed()) await db.open()
    return db.transaction('rw', db.state, db.snapshots, async () => {
      const record = await db.state.get(WORKSPACE_ID)
      const stored: Partial<CuttingWorkspace> | undefined = record?.value
      const schema: number = stored?.schemaVersion ?? 0
      if (schema > WORKSPACE_SCHEMA) throw new Error(NEWER_WORKSPACE)
      if (isReadableWorkspace(stored)) {
        // Done in memory only; the record itself changes with the next commit.
        normalizeStoredOrder(stored.order)
        return stored
      }
      // An older or a damaged workspace cannot be shown, but it is the user's: it is put aside, not overwritten.
      if (record) await db.state.add({ ...record, id: `${WORKSPACE_ID}-superseded-${crypto.randomUUID()}` })
      // An order is rescued only from a record of the current schema whose other parts are
      // damaged.
      const order = schema === WORKSPACE_SCHEMA && isReadableOrder(stored?.order) ? stored.order : undefined
      if (record && !order) this.notice = UNREADABLE_WORKSPACE
      return this.#startFresh(order)
    })
  }

  /** The saved calculations are listed anew. */
  async #startFresh(order?: CuttingOrder): Promise<CuttingWorkspace> {
    const workspace = createWorkspace()
    if (order) workspace.order = normalizeStoredOrder(order)
    const saved = (await this.db.snapshots.toArray())
      .filter(isReadableSnapshot)
      .map(({ id, name, savedAt, fingerprint }) => ({ id, name, savedAt, fingerprint }))
      .sort((a, b) => Date.parse(b.savedAt) - Date.parse(a.savedAt))
    if (saved.length > 0) workspace.savedCalculations = saved
    // Overwrites the unreadable record, whose copy `load` has added in the same transaction: both
    // happen or neither.
    await this.db.state.put(workspaceRecord(workspace))
    return workspace
  }

  async readSaved(id: string): Promise<SavedSnapshot> {
    const snapshot = await this.db.snapshots.get(id)
    if (!snapshot?.order) throw new Error(SAVED_NOT_FOUND)
    if (!isReadableOrder(snapshot.order)) throw new Error(UNREADABLE_SAVED)
    normalizeStoredOrder(snapshot.order)
    return snapshot
  }

  async readOffer(): Promise<WaitingOffer | undefined> {
    const record = await this.#offers.get(OFFER_ID)
    return isReadableOffer(record?.value) ? record.value : undefined
  }

  /** Without an offer, forgets the one kept. */
  async keepOffer(value?: WaitingOffer): Promise<void> {
    if (value) await this.#offers.put({ id: OFFER_ID, value })
    else await this.#offers.delete(OFFER_ID)
  }

  get #offers(): Table<{ id: string; value: WaitingOffer }, string> {
    return this.db.table('state')
  }

  warehouse(): Promise<WarehouseState> {
    const { warehouseLots, warehouseCheckouts } = this.db
    // One transaction for both reads, so no commit can fall between them and leave checkouts that
    // disagree with the lots.
    return this.db.transaction('r', warehouseLots, warehouseCheckouts, () => this.#readWarehouse(true))
  }

  async hasAvailableWarehouse(): Promise<boolean> {
    return lotBalances(await this.warehouse()).some(balance => balance.available > 0)
  }

  /** A change that leaves the lots alone. */
  update(mutation: Mutation): Promise<CuttingWorkspace> {
    // The mutation sees only the lots that checkouts name, and whatever it does to `state.lots` is
    // not written.
    return this.#commit(mutation, false)
  }

  beginWarehouseSession(session: string): Promise<CuttingWorkspace> {
    return this.#commit((workspace, state) => claimWarehouseSession(workspace, state, session), true)
  }

  takeFromWarehouse(session: string): Promise<CuttingWorkspace> {
    return this.#commit((workspace, state) => checkoutAvailableLots(workspace, state, session), true)
  }

  setWarehouseQuantity(
    session: string,
    position: WarehousePosition,
    quantity: number,
  ): Promise<CuttingWorkspace> {
    return this.#commit(
      (workspace, state) => changePositionQuantity(workspace, state, session, position, quantity),
      true,
    )
  }

  /**
   * Transfers are looked up by calculation id, so a result enters the warehouse once, even if it
   * is reopened from a saved copy. A repeated call changes no stock, yet still commits and raises
   * the revision.
   */
  transferToWarehouse(session: string): Promise<CuttingWorkspace> {
    const { warehouseTransfers } = this.db
    return this.#commit(async (workspace, state) => {
      const { calculationId } = workspace.order
      if (calculationId && (await warehouseTransfers.get(calculationId))) return
      await warehouseTransfers.add(makeTransfer(workspace, state, session))
    }, true)
  }

  /**
   * Without `allLots`, only the lots that checkouts name: enough to verify the claimed rows. Damaged records stay in
   * the database, and count as absent.
   */
  async #readWarehouse(allLots: boolean): Promise<WarehouseState> {
    const { warehouseLots, warehouseCheckouts } = this.db
    const checkouts = (await warehouseCheckouts.toArray()).filter(isReadableCheckout)
    // Two checkouts of one lot must bring it once, hence the set. `bulkGet` gives undefined for a
    // missing id, which the filter below has to drop before `lot.material` is read.
    const lots = allLots
      ? await warehouseLots.toArray()
      : await warehouseLots.bulkGet([...new Set(checkouts.map(checkout => checkout.lotId))])
    // By today's rules: a lot of an earlier release goes with the rows that name its material.
    const identified = lots
      .filter(isReadableLot)
      .map(lot => ({ ...lot, materialId: materialIdOf(lot.material) }))
    return { lots: identified, checkouts }
  }

  /**
   * Runs a mutation and stores its result. A throw at any point, from the mutation, the checks or
   * a write, aborts the transaction and leaves the database as it was. A mutation may await
   * database calls but nothing slow besides, since an idle IndexedDB transaction closes by itself.
   */
  #commit(mutation: Mutation, withLots: boolean): Promise<CuttingWorkspace> {
    const { db } = this
    return db.transaction('rw', db.tables, async () => {
      const workspace = (await db.state.get(WORKSPACE_ID))?.value
      if (!workspace) throw new Error('Хранилище не инициализировано.')
      if (workspace.schemaVersion > WORKSPACE_SCHEMA) throw new Error(NEWER_WORKSPACE)
      await ensureCalculationId(normalizeStoredOrder(workspace.order))
      const state = await this.#readWarehouse(withLots)
      // Noted now, because the mutation changes these lists in place and a removed record would
      // leave no trace.
      const before = {
        saved: idsOf(workspace.savedCalculations),
        lots: idsOf(state.lots),
        checkouts: idsOf(state.checkouts),
      }

      await mutation(workspace, state)
      // Taken after the mutation, which may have put another order in place; that one needs an id
      // too.
      const { order } = workspace
      await ensureCalculationId(order)
      dropStaleCheckouts(workspace, state)
      verifyWarehouse(workspace, state)

      await replaceRecords(db.warehouseCheckouts, before.checkouts, state.checkouts)
      if (withLots) await replaceRecords(db.warehouseLots, before.lots, state.lots)
      // An order reopened from a saved copy learns here that its calculation was already
      // transferred.
      const transfer = order.calculationId && (await db.warehouseTransfers.get(order.calculationId))
      if (transfer) order.transferredAt = transfer.createdAt
      // Has to precede the last `put`, so that the workspace record is stored without the saved
      // orders.
      await moveSavedOrdersToSnapshots(workspace, db.snapshots)
      await db.snapshots.bulkDelete(missingIds(before.saved, workspace.savedCalculations))
      // Counts commits, including those whose mutation did nothing. It is stored with the last
      // write, so a failed commit leaves the old number.
      workspace.revision += 1
      await db.state.put(workspaceRecord(workspace))
      return workspace
    })
  }
}
