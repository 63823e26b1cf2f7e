import { expect, test, vi } from 'vitest'
import { cuttingVisitorId, postCuttingUsage } from './usage-route.ts'

const ID = '3F2B8C1E-5D4A-4B6C-9E7F-0A1B2C3D4E5F'

test.each([
  [ID, true],
  [ID.replace('-4B6C', '-1B6C'), false],
  [ID.replace('-9E7F', '-7E7F'), false],
  [`{${ID}}`, false],
  [null, false],
])('the stored visitor id %s is kept: %s', (stored, kept) => {
  let value = stored
  const id = cuttingVisitorId({ getItem: () => value, setItem: (_, text) => (value = text) })
  expect([id === stored, value]).toEqual([kept, id])
})

test('without storage a page keeps one id', () => {
  const refuse = () => {
    throw new Error('Storage is off.')
  }
  const storage = { getItem: refuse, setItem: refuse }
  expect(cuttingVisitorId(storage)).toBe(cuttingVisitorId(storage))
})

const totals = (visitors: number, calculations: number) => Response.json({ visitors, calculations })

test.each([
  [[totals(3, 5)], { visitors: 3, calculations: 5 }],
  [[new Response('', { status: 503 }), totals(3, 5)], { visitors: 3, calculations: 5 }],
  [[totals(-1, 5), totals(3, 0.5)], 'Invalid counters'],
  [[new Response('no JSON'), new Response('', { status: 403 })], 'Counters unavailable'],
])('an event is sent a second time when the first attempt fails (%#)', async (answers, outcome) => {
  const bodies: unknown[] = []
  const send = vi.fn<typeof fetch>(async (_, request) => answers[bodies.push(request!.body) - 1]!)
  const event = { kind: 'visit', id: ID } as const
  expect(await postCuttingUsage(event, send).catch(error => error.message)).toEqual(outcome)
  expect(bodies).toEqual(answers.map(() => JSON.stringify(event)))
})
