import { openServedPage } from '@marlox/testing'
import { expect, test } from 'vitest'
import { dryFrame } from '../testing/constructions.ts'
import type * as Client from './envelope-worker-client.ts'

declare const client: typeof Client

test('a calculation ends the one before it; a worker started ahead answers only what it is asked', async () => {
  // Any file of the folder gives the worker its origin.
  const { page, close } = await openServedPage('apps/thermal', { path: 'package.json' })
  await page.addScriptTag({
    type: 'module',
    content: `import * as client from '/calculators/heat-loss-app/src/results/envelope-worker-client.ts'
      Object.assign(globalThis, { client })`,
  })
  await page.waitForFunction(() => 'client' in globalThis)
  const outcomes = await page.evaluate(async input => {
    const worker = new client.EnvelopeWorkerClient()
    const request = (thicknessMm: number) =>
      worker.request({ ...input, layers: [{ ...input.layers[0]!, thicknessMm }] }).then(
        ({ result }) => result.actualThicknessMm,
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
  await close()
})
