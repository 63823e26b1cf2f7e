/*
 * Runs the scheme handler against two real HTTP servers on this machine, one in place of the local
 * data service and one in place of the portal. Before each test both servers, the access settings
 * and the handler are made anew, and what the servers are asked gathers in `local.seen` and
 * `portal.seen`. Tests change `local.answer` or `portal.answer` to choose a reply, then call the
 * handler directly or through `ask`. The gateway and its rules are the real ones; just the network
 * below them is replaced.
 */
import { mkdtempSync, rmSync } from 'node:fs'
import { createServer, type IncomingMessage, type RequestListener, type Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'

// Hoisted code runs before the imports, so the modules loaded below find this host name in the
// environment from the start.
vi.hoisted(() => {
  process.env.MARLOX_PORTAL_HOST = 'portal.test'
})

import { AccessStore } from '../core.ts'
import { listenLocally } from '../services/loopback.ts'
import { allowedRemote, openGateway } from './gateway.ts'
import { schemeHandler } from './scheme.ts'

let folder: string
let access: AccessStore
let handle: (request: Request) => Promise<Response>
let servers: Server[]
/** What the local data service and the maker's portal were asked, and how they answer. */
let local: { seen: IncomingMessage[]; answer: RequestListener }
/**
 * The body is kept as text because the server has to read the request's stream before it answers.
 */
let portal: { seen: [url: string, body: string][]; answer: RequestListener }

beforeEach(async () => {
  folder = mkdtempSync(join(tmpdir(), 'marlox-scheme-'))
  access = new AccessStore(folder)
  local = { seen: [], answer: (_request, response) => response.end('local') }
  portal = { seen: [], answer: (_request, response) => response.end('portal') }
  servers = [
    createServer((request, response) => {
      // The message is kept with its body unread, so that an answer can still read it, as the form
      // test does.
      local.seen.push(request)
      local.answer(request, response)
    }),
    createServer(async (request, response) => {
      portal.seen.push([request.url!, Buffer.concat(await request.toArray()).toString()])
      portal.answer(request, response)
    }),
  ]
  for (const server of servers) await listenLocally(server)
  // The ports can be read only after both servers listen.
  const [port, portalPort] = servers.map(server => (server.address() as AddressInfo).port)
  const online = {
    filter() {},
    async closeAllConnections() {},
    // The gateway still sees and judges the portal's https address; it is swapped for the local
    // port just before the real fetch.
    fetch: (url: string, options: RequestInit) =>
      fetch(url.replace('https://portal.test', `http://127.0.0.1:${portalPort}`), options),
  }
  // The settings are read at each call, so a later `access.set` counts without a new handler.
  const allows = (url: string, method: string) => allowedRemote(url, method, access.value, null)
  handle = schemeHandler({
    access,
    gateway: openGateway(online, allows, new Set()),
    port: port!,
    token: 'secret',
  })
})
afterEach(() => {
  for (const server of servers) {
    server.close()
    // `close` alone lets a connection in use live on, and the handler's agent keeps its
    // connections for reuse.
    server.closeAllConnections()
  }
  rmSync(folder, { recursive: true })
})

async function ask(url: string, options?: RequestInit): Promise<[status: number, text: string]> {
  const answer = await handle(new Request(url, options))
  return [answer.status, await answer.text()]
}

test('only the one origin is served', async () => {
  expect(await ask('marlox://other/x')).toEqual([403, 'Denied'])
  // A port is part of `url.host`, which is then `app:81` and not `app`.
  expect(await ask('marlox://app:81/x')).toEqual([403, 'Denied'])
  // A request can't be made with a user name in its address, but the window system may still hand one over.
  const request = { url: 'marlox://user@app/x', method: 'GET', headers: new Headers() } as Request
  expect((await handle(request)).status).toBe(403)
  expect(local.seen).toEqual([])
})

test('a page request reaches the local data service with the token and the known headers only', async () => {
  const headers = {
    range: 'bytes=0-9',
    'next-router-segment-prefetch': '/a',
    cookie: 'a=1',
    'x-marlox-local-token': 'x',
  }
  // The query has to arrive with its percent-encoding untouched, not decoded to a letter.
  expect(await ask('marlox://app/a/b?c=%D1%8F', { headers })).toEqual([200, 'local'])
  const [seen] = local.seen
  expect([seen!.method, seen!.url]).toEqual(['GET', '/a/b?c=%D1%8F'])
  // The whole set is compared, so one more header passed on would fail here. The cookie is
  // dropped, and the token that the page sent, `x`, gives way to the host's own.
  expect(seen!.headers).toEqual({
    range: 'bytes=0-9',
    'next-router-segment-prefetch': '/a',
    'x-marlox-local-token': 'secret',
    host: expect.anything(),
    connection: 'keep-alive',
  })
})

test('a local answer reaches the page as it was sent', async () => {
  local.answer = async (request, response) => {
    const body = Buffer.concat(await request.toArray())
    response.writeHead(201, { 'x-a': ['1', '2'] }).end(body)
  }
  const answer = await handle(new Request('marlox://app/form', { method: 'POST', body: 'тело' }))
  // `Headers` joins the two values sent under one name with a comma.
  expect([answer.status, answer.headers.get('x-a'), await answer.text()]).toEqual([201, '1, 2', 'тело'])
  // This header concerns only the connection between the host and the service, not the page.
  expect(answer.headers.has('connection')).toBe(false)

  // A `Response` with status 304 can't be made with a body, not even an empty stream, so the
  // handler must give null.
  local.answer = (_request, response) => response.writeHead(304, { etag: 'b' }).end()
  const unchanged = await handle(new Request('marlox://app/x', { headers: { 'if-none-match': 'b' } }))
  expect([unchanged.status, unchanged.body, unchanged.headers.get('etag')]).toEqual([304, null, 'b'])
})

test('a local data service that is gone is reported', async () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  // The connection is cut before any answer, which Node's client reports as `socket hang up`.
  local.answer = request => request.destroy()
  expect(await ask('marlox://app/x')).toEqual([503, 'Local resource unavailable'])
  expect(log).toHaveBeenCalledWith('Local resource failed:', 'marlox://app/x', 'socket hang up')
  log.mockRestore()
})

