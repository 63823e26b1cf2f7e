import { Agent } from 'node:http'
import { Readable } from 'node:stream'
import { statisticsBody } from '@marlox/product-analytics/wire'
import { type AccessStore, PORTAL_HOST } from '../core.ts'
import { endToEndHeaders, requestLocally, TOKEN_HEADER } from '../services/loopback.ts'
import type { Gateway } from './gateway.ts'

/** The longest time without activity on a local connection. */
const SILENCE = 15_000

/**
 * Headers outside this list, cookies among them, don't reach the local service. A new one that the
 * pages rely on must be added here.
 */
const PASSED_HEADERS = [
  'accept',
  'content-type',
  'range',
  'if-none-match',
  'rsc',
  'next-router-state-tree',
  'next-router-prefetch',
  'next-router-segment-prefetch',
  'next-url',
]

interface SchemeOptions {
  access: AccessStore
  gateway: Gateway
  /** Port of the local data service. */
  port: number
  /** The token that the local data service asks for. */
  token: string
}

/** Answers every request of the pages to their own origin. */
export function schemeHandler({ access, gateway, port, token }: SchemeOptions) {
  // Shared by all requests of this handler, so that they can reuse open connections.
  const agent = new Agent({ keepAlive: true })

  return async function handleSchemeRequest(request: Request): Promise<Response> {
    const url = new URL(request.url)
    // `host` includes a port, so `app:81` is refused as well.
    if (url.host !== 'app' || url.username || url.password) return answer(403, 'Denied')
    if (url.pathname.startsWith('/stat/')) return statistics(request, url)
    try {
      // Without `await` a rejection would pass by this catch.
      return await localAnswer(request, url)
    } catch (error) {
      console.error('Local resource failed:', request.url, (error as Error).message)
      return answer(503, 'Local resource unavailable')
    }
  }

  async function statistics(request: Request, url: URL): Promise<Response> {
    // Read at each request, so a change of the setting counts at once.
    if (!access.value.updatesStatistics) return answer(503, 'Statistics disabled')
    try {
      const text = request.method === 'POST' ? await request.text() : ''
      if (text.length > 64_000) return answer(413, 'Too large')
      // An empty text adds no `body` at all, since fetch refuses a GET that has one.
      return await gateway(`https://${PORTAL_HOST}${url.pathname}${url.search}`, {
        method: request.method,
        headers: { 'Content-Type': 'application/json' },
        ...(text && { body: statisticsBody(text) }),
      })
    } catch {
      return answer(503, 'Statistics unavailable')
    }
  }

  async function localAnswer(request: Request, url: URL): Promise<Response> {
    // The token's header is not in the list, so a page's own value can't replace it.
    const headers: Record<string, string> = { [TOKEN_HEADER]: token }
    for (const name of PASSED_HEADERS) {
      const value = request.headers.get(name)
      if (value) headers[name] = value
    }
    const bodiless = request.method === 'GET' || request.method === 'HEAD'
    const message = await requestLocally(
      { agent, port, method: request.method, path: url.pathname + url.search, headers, timeout: SILENCE },
      bodiless ? undefined : new Uint8Array(await request.arrayBuffer()),
    )
    const status = message.statusCode!
    const empty = status === 204 || status === 304
    // The unread message is drained to free its connection for reuse, as these statuses allow no
    // body.
    if (empty) message.resume()
    // The body is streamed, not gathered first. If it breaks off later, the status has already
    // been given and no 503 follows.
    return new Response(empty ? null : (Readable.toWeb(message) as ReadableStream<Uint8Array>), {
      status,
      headers: endToEndHeaders(message),
    })
  }
}

function answer(status: number, text: string): Response {
  return new Response(text, { status, headers: { 'Content-Type': 'text/plain; charset=utf-8' } })
}
