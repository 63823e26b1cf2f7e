/*
 * Drives the real store inside a browser page, against that browser's own IndexedDB. The tests
 * send functions to the page, where `storeTools` opens stores and reads their records, and check
 * here what comes back. One served page is shared by them all. A random workshop covers the
 * warehouse rules; the other tests cover failed commits, snapshots, older and newer data, and
 * leftover databases.
 */
import { openServedPage, type ServedPage } from '@marlox/testing'
import * as fc from 'fast-check'
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { Step, work } from './testing/workshop.ts'

let served: ServedPage

beforeAll(async () => {
  served = await openServedPage('apps/cutting', {
    path: 'src/store/testing/page.html',
    vite: { optimizeDeps: { entries: ['src/store/testing/page.html'] } },
  })
  await served.page.waitForFunction(() => globalThis.storeTools)
})
afterAll(() => served?.close())

type Outcome = Awaited<ReturnType<typeof work>>[number]

const total = (records: { quantity: number }[]) => records.reduce((sum, record) => sum + record.quantity, 0)

/**
 * Checks one outcome for rules that hold after whichever step: no empty records, no lot overdrawn,
 * rows and checkouts in exact agreement, and as many pieces as were entered.
 */
function expectSoundWarehouse({ state, lots, checkouts, transfers, entered }: Outcome) {
  const { order, warehouseSession } = state[0]!.value
  expect([...lots, ...checkouts].filter(record => record.quantity < 1)).toEqual([])
  // Pieces that are checked out still count in their lot: a lot of 5 may carry checkouts of 2 and
  // 3, but not of 2 and 4.
  for (const lot of lots)
    expect(total(checkouts.filter(({ lotId }) => lotId === lot.id))).toBeLessThanOrEqual(lot.quantity)

  const claimed = order.draft.stocks.filter(row => row.warehouse?.sessionId)
  const claims = claimed.flatMap(({ id, warehouse }) =>
    warehouse!.allocations.map(({ lotId, quantity }) => `${id} ${lotId} ${quantity} ${warehouse!.sessionId}`),
  )
  const held = checkouts.map(
    ({ rowId, lotId, quantity, sessionId }) => `${rowId} ${lotId} ${quantity} ${sessionId}`,
  )
  // Both lists are sorted because neither order means anything. Equality catches a row without its
  // checkout, a checkout without its row and a doubled entry alike.
  expect(held.sort()).toEqual(claims.sort())
  // A claimed row of 5 may draw 2 from one lot and 3 from another, but each lot must have the
  // row's own length.
  for (const { warehouse, quantity, lengthMm } of claimed) {
    expect([warehouse!.sessionId, quantity]).toEqual([warehouseSession, total(warehouse!.allocations)])
    for (const { lotId } of warehouse!.allocations)
      expect(lots.find(lot => lot.id === lotId)?.lengthMm).toBe(lengthMm)
  }
  // Checkouts are left out of the sum, since their pieces are still in the lots. With 10 entered
  // and 3 consumed by transfers, the lots must hold 7.
  expect(total(lots) + total(transfers.flatMap(transfer => transfer.consumed))).toBe(entered)
}

/** What a user may be told; any other refusal means that the warehouse caught a fault of our own. */
const USERS_FAULT =
  /^(Нет доступных|Складские позиции не взяты|Отсутствуют заготовки|Введите длину|Сохранённый расчёт не найден)/

test('whatever a workshop does, no piece is doubled or lost, and a refusal changes nothing', async () => {
  // Steps drawn singly would rarely line up into take, apply, save and transfer, so the longer
  // sequences are offered as phrases of their own.
  const phrases: Step['kind'][][] = [
    ['addStock'],
    ['removeStock'],
    ['apply'],
    ['clearResult'],
    ['save'],
    ['claim'],
    ['take'],
    ['changeQuantity'],
    ['transfer'],
    ['take', 'changeQuantity'],
    ['take', 'apply', 'save', 'transfer'],
    ['openSaved', 'transfer'],
  ]
  const phrase = fc
    .tuple(fc.constantFrom(...phrases), fc.nat(5), fc.nat(6))
    .map(([kinds, pick, amount]) => kinds.map(kind => ({ kind, pick, amount })))
  let writtenOff = 0
  await fc.assert(
    fc.asyncProperty(fc.array(phrase, { minLength: 8, maxLength: 16 }), async chosen => {
      // The opening step must succeed: a refusal is compared with the outcome before it, and the
      // first has none. With 8 to 16 phrases of one to four steps, a run has 9 to 65 steps.
      const steps: Step[] = [{ kind: 'addStock', pick: 0, amount: 5 }, ...chosen.flat()]
      const outcomes = await served.page.evaluate(steps => storeTools.work(steps), steps)
      for (const [index, outcome] of outcomes.entries()) {
        expectSoundWarehouse(outcome)
        if (outcome.refusal === undefined) continue
        expect(outcome.refusal).toMatch(USERS_FAULT)
        // Apart from the refusal's text, everything in the outcome must equal the previous one, so
        // a refused step has written nothing.
        expect(outcome).toEqual({ ...outcomes[index - 1], refusal: outcome.refusal })
      }
      writtenOff += total(outcomes.at(-1)!.transfers.flatMap(transfer => transfer.consumed))
    }),
    { numRuns: 40 },
  )
  // Without this the test could pass on runs in which no transfer ever consumed a piece.
  expect(writtenOff).toBeGreaterThan(0)
})

