import { once } from 'node:events'
import type { Server } from 'node:http'
import type { AddressInfo } from 'node:net'

/** Carries the token of this start, without which no local server answers. */
export const TOKEN_HEADER = 'x-marlox-local-token'

/** Headers that speak of one connection only and mean nothing to the next. */
const CONNECTION_HEADERS = ['connection', 'keep-alive', 'transfer-encoding', 'upgrade']

export function isEndToEnd(header: string): boolean {
  return !CONNECTION_HEADERS.includes(header)
}

/** Whether a path belongs to the web site alone: its cloud, its sign-in and its statistics. */
export function isWebPath(path: string): boolean {
  return path.startsWith('/api/') || path.startsWith('/auth') || path.startsWith('/stat')
}

/** Listens on a free port of the loopback interface and tells which. */
export async function listenLocally(server: Server): Promise<number> {
  // Idle connections cost nothing here, and closing one may cross with the next request on it.
  server.keepAliveTimeout = 0
  server.listen(0, '127.0.0.1')
  await once(server, 'listening')
  return (server.address() as AddressInfo).port
}
