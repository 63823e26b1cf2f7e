import { openServedPage, type ServedPage } from '@marlox/testing'
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { CuttingReply } from './optimiser/cutting-messages.ts'

let served: ServedPage

beforeAll(async () => {
  served = await openServedPage('apps/cutting', {
    path: 'src/optimiser/cutting.worker.ts',
    vite: { configFile: false },
  })
})
afterAll(() => served?.close())

test('the worker answers a page and can be paused', async () => {
  const outcome = await served.page.evaluate(async () => {
    const parts = Array.from({ length: 60 }, (_, index) => ({
      id: `p${index}`,
      label: 'Деталь',
      materialId: 'm',
      lengthMm: 700 + ((index * 379) % 1900),
      quantity: 2,
    }))
    const stock = {
      id: 's',
      label: 'Доска',
      materialId: 'm',
      lengthMm: 6000,
      quantity: null,
      trimMm: 0,
      origin: 'new',
    }
    const material = { id: 'm', name: 'Доска', kerfMm: 3, minRemnantMm: 300 }
    const input = { schemaVersion: 1, materials: [material], stocks: [stock], parts }
    const worker = new Worker('/src/optimiser/cutting.worker.ts', { type: 'module' })
    const kinds: string[] = []
    let pausedAfterMs = 0
    await new Promise<void>((resolve, reject) => {
      let askedAt = 0
      worker.onerror = event => reject(new Error(event.message))
      worker.onmessage = ({ data }: MessageEvent<CuttingReply>) => {
        if (kinds.at(-1) !== data.type) kinds.push(data.type)
        if (data.type === 'progress' && data.progress.stage === 'refinement' && askedAt === 0) {
          askedAt = performance.now()
          worker.postMessage({ type: 'pause', requestId: 'run' })
        }
        if (data.type === 'paused') {
          pausedAfterMs = performance.now() - askedAt
          resolve()
        }
        if (data.type === 'completed') reject(new Error('The run ended without a pause.'))
        if (data.type === 'error') reject(new Error(data.message))
      }
      worker.postMessage({ type: 'calculate', requestId: 'run', input })
    })
    worker.terminate()
    return { first: kinds[0], last: kinds.at(-1), pausedAfterMs }
  })
  expect(outcome).toMatchObject({ first: 'quick-result', last: 'paused' })
  expect(outcome.pausedAfterMs).toBeLessThan(1000)
})

test.each([
  ['Заказ 5/7: "балка"', 'Заказ 5-7- -балка-.csv'],
  ['', 'Раскрой.csv'],
  ['я'.repeat(200), `${'я'.repeat(150)}.csv`],
])('the file of an order named %j is saved as %j', async (name, fileName) => {
  const saved = served.page.waitForEvent('download')
  const order = JSON.stringify({ name })
  await served.page.evaluate(
    `import('/src/results/csv/cutting-csv.ts').then(csv => csv.downloadCuttingCsv(new Blob(['1']), ${order}))`,
  )
  expect((await saved).suggestedFilename()).toBe(fileName)
})
