import type { WorkerClient } from '@marlox/product-shell/worker-client'
import { openServedPage, type ServedPage } from '@marlox/testing'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { dryFrame } from '../testing/constructions.ts'
import type { ENVELOPE_WORKER } from './envelope-worker.ts'

declare const client: { WorkerClient: typeof WorkerClient; ENVELOPE_WORKER: typeof ENVELOPE_WORKER }

let served: ServedPage
beforeAll(async () => {
  // Any file of the folder gives the worker its origin.
  served = await openServedPage('apps/thermal', { path: 'package.json' })
  await served.page.addScriptTag({
    type: 'module',
    content: `import { WorkerClient } from '/calculators/heat-loss-app/@id/@marlox/product-shell/worker-client'
      import { ENVELOPE_WORKER } from '/calculators/heat-loss-app/src/results/envelope-worker.ts'
      Object.assign(globalThis, { client: { WorkerClient, ENVELOPE_WORKER } })`,
  })
  await served.page.waitForFunction(() => 'client' in globalThis)
})
afterAll(() => served?.close())

test('a calculation ends the one before it; a worker started ahead answers only what it is asked', async () => {
  const outcomes = await served.page.evaluate(async input => {
    const worker = new client.WorkerClient(client.ENVELOPE_WORKER)
    const request = (thicknessMm: number) =>
      worker.request({ ...input, layers: [{ ...input.layers[0]!, thicknessMm }] }).then(
        reply => 'data' in reply && reply.data.result.actualThicknessMm,
        (failure: Error) => `${failure.name}: ${failure.message}`,
      )
    const answers = [request(10), request(20)]
    await answers[1]
    answers.push(request(30))
    worker.cancel()
    worker.prepare(input)
    answers.push(request(40))
    return Promise.all(answers)
  }, dryFrame)
  const replaced = 'AbortError: Расчёт заменён новым запросом.'
  expect(outcomes).toEqual([replaced, 20, replaced, 40])
})
