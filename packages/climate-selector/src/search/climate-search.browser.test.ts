import { openServedPage, type ServedPage, stopClock } from '@marlox/testing'
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import type * as Selector from '../index.ts'
import type { SettlementPlace } from '../types.ts'

declare const selector: typeof Selector
declare const isAnything: (answer: unknown) => answer is unknown

let served: ServedPage
/** Answers of the settlement service, in the order in which they are asked for. */
let asked: string[]
let answer: (url: URL) => Promise<{ status?: number; json?: unknown }>

beforeAll(async () => {
  served = await openServedPage('packages/climate-selector', { path: 'src/testing/page.html' })
  await stopClock(served.page)
  await served.page.route('**/api/settlements/**', async route => {
    const url = new URL(route.request().url())
    asked.push(url.pathname.split('/').at(-1)! + url.search)
    await route.fulfill(await answer(url)).catch(() => {})
  })
})
afterAll(() => served?.close())
beforeEach(async () => {
  await served.page.reload()
  await served.page.waitForFunction(() => 'selector' in globalThis)
  asked = []
  answer = async () => ({ json: { options: [] } })
})

const silence = () => new Promise<never>(() => {})

const search = (query: string, recent: string[] = []) =>
  served.page.evaluate(([query, recent]) => new selector.ClimateSearchClient().request(query, recent), [
    query,
    recent,
  ] as const)

const sochi: SettlementPlace = {
  id: 'osm:n34043670',
  code: 7,
  datasetVersion: 'ru-1-v1',
  locality: 'Сочи',
  region: 'Краснодарский край',
  available: false,
}
const sochiStation = {
  ...sochi,
  id: 'sp131-0533-soci',
  code: undefined,
  datasetVersion: undefined,
  available: true,
}

test('a settlement that is a station of the norm is offered once and keeps its own data', async () => {
  const other = { ...sochi, id: 'osm:n5', code: 8, locality: 'Сочи-2' }
  const misspelt = { ...sochi, id: 'osm:n87705691', code: 9, locality: 'Новороссийск-Порт' }
  answer = async () => ({ json: { options: [sochiStation, other, sochi, misspelt], took: 3 } })
  const recent = Array.from({ length: 13 }, (_, i) => `osm:n${i}`)
  expect(await search('сочи & ко', recent)).toEqual({
    id: 1,
    took: 3,
    options: [{ ...sochi, spId: 'sp131-0533-soci', available: true }, other, misspelt],
  })
  expect(new URLSearchParams(asked[0]!.slice('search?'.length)).get('q')).toBe('сочи & ко')
  expect(new URLSearchParams(asked[0]).get('recent')).toBe(JSON.stringify(recent.slice(0, 12)))
})

test.each([
  ['is down', { status: 503 }],
  ['answers options that cannot be trusted', { json: { options: [{ ...sochi, available: 'yes' }] } }],
])('the stations of the norm are found when the service %s', async (_, broken) => {
  answer = async () => broken
  const reply = await search('сочи')
  expect(reply.options.map(option => option.id)).toEqual(['sp131-0533-soci'])
  expect(reply.note).toBe('Общий справочник недоступен. Показаны сохранённые пункты СП.')
})

test('a newer search replaces one that still waits for the service', async () => {
  answer = async url =>
    url.searchParams.get('q') === 'first' ? silence() : { json: { options: [], note: 'second' } }
  const waiting = await served.page.evaluateHandle(() => {
    const client = new selector.ClimateSearchClient()
    return { client, first: client.request('first', []).catch(error => [error.name, error.message]) }
  })
  await expect.poll(() => asked.length).toBe(1)
  const outcomes = await waiting.evaluate(async ({ client, first }) => {
    const second = await client.request('second', [])
    const third = client.request('first', []).catch(error => [error.name, error.message])
    client.dispose()
    return [await first, [second.id, second.note], await third]
  })
  expect(outcomes).toEqual([
    ['AbortError', 'Поиск заменён новым запросом.'],
    [2, 'second'],
    ['AbortError', 'Поиск завершён.'],
  ])
})