test('a commit that fails at its very last write leaves every store and the revision as they were', async () => {
  const { before, after, failure } = await served.page.evaluate(async () => {
    const { storeNamed, storedRecords, calculate, workspaceOf, saveCalculation } = storeTools
    const store = storeNamed()
    await store.load()
    await store.beginWarehouseSession('tab')
    await store.update(workspace => {
      workspace.order = calculate(workspaceOf('6000 5', '5000 2')).order
      saveCalculation(workspace, 'Стена')
    })
    const before = await storedRecords(store.db)
    // `#commit` writes the workspace record last, and putting over an existing record fires
    // Dexie's `updating` hook. By then the other stores have been written, so only a rollback can
    // restore them.
    store.db.state.hook('updating', () => {
      throw new Error('The disk is full.')
    })
    const refusals = await Promise.allSettled([
      store.transferToWarehouse('tab'),
      store.update(workspace => {
        // This commit would delete one snapshot and add another before it fails; both have to be
        // undone.
        workspace.savedCalculations = []
        saveCalculation(workspace, 'Крыша')
      }),
    ])
    const failure = refusals.map(refusal => refusal.status === 'rejected' && refusal.reason.message)
    return { before, after: await storedRecords(store.db), failure }
  })
  expect(failure).toEqual(['The disk is full.', 'The disk is full.'])
  // The session and the update each raised the revision by one, from 0.
  expect(before.state[0]!.value.revision).toBe(2)
  expect(after).toEqual(before)
})

test('a saved order lives in a snapshot without its boards, and goes with its entry', async () => {
  const outcome = await served.page.evaluate(async () => {
    const { storeNamed, storedRecords, calculate, workspaceOf, ...saved } = storeTools
    const store = storeNamed()
    await store.load()
    const { activeSavedId: id } = await store.update(workspace => {
      workspace.order = calculate(workspaceOf('6000 5', '5000 2')).order
      saved.saveCalculation(workspace, 'Стена')
    })
    const stored = await storedRecords(store.db)
    const snapshot = await store.readSaved(id!)
    const opened = await store.update(workspace => saved.openSavedCalculation(workspace, id!, snapshot))
    await store.update(workspace => saved.deleteSavedCalculation(workspace, id!))
    const left = await store.db.snapshots.count()
    return { stored, boards: opened.order.boards.length, current: saved.isActiveSavedCurrent(opened), left }
  })
  const [{ order, ...entry }] = outcome.stored.snapshots as [Outcome['snapshots'][0]]
  expect(entry.fingerprint).toMatch(/^[0-9a-f]{64}$/)
  expect(outcome.stored.state[0]!.value).toMatchObject({ savedCalculations: [entry], order: { boards: [] } })
  // `toMatchObject` overlooks extra properties, so the missing order needs a check of its own.
  expect(outcome.stored.state[0]!.value.savedCalculations![0]).not.toHaveProperty('order')
  expect(order.boards).toEqual([])
  // The boards were not stored, so the one here was worked out again on opening. Two 5000 mm parts
  // cannot share a 6000 mm board, so that one entry stands for two equal boards.
  expect(outcome).toMatchObject({ boards: 1, current: true, left: 0 })
})

