import { emptyPartRow, emptyStockRow, normalizeStockRows } from '@marlox/cutting-core'
import { noteEdit } from '../../model/order.ts'
import type { CuttingWorkspace } from '../../model/workspace.ts'
import { calculate } from '../../testing/workspaces.ts'
import { warehousePositions } from '../../warehouse/positions.ts'
import { clearResult } from '../clearing.ts'
import { CuttingDatabase } from '../database.ts'
import { openSavedCalculation, saveCalculation } from '../saved-calculations.ts'
import { CuttingWorkspaceStore } from '../workspace-store.ts'

/** Something a user does; `pick` chooses among what there is, `amount` is a number typed. */
export interface Step {
  kind: keyof typeof STEPS
  pick: number
  amount: number
}

interface Bench {
  store: CuttingWorkspaceStore
  workspace: CuttingWorkspace
  session: string
  /** Pieces brought into the warehouse less those struck off by hand, counted without looking at the lots. */
  entered: number
  transferred: Set<string>
}

const chosen = <Entry>(entries: Entry[], pick: number) => entries[pick % entries.length]
const sum = (numbers: number[]) => numbers.reduce((total, number) => total + number, 0)

function edit({ store }: Bench, change: (workspace: CuttingWorkspace) => void) {
  return store.update(workspace => {
    change(workspace)
    noteEdit(workspace.order)
  })
}

/** Boards of finite new rows that the result leaves whole, and its reusable remnants. */
function piecesToReceive({ order }: CuttingWorkspace): number {
  const finite = order.draft.stocks.filter(row => !row.warehouse && row.lengthMm && row.quantity)
  const copies = (boards: typeof order.boards) => sum(boards.map(board => board.copies ?? 1))
  const cut = copies(order.boards.filter(board => finite.some(row => row.id === board.stock.id)))
  return sum(finite.map(row => row.quantity!)) - cut + copies(order.boards.filter(board => board.reusable))
}

const STEPS = {
  addStock: (bench: Bench, pick: number, amount: number) =>
    edit(bench, ({ order: { draft } }) => {
      const row = { ...emptyStockRow(), lengthMm: chosen([3000, 6000], pick)!, quantity: amount }
      draft.stocks = normalizeStockRows([row, ...draft.stocks])
    }),
  removeStock: (bench: Bench, pick: number) =>
    edit(bench, ({ order: { draft } }) => void draft.stocks.splice(pick % draft.stocks.length, 1)),
  apply: ({ store }: Bench, pick: number, amount: number) =>
    store.update(workspace => {
      workspace.order.draft.parts = [
        { ...emptyPartRow(), lengthMm: chosen([700, 1100, 2500], pick)!, quantity: amount + 1 },
      ]
      calculate(workspace)
    }),
  clearResult: ({ store }: Bench) => store.update(clearResult),
  save: ({ store }: Bench) => store.update(workspace => saveCalculation(workspace, 'Заказ')),
  async openSaved({ store, workspace }: Bench, pick: number) {
    const id = chosen(workspace.savedCalculations ?? [], pick)?.id ?? ''
    const snapshot = await store.readSaved(id)
    return store.update(stored => openSavedCalculation(stored, id, snapshot))
  },
  claim(bench: Bench) {
    bench.session = crypto.randomUUID()
    return bench.store.beginWarehouseSession(bench.session)
  },
  take: ({ store, session }: Bench) => store.takeFromWarehouse(session),
  async changeQuantity(bench: Bench, pick: number, amount: number) {
    const position = chosen(warehousePositions(await bench.store.warehouse()), pick)
    if (!position) return bench.workspace
    const workspace = await bench.store.setWarehouseQuantity(bench.session, position, amount)
    bench.entered += amount - position.quantity
    return workspace
  },
  async transfer(bench: Bench) {
    const { calculationId } = bench.workspace.order
    const workspace = await bench.store.transferToWarehouse(bench.session)
    if (!calculationId || !bench.transferred.has(calculationId))
      bench.entered += piecesToReceive(bench.workspace)
    if (calculationId) bench.transferred.add(calculationId)
    return workspace
  },
}

/** Every record of the database. */
export async function storedRecords(db: CuttingDatabase) {
  return {
    state: await db.state.toArray(),
    snapshots: await db.snapshots.toArray(),
    lots: await db.warehouseLots.toArray(),
    checkouts: await db.warehouseCheckouts.toArray(),
    transfers: await db.warehouseTransfers.toArray(),
  }
}

export function storeNamed(name: string = crypto.randomUUID()): CuttingWorkspaceStore {
  return new CuttingWorkspaceStore(new CuttingDatabase(name))
}

/** Does the steps in a database of their own, and tells for each its refusal, if any, and what is stored after it. */
export async function work(steps: Step[]) {
  const store = storeNamed()
  const bench: Bench = {
    store,
    workspace: await store.load(),
    session: '',
    entered: 0,
    transferred: new Set(),
  }
  bench.workspace = await STEPS.claim(bench)
  const outcomes = []
  for (const { kind, pick, amount } of steps) {
    let refusal: string | undefined
    try {
      bench.workspace = await STEPS[kind](bench, pick, amount)
    } catch (error) {
      refusal = (error as Error).message
    }
    outcomes.push({ refusal, entered: bench.entered, ...(await storedRecords(store.db)) })
  }
  await store.db.delete()
  return outcomes
}
