import { openServedPage, type ServedPage } from '@marlox/testing'
import { layer, material, wall } from '@marlox/thermal-core/testing'
import type { EnvelopeWorkerResponse } from '@marlox/thermal-core/types'
import { afterAll, beforeAll, expect, test } from 'vitest'

const input = wall([layer('wall', 500, material('Кладка', { conductivityA: 0.5 }))], {
  operationCondition: 'A',
})

let served: ServedPage
beforeAll(async () => {
  // Any file of the folder gives the worker its origin.
  served = await openServedPage('apps/thermal', { path: 'package.json' })
})
afterAll(() => served?.close())

test('the worker answers every request in turn and outlives a broken one', async () => {
  const requests = [
    { id: 1, input: { ...input, climate: undefined } },
    { id: 2, input },
    { id: 3, input: { ...input, operationCondition: 'B' } },
  ]
  const answers = await served.page.evaluate(
    sent =>
      new Promise<EnvelopeWorkerResponse[]>((resolve, reject) => {
        const worker = new Worker('src/calculation-worker.ts', { type: 'module' })
        const received: EnvelopeWorkerResponse[] = []
        worker.onerror = () => reject(new Error('The worker did not start.'))
        worker.onmessage = ({ data }: MessageEvent<EnvelopeWorkerResponse>) => {
          received.push(data)
          if (received.length === sent.length) resolve(received)
        }
        for (const request of sent) worker.postMessage(request)
      }),
    requests,
  )
  expect(answers).toMatchObject([
    { id: 1, error: expect.any(String) },
    { id: 2, data: { result: { valid: true } } },
    { id: 3, data: { result: { valid: false } } },
  ])
})
