import { readFileSync } from 'node:fs'
import { createServer, type RequestListener, type Server } from 'node:http'
import { createRequire } from 'node:module'
import { join } from 'node:path'
import { HEAD_LIMIT, listenLocally, TOKEN_HEADER } from './loopback.ts'

interface PageServerModule {
  getRequestHandlers(options: {
    dir: string
    port: number
    hostname: string
    isDev: boolean
    server: Server
  }): Promise<{ requestHandler: RequestListener }>
}

/** Whether a path belongs to the web site alone: its cloud, its sign-in and its statistics. */
export function isWebPath(path: string): boolean {
  return path.startsWith('/api/') || path.startsWith('/auth') || path.startsWith('/stat')
}

/** Runs the portal's page server in this process, on a loopback port of its own. */
export async function startPortalServer(folder: string, token: string): Promise<Server> {
  const require = createRequire(join(folder, 'package.json'))
  const { config } = JSON.parse(readFileSync(join(folder, 'dist/required-server-files.json'), 'utf8'))
  // Nothing is gained by compressing what never leaves the machine.
  process.env.__NEXT_PRIVATE_STANDALONE_CONFIG = JSON.stringify({ ...config, compress: false })
  process.env.NEXT_PUBLIC_MARLOX_DESKTOP = '1'
  Object.assign(process.env, { NODE_ENV: 'production' })
  // biome-ignore lint/correctness/noUndeclaredDependencies: the portal brings its own
  require('next')
  // biome-ignore lint/correctness/noUndeclaredDependencies: the portal brings its own
  const pages: PageServerModule = require('next/dist/server/lib/start-server')
  // Read here first, the configuration is not announced on the console by the page server.
  // biome-ignore lint/correctness/noUndeclaredDependencies: the portal brings its own
  await require('next/dist/server/config').default('phase-production-server', folder, { silent: true })

  const server = createServer({ maxHeaderSize: HEAD_LIMIT })
  const port = await listenLocally(server)
  const { requestHandler } = await pages.getRequestHandlers({
    dir: folder,
    port,
    hostname: '127.0.0.1',
    isDev: false,
    server,
  })
  server.on('request', (request, response) => {
    if (request.headers[TOKEN_HEADER] === token && !isWebPath(request.url!)) requestHandler(request, response)
    else response.writeHead(403).end()
  })
  return server
}
