import { once } from 'node:events'
import { type IncomingMessage, type RequestOptions, request, type Server } from 'node:http'
import type { AddressInfo } from 'node:net'

/** Carries the token of this start, without which no local server answers. */
export const TOKEN_HEADER = 'x-marlox-local-token'

/** Bytes of a message's head. The address of a page may hold a whole calculation, far above Node's own 16 KiB. */
export const HEAD_LIMIT = 8_388_608

/** Headers that speak of one connection only and mean nothing to the next. */
const CONNECTION_HEADERS = ['connection', 'keep-alive', 'transfer-encoding', 'upgrade']

/** Listens on a free port of the loopback interface and tells which. */
export async function listenLocally(server: Server): Promise<number> {
  // Idle connections cost nothing here, and closing one may cross with the next request on it.
  server.keepAliveTimeout = 0
  server.listen(0, '127.0.0.1')
  await once(server, 'listening')
  return (server.address() as AddressInfo).port
}

/** Sends a request to a local server and gives the head of its answer, with the body still to be read. */
export function requestLocally(options: RequestOptions, body?: Uint8Array): Promise<IncomingMessage> {
  return new Promise((resolve, reject) => {
    const sent = request({ host: '127.0.0.1', maxHeaderSize: HEAD_LIMIT, ...options })
    let answer: IncomingMessage | undefined
    sent.on('timeout', () => (answer ?? sent).destroy(new Error('Local response timeout')))
    sent.on('error', reject)
    sent.on('response', response => {
      answer = response
      resolve(response)
    })
    sent.end(body)
  })
}

/** The headers of a message that travel on; one that came several times is joined. */
export function endToEndHeaders(message: IncomingMessage): Record<string, string> {
  return Object.fromEntries(
    Object.entries(message.headersDistinct)
      .filter(([name]) => !CONNECTION_HEADERS.includes(name))
      .map(([name, values]) => [name, values!.join(', ')]),
  )
}
