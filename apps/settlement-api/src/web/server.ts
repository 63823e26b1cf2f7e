/*
 * Serves the settlement API on the local interface from one database. At start it opens the
 * repository and tries to attach a search index; if one is needed but absent, a worker builds it
 * while requests are already being answered. Requests go through the route function, whose result
 * or error becomes the HTTP response. The module then waits for a signal, after which connections,
 * repository and worker are ended in that order.
 */
import { hash } from 'node:crypto'
import { once } from 'node:events'
import { existsSync } from 'node:fs'
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { join, resolve } from 'node:path'
import { Worker } from 'node:worker_threads'
import { InputError } from '../input-error.ts'
import { SettlementRepository } from '../repository.ts'
import { answerRoute, type IndexStatus } from './settlement-routes.ts'

const failure = JSON.stringify({ error: 'Данные недоступны. Проверьте запрос и повторите попытку.' })

/**
 * The environment wins over the argument; the default is worked out only if neither names a
 * database.
 */
const database = resolve(process.env.SETTLEMENT_DB || process.argv[2] || (await defaultDatabase()))
const repository = new SettlementRepository(database)
// The path has to be set before the repository can attach the index found there.
repository.searchIndex = indexPath(repository)
repository.attachSearchIndex()
let indexStatus: IndexStatus = repository.indexAttached
  ? 'ready'
  : repository.searchIndex
    ? 'building'
    : 'embedded'
let indexWorker: Worker | undefined

/**
 * A client that has not sent its whole request within ten seconds is cut off; the check runs every
 * second.
 */
const server = createServer({
  requestTimeout: 10_000,
  headersTimeout: 10_000,
  connectionsCheckingInterval: 1000,
})
server.on('request', handleRequest)
server.listen(Number(process.env.PORT || 5245), '127.0.0.1', () => {
  console.log(`Settlement API ready on ${(server.address() as AddressInfo).port}`)
  // Building starts only when the server listens, so a long build does not delay the first
  // answers.
  if (repository.searchIndex && !repository.indexAttached) buildIndex(repository.searchIndex)
})
await new Promise(signalled => {
  // The listeners stay on after the first signal. A second one resolves a settled promise and does
  // nothing; with no listener it would kill the process in the middle of the stop.
  for (const signal of ['SIGINT', 'SIGTERM'] as const) process.on(signal, signalled)
})
await stop()

async function defaultDatabase(): Promise<string> {
  const shipped = join(import.meta.dirname, '../../database/settlements.sqlite')
  if (existsSync(shipped)) return shipped
  // Loaded on demand, so a server with a shipped database never needs the code that builds one.
  const { prepareDataset } = await import('../dataset/build-dataset.ts')
  return (await prepareDataset()).database
}

/** Schemas 1 to 3 carry their index. */
function indexPath(repository: SettlementRepository): string | undefined {
  if (repository.schema < 4) return undefined
  const { databaseId } = repository.metadata('storage') as { databaseId: string }
  // A hash makes a valid file name of any id and gives each database an index of its own.
  const name = hash('sha256', databaseId)
  return resolve(process.env.SETTLEMENT_SEARCH_DIR || '.local/settlement-search', `${name}.sqlite`)
}

function buildIndex(index: string): void {
  indexWorker = new Worker(new URL('./search-index-worker.ts', import.meta.url), {
    workerData: { database, index },
  })
  // Progress and the final result arrive alike, and both carry a status.
  indexWorker.on('message', ({ status }: { status: IndexStatus }) => {
    indexStatus = status
  })
  indexWorker.on('error', (error: Error) => {
    indexStatus = 'unavailable'
    console.error('Search index unavailable; direct search remains available:', error.message)
  })
  indexWorker.on('exit', code => {
    // After a regular exit the last reported status stands. Clearing the worker tells a later stop
    // that there is nothing to wait for.
    if (code !== 0) indexStatus = 'unavailable'
    indexWorker = undefined
  })
}

function handleRequest(request: IncomingMessage, response: ServerResponse): void {
  if (request.method !== 'GET') {
    response.writeHead(405, { Allow: 'GET' }).end()
    return
  }
  try {
    // The base only completes the relative request target. A target that cannot be parsed gives
    // null and ends as a 404.
    const url = URL.parse(request.url ?? '', 'http://localhost')
    const answer = url && answerRoute(repository, indexStatus, url)
    if (!answer) {
      response.writeHead(404).end()
      return
    }
    // Serialized before any header is sent, so a failure here can still be answered as an error.
    const body = JSON.stringify(answer.value)
    response.writeHead(200, {
      'Content-Type': 'application/json; charset=utf-8',
      'Content-Length': Buffer.byteLength(body),
      'Cache-Control': answer.cacheControl,
      'X-Content-Type-Options': 'nosniff',
    })
    response.end(body)
  } catch (error) {
    // A bad request is the client's matter and is not logged; anything else is logged and answered
    // with 503. The client sees the same text in both cases.
    const malformed = error instanceof InputError
    if (!malformed) console.error(error)
    response.writeHead(malformed ? 400 : 503, {
      'Content-Type': 'application/json',
      'Cache-Control': 'no-store',
    })
    response.end(failure)
  }
}

async function stop(): Promise<void> {
  // The exit handler clears the shared variable, so the worker is kept here.
  const worker = indexWorker
  const workerEnded = worker && new Promise(resolve => worker.once('exit', resolve))
  worker?.postMessage('stop')
  server.close()
  // A closing server no longer times its clients out: one that never ends its request would keep it for ever.
  setTimeout(() => server.closeAllConnections(), 1000)
  await once(server, 'close')
  // Requests read from the repository, so it closes only after the last connection has ended.
  repository.close()
  await workerEnded
  process.exit(0)
}
