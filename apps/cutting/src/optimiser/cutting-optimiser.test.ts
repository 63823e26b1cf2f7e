/*
 * Runs the optimiser with the real planner but a clock of its own, and checks the order and
 * content of its replies. `session` records each reply and hands it to a callback, which plays the
 * page and can send requests in the middle of a run. The promise of a calculate request settles
 * when its run has ended, so the tests await it before they look at the replies.
 */
import type { CuttingInput } from '@marlox/cutting-core'
import { compareResults } from '@marlox/cutting-core'
import { expect, test } from 'vitest'
import type { CuttingReply } from './cutting-messages.ts'
import { createCuttingOptimiser } from './cutting-optimiser.ts'

/**
 * With no kerf and no trim, lengths simply add up to the board's length. A null quantity sets no
 * limit on the boards.
 */
function order(lengths: number[], lengthMm = 1000): CuttingInput {
  return {
    schemaVersion: 1,
    materials: [{ id: 'm', name: 'Доска', kerfMm: 0, minRemnantMm: 300 }],
    stocks: [
      { id: 's', label: 'Доска', materialId: 'm', lengthMm, quantity: null, trimMm: 0, origin: 'new' },
    ],
    parts: lengths.map((length, index) => ({
      id: `p${index}`,
      label: 'Деталь',
      materialId: 'm',
      lengthMm: length,
      quantity: 1,
    })),
  }
}

/** Takes some time: the greedy plan needs a board more than the best one. */
const hardOrder = order([
  410, 405, 395, 385, 370, 365, 355, 345, 335, 330, 325, 320, 310, 305, 300, 295, 285, 265,
])

/** An optimiser whose page acts on its messages; every slice takes 10 ms of its clock. */
function session(react: (reply: CuttingReply, ask: ReturnType<typeof createCuttingOptimiser>) => void) {
  const replies: CuttingReply[] = []
  let time = 0
  // The clock moves only when it is read or `wait` is called, so the speed of the machine doesn't
  // matter to the times measured.
  const host = { now: () => (time += 0.01), turn: () => new Promise<void>(resolve => setImmediate(resolve)) }
  const ask = createCuttingOptimiser(
    reply => {
      // A copy keeps the reply as it was when posted, whatever the run does with the object later.
      replies.push(structuredClone(reply))
      // `ask` is assigned by now, since nothing is posted before the first request.
      react(reply, ask)
    },
    { ...host },
  )
  return {
    ask,
    replies,
    wait: (ms: number) => {
      time += ms
    },
  }
}

const kinds = (replies: CuttingReply[]) =>
  replies.map(reply => reply.type).filter(type => type !== 'progress')

test('a run gives a quick result, then better ones, and ends', async () => {
  const { ask, replies } = session(() => {})
  const run = ask({ type: 'calculate', requestId: 'a', input: hardOrder })
  // The first call has set `active` before it waits for anything, so this one is dropped without a
  // reply.
  await ask({ type: 'calculate', requestId: 'b', input: hardOrder })
  await run
  expect(new Set(replies.map(reply => reply.requestId))).toEqual(new Set(['a']))
  expect(kinds(replies)[0]).toBe('quick-result')
  expect(kinds(replies).at(-1)).toBe('completed')
  const results = replies.flatMap(reply => ('result' in reply ? [reply.result] : []))
  // The slice starts at the second result, so `results[index]` is the one sent just before. The
  // completed result is left out, because it may be no better than the last candidate.
  for (const [index, result] of results.slice(1, -1).entries()) {
    expect(compareResults(result, results[index]!)).toBeLessThan(0)
  }
  expect(results.every(result => result.packing === 1)).toBe(true)
  expect(results[0]).not.toHaveProperty('search')
})

test('a pause is reported once and stops the clock until it ends', async () => {
  let paused = false
  const { ask, replies, wait } = session((reply, tell) => {
    // Without the flag, progress after the resume would pause the run again.
    if (reply.type === 'progress' && !paused) {
      paused = true
      // Neither a pause for another run nor a repeated one may add a report.
      void tell({ type: 'pause', requestId: 'other' })
      void tell({ type: 'pause', requestId: 'a' })
      void tell({ type: 'pause', requestId: 'a' })
    }
    if (reply.type === 'paused') {
      // The resume comes in a later turn, when the run is already waiting and has set `goOn`.
      setTimeout(() => {
        wait(3_600_000)
        void tell({ type: 'resume', requestId: 'a' })
      }, 20)
    }
  })
  await ask({ type: 'calculate', requestId: 'a', input: hardOrder })
  expect(kinds(replies).filter(type => type === 'paused')).toHaveLength(1)
  const pause = replies.find(reply => reply.type === 'paused')!
  expect(pause).toMatchObject({ result: { stopped: true, packing: 1, search: { termination: 'stopped' } } })
  const end = replies.at(-1)!
  expect(end).toMatchObject({ type: 'completed', result: { stopped: false } })
  // The pause lasted 3,600,000 ms on the clock, so a smaller figure shows that it was not counted.
  expect(end.type === 'completed' && end.result.elapsedMs).toBeLessThan(1_000_000)
})

test('a pause taken back before the slice ends goes unnoticed', async () => {
  const { ask, replies } = session((reply, tell) => {
    if (reply.type !== 'quick-result') return
    // Both requests are handled inside `post`, before the search begins, so `waitIfPaused` finds
    // `pausing` false.
    void tell({ type: 'pause', requestId: 'a' })
    void tell({ type: 'resume', requestId: 'a' })
  })
  await ask({ type: 'calculate', requestId: 'a', input: hardOrder })
  expect(kinds(replies)).not.toContain('paused')
})

test('an unsound order gives one error with every issue, and the next order is taken', async () => {
  const { ask, replies } = session(() => {})
  const input = order([100])
  input.materials[0]!.name = ''
  // The same row twice repeats its id, which is the second issue beside the blank name.
  input.stocks.push(input.stocks[0]!)
  await ask({ type: 'calculate', requestId: 'a', input })
  await ask({ type: 'calculate', requestId: 'b', input: order([100]) })
  // The error is the very first reply: the quick plan already fails, so no result goes out before
  // it.
  expect(replies[0]).toEqual({
    type: 'error',
    requestId: 'a',
    message: 'Укажите название материала.\nПовторяется идентификатор строки.',
  })
  expect(replies.at(-1)).toMatchObject({ type: 'completed', requestId: 'b', result: { quality: 'proven' } })
})

// The iterations of the quick result tell the engines apart: 25 up to 1000 pieces, 1 from 1001 on.
test.each([
  [1000, 25],
  [1001, 1],
])('%i pieces are planned by the engine for their number', async (pieces, iterations) => {
  const { ask, replies } = session(() => {})
  const input = order([600])
  input.parts = [
    { ...input.parts[0]!, quantity: 1000 },
    ...(pieces > 1000 ? [{ ...input.parts[0]!, id: 'more' }] : []),
  ]
  await ask({ type: 'calculate', requestId: 'a', input })
  expect(replies[0]).toMatchObject({ type: 'quick-result', result: { iterations } })
  // Two 600 mm pieces don't fit on 1000 mm, so there are as many boards as pieces.
  expect(replies.at(-1)).toMatchObject({ type: 'completed', result: { summary: { boardCount: pieces } } })
})
