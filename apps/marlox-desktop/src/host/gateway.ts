import { STATISTICS_PRODUCTS } from '@marlox/product-analytics/wire'
import type { AccessSettings } from '@marlox/product-shell/desktop-bridge'
import { PORTAL_HOST } from '../core.ts'
import type { OnlineNetwork } from '../shell/shell.ts'

/** The longest time without data on an internet request. */
const SILENCE = 120_000

const RELEASE = /^\/download\/desktop\/win-x64\/(?:Marlox-\d+\.\d+\.\d+\.zip|objects\/[0-9a-f]{64}\.gz)$/
const COUNTERS = STATISTICS_PRODUCTS.map(product => `?product=${product}`)

/** Whether a request may leave the machine. */
export function allowedRemote(
  url: string,
  method: string,
  access: AccessSettings,
  feed: string | null,
): boolean {
  if (!access.updatesStatistics) return false
  const address = URL.parse(url)
  if (
    address?.protocol !== 'https:' ||
    address.host !== PORTAL_HOST ||
    address.username ||
    address.password ||
    address.hash
  ) {
    return false
  }
  const { pathname, search } = address
  if (method === 'POST') return pathname === '/stat/api/v1/collect' && !search
  if (method !== 'GET') return false
  if (pathname === '/stat/api/v1/public/counters') return COUNTERS.includes(search)
  if (!feed) return false
  if (url === feed) return true
  return !search && RELEASE.test(pathname)
}

/** Ends every running request. */
export function abortRequests(controllers: Set<AbortController>): void {
  for (const controller of controllers) controller.abort(new Error('Internet access ended'))
}

export type Gateway = (url: string, options?: RequestInit) => Promise<Response>

/**
 * The program's only road to the internet. `controllers` holds a handle for every running request, so that
 * all of them can be aborted at once.
 */
export function openGateway(
  online: OnlineNetwork,
  allows: (url: string, method: string) => boolean,
  controllers: Set<AbortController>,
): Gateway {
  return async (url, options = {}) => {
    if (!allows(url, options.method ?? 'GET')) throw new Error('Internet access denied')
    const controller = new AbortController()
    controllers.add(controller)
    const silence = setTimeout(() => controller.abort(new Error('Internet request timeout')), SILENCE)
    const finish = () => {
      clearTimeout(silence)
      controllers.delete(controller)
    }

    try {
      const response = await online.fetch(url, {
        ...options,
        credentials: 'omit',
        redirect: 'error',
        signal: controller.signal,
      })
      if (!response.body) {
        finish()
        return response
      }
      silence.refresh()
      const headers = new Headers(response.headers)
      headers.delete('content-encoding')
      headers.delete('content-length')
      const reader = response.body.getReader()
      const body = new ReadableStream<Uint8Array>(
        {
          async pull(consumer) {
            try {
              const { done, value } = await reader.read()
              if (done) {
                finish()
                consumer.close()
              } else {
                silence.refresh()
                consumer.enqueue(value)
              }
            } catch (error) {
              finish()
              throw error
            }
          },
          async cancel(reason) {
            controller.abort(reason)
            finish()
            await reader.cancel(reason).catch(() => {})
          },
        },
        { highWaterMark: 0 },
      )
      return new Response(body, { status: response.status, statusText: response.statusText, headers })
    } catch (error) {
      finish()
      throw error
    }
  }
}