test('a silent or broken worker is ended and the next search starts another', async () => {
  const outcomes = await served.page.evaluate(() => {
    const workers: (Partial<Worker> & { ended?: boolean; sent?: { id: number } })[] = []
    const client = new selector.ClimateSearchClient(() => {
      const worker: (typeof workers)[number] = {
        postMessage: (message: { id: number }) => {
          worker.sent = message
        },
        terminate: () => {
          worker.ended = true
        },
      }
      workers.push(worker)
      return worker as Worker
    })
    Object.assign(globalThis, { client, workers })
    const silent = client.request('a', []).catch(error => error.message)
    Object.assign(globalThis, { silent })
    return workers.length
  })
  expect(outcomes).toBe(1)
  await served.page.clock.runFor(15_000)
  const after = await served.page.evaluate(async () => {
    // biome-ignore lint/suspicious/noExplicitAny: the page's own test state
    const { client, workers, silent } = globalThis as any
    const broken = client.request('b', []).catch((error: Error) => error.message)
    workers[1].onerror(new Event('error'))
    const answered = client.request('c', [])
    workers[1].onmessage({ data: { id: 3, options: ['late'] } })
    workers[2].onmessage({ data: { id: 2, options: ['other'] } })
    workers[2].onmessage({ data: { id: 3, options: [] } })
    return [
      await silent,
      await broken,
      await answered,
      workers.map((worker: { ended?: boolean }) => worker.ended),
    ]
  })
  expect(after).toEqual([
    'Истекло время поиска. Повторите попытку.',
    'Не удалось выполнить поиск населённых пунктов.',
    { id: 3, options: [] },
    [true, true, undefined],
  ])
})

test('callers of one path share a request, but neither its end nor its answer', async () => {
  answer = async () => ({ json: { values: [1] } })
  const outcomes = await served.page.evaluate(async () => {
    const ask = (signal?: AbortSignal) =>
      selector.fetchSettlementApi<{ values: number[] }>(
        'record?code=1',
        isAnything as (answer: unknown) => answer is { values: number[] },
        true,
        signal,
      )
    const hurried = new AbortController()
    const first = ask(hurried.signal).catch(reason => reason)
    const second = ask()
    hurried.abort('left')
    const changed = await second
    changed.values.push(2)
    return [await first, (await ask()).values]
  })
  expect(outcomes).toEqual(['left', [1]])
  expect(asked).toEqual(['record?code=1'])
})

test('32 answers are kept, first in, first out, and no failure', async () => {
  answer = async url => (asked.length === 1 ? { status: 404 } : { json: url.search })
  const failure = await served.page.evaluate(async () => {
    const ask = (code: number) => selector.fetchSettlementApi(`record?code=${code}`, isAnything)
    const failure = await ask(0).catch(error => error.message)
    for (let code = 0; code < 32; code++) await ask(code)
    await ask(0)
    await ask(32)
    await ask(1)
    await ask(0)
    return failure
  })
  expect(failure).toBe('Запись отсутствует в выбранной редакции справочника.')
  expect(asked.length).toBe(1 + 33 + 1)
  expect(asked.at(-1)).toBe('record?code=0')
})

test.each([
  [{ status: 503 }, 'Не удалось загрузить справочник. Повторите попытку.'],
  [{ json: null }, 'Данные справочника повреждены. Повторите попытку.'],
])('an answer that cannot be used fails with a text for the user', async (broken, text) => {
  answer = async () => broken
  const failure = await served.page.evaluate(() =>
    selector
      .fetchSettlementApi('manifest', (answer): answer is object => answer !== null, false)
      .catch(error => error.message),
  )
  expect(failure).toBe(text)
})

test('an answer that does not come within 12 s fails', async () => {
  answer = silence
  const failure = served.page.evaluate(() =>
    selector.fetchSettlementApi('manifest', isAnything, false).catch(error => error.message),
  )
  await expect.poll(() => asked.length).toBe(1)
  await served.page.clock.runFor(12_000)
  expect(await failure).toBe('Истекло время загрузки справочника. Повторите попытку.')
})