test('the first database opens with its saved orders, and its result is transferred once', async () => {
  const outcome = await served.page.evaluate(async () => {
    const { writeOlderDatabase, olderOrder, storeNamed, isActiveSavedCurrent, openSavedCalculation } =
      storeTools
    const order = olderOrder()
    const savedCalculations = [
      { id: 'wall', name: 'Стена', savedAt: order.createdAt, order: structuredClone(order) },
    ]
    const value = { schemaVersion: 3, revision: 7, order, savedCalculations, activeSavedId: 'wall' }
    await writeOlderDatabase('first', 1, { state: [{ id: 'workspace', value }] })
    const store = storeNamed('first')
    const loaded = await store.load()
    await store.beginWarehouseSession('tab')
    await store.transferToWarehouse('tab')
    const snapshot = await store.readSaved('wall')
    const opened = await store.update(workspace => openSavedCalculation(workspace, 'wall', snapshot))
    // The reopened copy is the same calculation under the same id, so this second transfer finds
    // the first on record and adds nothing: 3 pieces of 997 mm, not 6.
    await store.transferToWarehouse('tab')
    return {
      version: store.db.verno,
      loaded,
      current: isActiveSavedCurrent(loaded),
      opened,
      ...(await store.warehouse()),
    }
  })
  expect(outcome).toMatchObject({
    version: 5,
    loaded: { revision: 7, order: { boards: [{ copies: 3 }], dirty: false } },
    current: true,
    opened: {
      order: {
        calculationId: expect.stringMatching(/^legacy-[0-9a-f]{64}$/),
        transferredAt: expect.any(String),
      },
    },
    lots: [{ lengthMm: 997, quantity: 3 }],
  })
})

test('a workspace of an older schema is put aside; saved calculations and the warehouse stay in reach', async () => {
  const outcome = await served.page.evaluate(async () => {
    const { writeOlderDatabase, olderOrder, storeNamed, storedRecords } = storeTools
    const snapshot = (name: string, savedAt: string, order: object) => ({ id: name, name, savedAt, order })
    await writeOlderDatabase('third', 3, {
      state: [{ id: 'workspace', value: { schemaVersion: 2, orders: ['as it was'] } }],
      snapshots: [
        snapshot('Крыша', '2025-01-01T00:00:00.000Z', olderOrder()),
        snapshot('Стена', '2025-02-01T00:00:00.000Z', olderOrder()),
        snapshot('Без таблиц', '2024-01-01T00:00:00.000Z', { result: {} }),
      ],
      warehouseLots: [{ id: 'lot', material: 'COCHA', materialId: 'material:cocha', quantity: 1 }],
    })
    const store = storeNamed('third')
    // The second load must find the fresh workspace and read it, not put it aside in turn.
    const [first, second] = [await store.load(), await store.load()]
    return { first, second, ...(await storedRecords(store.db)) }
  })
  expect(outcome.first).toMatchObject({
    revision: 0,
    savedCalculations: [{ name: 'Стена' }, { name: 'Крыша' }],
  })
  expect(outcome.second).toEqual(outcome.first)
  expect(outcome.state.map(record => record.value)).toEqual([
    outcome.first,
    { schemaVersion: 2, orders: ['as it was'] },
  ])
  expect(outcome.lots[0]!.materialId).toBe('material:сосна')
})

test('a workspace of a later release is refused and left as it is', async () => {
  const record = { id: 'workspace', value: { schemaVersion: 4, order: 'unknown' } }
  const outcome = await served.page.evaluate(async record => {
    const store = storeTools.storeNamed()
    await store.db.table('state').put(record)
    const refusals = await Promise.allSettled([store.load(), store.update(() => {})])
    return [refusals.map(refusal => refusal.status), await store.db.state.toArray()]
  }, record)
  expect(outcome).toEqual([['rejected', 'rejected'], [record]])
})

test('the workspace opens while an old tab holds a former database, which goes when that tab does', async () => {
  const { page } = served
  // The handle keeps this connection open inside the page across the steps below; an open
  // connection that ignores `versionchange` blocks the deletion of its database.
  const held = await page.evaluateHandle(async () => {
    const request = indexedDB.open('quenvar-cutting-v2')
    await new Promise(resolve => request.addEventListener('success', resolve))
    return request.result
  })
  // The name has to be the store's default one, as a store under another leaves former databases
  // alone.
  expect(await page.evaluate(() => storeTools.storeNamed('quenvar-cutting-v3').load())).toMatchObject({
    revision: 0,
  })
  await held.evaluate(db => db.close())
  const names = () => page.evaluate(async () => (await indexedDB.databases()).map(db => db.name))
  await expect.poll(names).not.toContain('quenvar-cutting-v2')
})