test('statistics go to the portal while they are permitted', async () => {
  const collect = 'marlox://app/stat/api/v1/collect'
  portal.answer = (_request, response) => response.writeHead(500).end('full')
  // The portal's own failure comes through as it is; 503 is kept for requests that got no answer
  // from it.
  expect(await ask(collect, { method: 'POST', body: '{ "events": [] }' })).toEqual([500, 'full'])
  // The body is written anew on the way: the spaces that the page sent are gone.
  expect(portal.seen).toEqual([['/stat/api/v1/collect', '{"events":[]}']])
  await ask('marlox://app/stat/api/v1/public/counters?product=cutting')
  expect(portal.seen[1]).toEqual(['/stat/api/v1/public/counters?product=cutting', ''])

  // Spaces after the JSON keep it valid, so that the length alone decides: 64,000 characters reach
  // the portal, which still answers 500, and 64,001 are refused.
  const padded = (length: number) => '{"events":[]}'.padEnd(length)
  expect((await ask(collect, { method: 'POST', body: padded(64_000) }))[0]).toBe(500)
  expect(await ask(collect, { method: 'POST', body: padded(64_001) })).toEqual([413, 'Too large'])
  const unavailable = [503, 'Statistics unavailable']
  // An event without content, another method and an unknown path all end in the handler's one
  // catch, hence the same answer.
  expect(await ask(collect, { method: 'POST', body: '{"events":[{}]}' })).toEqual(unavailable)
  expect(await ask(collect, { method: 'PUT' })).toEqual(unavailable)
  expect(await ask('marlox://app/stat/other')).toEqual(unavailable)

  access.set({ ai: true, updatesStatistics: false })
  expect(await ask(collect, { method: 'POST', body: '{"events":[]}' })).toEqual([503, 'Statistics disabled'])
  // The three are the first collection, the counters and the body of 64,000 characters; no refused
  // request was added.
  expect(portal.seen).toHaveLength(3)
  expect(local.seen).toEqual([])
})
