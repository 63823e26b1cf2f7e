/*
 * Answers the window's HTTP requests on a loopback port, either from the settlement databases,
 * from files on disk or by passing them on to the portal's page server. Each request runs through
 * one handler, whose checks go from the token over the narrow API paths to the mounted folders,
 * with the portal as the last resort; their order decides the answer. Errors thrown on the way end
 * in that handler's catch and become a 503 with a JSON message. The handler shares the idle timer
 * and the portal's address with the rest of the start function, and close() releases it all.
 */
import { readFileSync, statSync } from 'node:fs'
import { readFile } from 'node:fs/promises'
import { Agent, createServer, type IncomingMessage, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { extname, join } from 'node:path'
import { inside, ORIGIN } from '../core.ts'
import { endToEndHeaders, HEAD_LIMIT, listenLocally, requestLocally, TOKEN_HEADER } from './loopback.ts'
import { isWebPath, startPortalServer } from './portal-server.ts'
import { openSettlements } from './settlements.ts'

const BODY_LIMIT = 2_000_000
/** The silence after which the service does ahead what would keep a later request waiting. */
const IDLE = 1_000

/**
 * Keys are lower case and the extension is looked up as written, so "plan.PNG" is sent as
 * application/octet-stream.
 */
const mime: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'application/javascript',
  '.mjs': 'application/javascript',
  '.css': 'text/css',
  '.json': 'application/json',
  '.wasm': 'application/wasm',
  '.pdf': 'application/pdf',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.webp': 'image/webp',
  '.woff2': 'font/woff2',
  '.ttf': 'font/ttf',
}

interface LocalService {
  port: number
  close(): void
}

/** Serves the pages on the loopback interface: settlements, the tools' files and the portal. */
export async function startLocalService(
  root: string,
  databases: string[],
  token: string,
  searchIndex: string,
): Promise<LocalService> {
  const settlements = await openSettlements(join(root, 'api/repository.js'), databases, searchIndex)
  const portal = await startPortalServer(join(root, 'portal'), token)
  const { port: portalPort } = portal.address() as AddressInfo
  // Keeps connections to the page server open for reuse by later requests.
  const portalAgent = new Agent({ keepAlive: true })
  const mounts = readMounts(root)
  const server = createServer({ maxHeaderSize: HEAD_LIMIT }, handleLocalRequest)
  const port = await listenLocally(server)
  let idle: NodeJS.Timeout | undefined

  async function handleLocalRequest(request: IncomingMessage, response: ServerResponse) {
    // Each request restarts the countdown. Node also rearms a timer that has already fired, so
    // prepareSearch can be called again after a later silence and has to bear that.
    idle?.refresh()
    try {
      if (request.headers[TOKEN_HEADER] !== token) return end(response, 403)
      // request.url holds just the path and query, so a fixed host completes it. Parsing also
      // resolves plain ".." segments before the prefixes are compared.
      const url = new URL(`http://app${request.url}`)
      if (url.pathname === '/api/locale') return endJson(response, { country: null })
      if (url.pathname.startsWith('/api/settlements/')) {
        if (request.method !== 'GET') return end(response, 405)
        // "/api/settlements/climate/manifest" is asked as "climate/manifest". No value means 404;
        // a throw goes to the catch below and means 503.
        const value = settlements.answer(url.pathname.slice('/api/settlements/'.length), url.searchParams)
        return value ? endJson(response, value) : end(response, 404)
      }
      // Has to stay below the locale and the settlements: isWebPath claims everything under
      // "/api/" and would refuse them too.
      if (isWebPath(url.pathname)) return end(response, 503)
      const mount = mounts.find(({ prefix }) => url.pathname.startsWith(prefix))
      if (mount) {
        // The first page is open: until then, the start would have to wait.
        idle ??= setTimeout(settlements.prepareSearch, IDLE)
        await endFile(request, response, mount.folder, url.pathname.slice(mount.prefix.length))
      } else await proxy(request, response, url)
    } catch (error) {
      console.error('Local request:', (error as Error).message)
      // With the head already sent the status can't change any more, so the connection is cut and
      // the client doesn't take a partial answer for a whole one.
      if (response.headersSent) return response.destroy()
      response.writeHead(503, { 'Content-Type': 'application/json' })
      response.end(JSON.stringify({ error: 'Локальные данные недоступны. Повторите попытку.' }))
    }
  }

  /** Passes a request on to the portal's page server. */
  async function proxy(request: IncomingMessage, response: ServerResponse, url: URL) {
    // The token stays among the headers, because the page server checks it as well. The length is
    // dropped since the body is sent anew, and for GET and HEAD not at all. Without
    // accept-encoding the page server isn't invited to compress.
    const { 'content-length': _length, 'accept-encoding': _encoding, ...headers } = endToEndHeaders(request)
    const body = await readBody(request)
    const bodiless = request.method === 'GET' || request.method === 'HEAD'
    const answer = await requestLocally(
      {
        agent: portalAgent,
        port: portalPort,
        method: request.method!,
        path: url.pathname + url.search,
        headers: { ...headers, host: 'app' },
      },
      bodiless ? undefined : body,
    )
    const content = Buffer.concat(await answer.toArray())
    // The body has been read whole and is written anew, so its framing is left to Node.
    const { 'content-length': _size, ...answered } = endToEndHeaders(answer)
    if (answered.location) answered.location = insideOrigin(answered.location)
    response.writeHead(answer.statusCode!, answered).end(content)
  }

  return {
    port,
    close() {
      // Goes first, so that the timer can't call prepareSearch on settlements that are already
      // closed. Cutting the connections ends requests still in progress, which close() alone would
      // wait for.
      clearTimeout(idle)
      for (const listener of [server, portal]) {
        listener.close()
        listener.closeAllConnections()
      }
      settlements.close()
    },
  }
}

