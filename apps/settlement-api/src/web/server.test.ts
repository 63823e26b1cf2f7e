/*
 * Runs the real server as a child process on a database of schema 5 and questions it over HTTP.
 * The tests share one server and one index folder, and their order matters: the index built under
 * the first server is expected by the one that replaces it. A test that stops the server starts
 * another, so that the next test and the final stop find one running.
 */
import { type ChildProcess, spawn } from 'node:child_process'
import { once } from 'node:events'
import { readFileSync } from 'node:fs'
import { connect } from 'node:net'
import { join } from 'node:path'
import { createInterface } from 'node:readline'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { databasesOfEverySchema } from '../testing/databases.ts'
import { climateVersion, referenceVersion, temporaryFolder } from '../testing/small-release.ts'

const immutable = 'public, max-age=31536000, immutable'
const failure = { error: 'Данные недоступны. Проверьте запрос и повторите попытку.' }
/**
 * Outlives each single server, so a restarted one can find the finished index.
 */
const indexFolder = temporaryFolder()
let database: string
let before: Buffer
let server: ChildProcess
let origin: string

async function start(path: string): Promise<string> {
  // Port 0 lets the system choose a free port, which the server then prints.
  server = spawn(process.execPath, [join(import.meta.dirname, 'server.ts')], {
    env: { ...process.env, SETTLEMENT_DB: path, SETTLEMENT_SEARCH_DIR: indexFolder, PORT: '0' },
    stdio: ['ignore', 'pipe', 'inherit'],
  })
  // The line appears only once the server listens, so no request can come too early.
  const [line] = await once(createInterface(server.stdout as NodeJS.ReadableStream), 'line')
  expect(line).toMatch(/^Settlement API ready on [1-9]\d+$/)
  return `http://127.0.0.1:${line.split(' ').at(-1)}`
}

async function stop(): Promise<void> {
  // Listening begins before the signal is sent, or a quick exit could be missed.
  const exit = once(server, 'exit')
  server.kill('SIGTERM')
  // Code 0 without a signal name shows that the server ended by itself and was not killed by the
  // signal.
  expect(await exit).toEqual([0, null])
}

async function get(route: string) {
  const response = await fetch(`${origin}/api/settlements/${route}`)
  const text = await response.text()
  const { status, headers } = response
  return { status, cache: headers.get('cache-control'), body: text ? JSON.parse(text) : undefined }
}

beforeAll(async () => {
  database = (await databasesOfEverySchema())[5] as string
  // Kept to prove later that building the index leaves the database file untouched.
  before = readFileSync(database)
  origin = await start(database)
})

afterAll(stop)

// Answers bound to a version may be cached for good, others must be revalidated. An absent version
// is a 404, a malformed one a 400. An empty recent is refused because it is no JSON, although
// leaving it out is allowed. In the route with dots, fetch resolves the path before sending, so it
// arrives outside the API's prefix.
test.each([
  [`record?version=${referenceVersion}&code=17`, 200, immutable],
  [`profile?version=${climateVersion}&code=17`, 200, immutable],
  [`normative?id=sp131-0001-orel&revision=${referenceVersion}`, 200, immutable],
  ['normative?id=sp131-0001-orel', 200, 'no-cache'],
  ['search?q=%D0%BC%D0%BE&recent=%5B%5D', 200, 'no-cache'],
  ['search', 200, 'no-cache'],
  ['manifest', 200, 'no-cache'],
  [`manifest?revision=${referenceVersion}`, 200, 'no-cache'],
  ['climate/manifest', 200, 'no-cache'],
  ['manifest?revision=other', 404, null],
  ['record?version=absent&code=17', 404, null],
  ['nothing', 404, null],
  ['../../search', 404, null],
  ['record?version=absent', 400, 'no-store'],
  ['manifest?revision=a%2Fb', 400, 'no-store'],
  ['search?recent=null', 400, 'no-store'],
  ['search?recent=%5B', 400, 'no-store'],
  ['search?recent=', 400, 'no-store'],
  [`search?recent=${JSON.stringify(Array(13).fill('x'))}`, 400, 'no-store'],
])('GET %s answers %i', async (route, status, cache) => {
  const answer = await get(route)
  expect(answer).toMatchObject({ status, cache })
  if (status === 400) expect(answer.body).toEqual(failure)
  if (status === 404) expect(answer.body).toBeUndefined()
})

test('nothing is posted', async () => {
  const response = await fetch(`${origin}/api/settlements/health`, { method: 'POST', body: '{}' })
  expect([response.status, response.headers.get('allow')]).toEqual([405, 'GET'])
})

test('the index is built beside the database and changes no answer', async () => {
  // Taken before health is polled, because a health request is what makes the server attach a
  // finished index.
  const direct = await get('search?q=%D0%BE%D1%80%D0%B5%D0%BB')
  await expect.poll(async () => (await get('health')).body.searchIndex).toBe('ready')
  expect(await get('search?q=%D0%BE%D1%80%D0%B5%D0%BB')).toEqual(direct)
  expect(direct.body.options[0].id).toBe('osm:n17')
  expect(readFileSync(database).equals(before)).toBe(true)
  await stop()
  origin = await start(database)
  // The first health request already says ready: the restarted server found the index and built
  // nothing.
  expect((await get('health')).body).toEqual({
    ready: true,
    schema: 5,
    referenceVersion,
    climateVersion,
    searchIndex: 'ready',
  })
})

test('neither a client that never ends its request nor a second signal spoils the stop', async () => {
  // The server will cut this connection; without a listener the resulting error would bring down
  // the test process.
  const client = connect(Number(new URL(origin).port), '127.0.0.1').on('error', () => {})
  await new Promise(sent => client.write('GET /api/sett', sent))
  // A full round trip on another connection gives the server time to accept the unfinished one.
  await get('health')
  // The stop below sends SIGTERM while the server is already stopping from this SIGINT.
  server.kill('SIGINT')
  await stop()
  origin = await start(database)
})
