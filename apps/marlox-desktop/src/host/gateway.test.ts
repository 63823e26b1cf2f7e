import { afterEach, beforeEach, expect, test, vi } from 'vitest'

vi.hoisted(() => {
  process.env.MARLOX_PORTAL_HOST = 'portal.test'
})

import { UPDATE_BASE, UPDATE_FEED } from '../core.ts'
import { allowedRemote, openGateway } from './gateway.ts'

const on = { ai: false, updatesStatistics: true }
const counters = 'https://portal.test/stat/api/v1/public/counters'
const collect = 'https://portal.test/stat/api/v1/collect'
const object = `${UPDATE_BASE}objects/${'0a'.repeat(32)}.gz`

test.each([
  ['POST', collect],
  ['GET', `${counters}?product=cutting`],
  ['GET', UPDATE_FEED],
  ['GET', `${UPDATE_BASE}Marlox-0.10.2.zip`],
  ['GET', object],
])('%s %s may leave the machine', (method, url) => {
  expect(allowedRemote(url, method, on, UPDATE_FEED)).toBe(true)
  expect(allowedRemote(url, method, { ...on, updatesStatistics: false }, UPDATE_FEED)).toBe(false)
  expect(allowedRemote(url, method, on, null)).toBe(url.includes('/stat/'))
  for (const wrong of [
    url.replace('https:', 'http:'),
    url.replace('portal.test', 'portal.test:8443'),
    url.replace('portal.test', 'portal.test.example'),
    url.replace('portal.test', 'user@portal.test'),
    `${url}#part`,
  ]) {
    expect(allowedRemote(wrong, method, on, UPDATE_FEED), wrong).toBe(false)
  }
})

test.each([
  ['GET', collect],
  ['PUT', collect],
  ['POST', `${collect}?a=1`],
  ['POST', `${counters}?product=cutting`],
  ['GET', counters],
  ['GET', `${counters}?product=reference`],
  ['GET', `${counters}?product=cutting&more=1`],
  ['HEAD', UPDATE_FEED],
  ['GET', `${UPDATE_FEED}?at=1`],
  ['GET', `${UPDATE_BASE}other.json`],
  ['GET', `${UPDATE_BASE}Marlox-1.2.3.4.zip`],
  ['GET', `${UPDATE_BASE}Marlox-1.2.3.zip?a`],
  ['GET', object.toUpperCase().replace('HTTPS://PORTAL.TEST', 'https://portal.test')],
  ['GET', object.replace('0a', '0A')],
  ['GET', `${UPDATE_BASE}objects/../Marlox-1.2.3.zip/x`],
  ['GET', 'not an address'],
])('%s %s stays in', (method, url) => {
  expect(allowedRemote(url, method, on, UPDATE_FEED)).toBe(false)
})

/** A remote that sends its pieces when the test says so, and ends with the request. */
function remote() {
  let pieces!: ReadableStreamDefaultController<Uint8Array>
  const requests: RequestInit[] = []
  const controllers = new Set<AbortController>()
  const gateway = openGateway(
    {
      filter() {},
      async closeAllConnections() {},
      async fetch(_url, options) {
        requests.push(options)
        const body = new ReadableStream<Uint8Array>({
          start(controller) {
            pieces = controller
          },
        })
        options.signal!.addEventListener('abort', () => pieces.error(options.signal!.reason))
        const headers = { 'content-encoding': 'gzip', 'content-length': '9', etag: 'a' }
        return new Response(body, { status: 500, headers })
      },
    },
    url => url === UPDATE_FEED,
    controllers,
  )
  return {
    gateway,
    requests,
    controllers,
    send: (text: string) => pieces.enqueue(Buffer.from(text)),
    end: () => pieces.close(),
  }
}

beforeEach(() => vi.useFakeTimers())
afterEach(() => vi.useRealTimers())

test('a refused request is never sent', async () => {
  const { gateway, requests } = remote()
  await expect(gateway(collect)).rejects.toThrow('Internet access denied')
  expect(requests).toEqual([])
})

test('an answer arrives as it was sent, piece by piece, however long it takes', async () => {
  const { gateway, requests, controllers, send, end } = remote()
  const answer = await gateway(UPDATE_FEED, { headers: { range: 'bytes=1-' } })
  expect(requests[0]).toMatchObject({
    credentials: 'omit',
    redirect: 'error',
    headers: { range: 'bytes=1-' },
  })
  expect([answer.status, ...answer.headers]).toEqual([500, ['etag', 'a']])
  expect(controllers.size).toBe(1)
  const reader = answer.body!.getReader()
  for (const text of ['one', 'two', 'three']) {
    await vi.advanceTimersByTimeAsync(100_000)
    send(text)
    expect(Buffer.from((await reader.read()).value!).toString()).toBe(text)
  }
  end()
  expect((await reader.read()).done).toBe(true)
  expect(controllers.size).toBe(0)
})

test('silence of two minutes ends a request', async () => {
  const { gateway, controllers } = remote()
  const read = (await gateway(UPDATE_FEED)).text()
  const failure = expect(read).rejects.toThrow('Internet request timeout')
  await vi.advanceTimersByTimeAsync(120_000)
  await failure
  expect(controllers.size).toBe(0)
})

test('a consumer that gives up ends the request', async () => {
  const { gateway, requests, controllers } = remote()
  await (await gateway(UPDATE_FEED)).body!.cancel()
  expect(requests[0]!.signal!.aborted).toBe(true)
  expect(controllers.size).toBe(0)
})