interface Mount {
  prefix: string
  folder: string
}

/**
 * Read once at the start, so a changed applications.json takes effect with the next one. Its entry
 * with mount "/calculators/cutting-app/" and output "cutting" maps that prefix to the folder
 * cutting under the root.
 */
function readMounts(root: string): Mount[] {
  const applications: { mount: string; output: string }[] = JSON.parse(
    readFileSync(join(root, 'applications.json'), 'utf8'),
  )
  return [
    ...applications.map(({ mount, output }) => ({ prefix: mount, folder: join(root, output) })),
    { prefix: '/calculator-shell/', folder: join(root, 'calculator-shell') },
    { prefix: '/desktop-assets/', folder: join(root, 'desktop-assets') },
  ]
}

async function endFile(request: IncomingMessage, response: ServerResponse, folder: string, rest: string) {
  if (request.method !== 'GET' && request.method !== 'HEAD') return end(response, 405)
  // Decoding comes before inside(), which thus judges "../secret.json" and not its encoded form.
  // An empty rest, the mount itself, stands for index.html.
  const path = inside(folder, decodeURIComponent(rest) || 'index.html')
  // A missing path gives undefined here instead of throwing, so it gets the same 404 as a folder.
  if (!statSync(path, { throwIfNoEntry: false })?.isFile()) return end(response, 404)
  const content = request.method === 'GET' ? await readFile(path) : undefined
  response.writeHead(200, {
    'Content-Type': mime[extname(path)] ?? 'application/octet-stream',
    'Cache-Control': 'no-cache',
  })
  response.end(content)
}

async function readBody(request: IncomingMessage): Promise<Buffer> {
  const chunks: Buffer[] = []
  let size = 0
  // The refusal of a body that is too long still has to reach its sender.
  for await (const chunk of request.iterator({ destroyOnReturn: false })) {
    size += chunk.length
    // Checked before the chunk is kept, so the collected chunks stay within the limit even when
    // the sender announces no length.
    if (size > BODY_LIMIT) throw new Error('Request body too large')
    chunks.push(chunk)
  }
  return Buffer.concat(chunks)
}

/** Keeps a redirect of the page server inside the window's origin. */
function insideOrigin(location: string): string {
  return location.replace(/^https?:\/\/(?:app|127\.0\.0\.1:\d+)(?![\w.-])/, ORIGIN)
}

function end(response: ServerResponse, status: number): void {
  response.writeHead(status).end()
}

function endJson(response: ServerResponse, value: unknown): void {
  response.writeHead(200, { 'Content-Type': 'application/json; charset=utf-8', 'Cache-Control': 'no-store' })
  response.end(JSON.stringify(value))
}
