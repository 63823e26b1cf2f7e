/*
 * Starts the local service on a throwaway site folder and checks its answers over real HTTP. The
 * setup writes a stub database module, a stub page server and a few files into a temporary
 * directory, then starts one service that the tests share. Requests go through ask(), which sends
 * the right token unless a test replaces it. The tables of paths cover the token, the settlement
 * routes, the mounted files and the refusals; the last two tests cover what is passed on to the
 * page server and the limit on request bodies.
 */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { type OutgoingHttpHeaders, request } from 'node:http'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { startLocalService } from './local-server.ts'

const token = '7f0c5e8e-6a0b-4a57-9f0e-0d3b4f1f8a11'
/**
 * Body of the 503 that follows a thrown error. A path refused on purpose also gets 503, but with
 * an empty body, so comparing with this text tells the two apart.
 */
const failure = '{"error":"Локальные данные недоступны. Повторите попытку."}'
let site: string
let service: Awaited<ReturnType<typeof startLocalService>>

/** A database module with one settlement in each file; the file's name is its version. */
const repository = `
  import { basename } from 'node:path'
  export const safeRevision = value => /^[A-Za-z0-9_-]{1,80}$/.test(value)
  export class SettlementRepository {
    schema = 5
    indexAttached = false
    constructor(path, { searchIndex }) {
      if (path.includes('damaged')) throw new Error('Unsupported database schema')
      this.searchIndex = searchIndex
      this.reference = { version: 'reference-' + basename(path) }
      this.climate = { version: 'climate-' + basename(path) }
    }
    attachSearchIndex() { this.indexAttached = this.searchIndex === 'index' }
    search(query, recent) { return { options: [this.reference.version, query, recent] } }
    row(table, version, code) {
      if (!version || !(code > 0)) throw new Error('Invalid identity')
      return code === 7 ? { table, version, code } : undefined
    }
    normative(id, revision = this.reference.version) { return { id, revision } }
    close() {}
  }`

/** A page server that tells what it was asked. */
const pageServer = `
  exports.getRequestHandlers = async ({ port }) => ({
    async requestHandler(request, response) {
      if (request.url === '/moved') {
        return response.writeHead(307, { location: 'http://127.0.0.1:' + port + '/news' }).end()
      }
      if (request.url === '/moved-away') {
        return response.writeHead(307, { location: 'http://application.org/' }).end()
      }
      if (request.url === '/broken') return request.destroy()
      let size = 0
      for await (const chunk of request) size += chunk.length
      const { host, rsc } = request.headers
      response.setHeader('x-page', 'yes')
      response.end(JSON.stringify({ method: request.method, url: request.url, host, rsc, size }))
    },
  })`

/**
 * Paths are relative to the site folder. The mount is called cutting-app and its folder cutting,
 * so a mix-up of the two shows. The capitals in plan.PNG miss the table of content types, the
 * Cyrillic name with a space needs decoding, and secret.json lies outside the mounted folders,
 * where no request may reach it.
 */
const files = {
  'api/repository.js': repository,
  'portal/dist/required-server-files.json': '{"config":{}}',
  'portal/package.json': '{}',
  'portal/node_modules/next/index.js': '',
  'portal/node_modules/next/dist/server/config.js': 'exports.default = () => {}',
  'portal/node_modules/next/dist/server/lib/start-server.js': pageServer,
  'applications.json': '[{"mount":"/calculators/cutting-app/","output":"cutting"}]',
  'cutting/index.html': '<title>cutting</title>',
  'cutting/assets/plan.PNG': 'picture',
  'cutting/assets/два слова.wasm': 'module',
  'desktop-assets/font.woff2': 'font',
  'secret.json': 'secret',
}

beforeAll(async () => {
  site = mkdtempSync(join(tmpdir(), 'marlox-site-'))
  // Makes Node load api/repository.js, which is written with import and export, as an ES module.
  writeFileSync(join(site, 'package.json'), '{"type":"module"}')
  for (const [path, text] of Object.entries(files)) {
    mkdirSync(dirname(join(site, path)), { recursive: true })
    writeFileSync(join(site, path), text)
  }
  // Silences the expected error and records it, so that the check below can prove the damaged
  // database was reported and did not stop the start.
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  // The order matters: /new comes first and answers requests that name no version. The stub throws
  // for /damaged, and /old behind it must still be served. The stub takes nothing but the name
  // from these paths.
  service = await startLocalService(site, ['/new', '/damaged', '/old'], token, 'index')
  expect(log).toHaveBeenCalledWith('Previous reference unavailable:', 'Unsupported database schema')
})
// The service is closed before its folder is deleted, so nothing is still being served from there.
afterAll(() => {
  service.close()
  rmSync(site, { recursive: true })
  vi.restoreAllMocks()
})

interface Answer {
  status: number
  headers: OutgoingHttpHeaders
  text: string
}

/**
 * The caller's headers are spread last and can therefore replace the token. Any status resolves
 * the promise; it rejects when the request itself fails, for example on a refused connection.
 */
function ask(
  path: string,
  method = 'GET',
  headers: OutgoingHttpHeaders = {},
  body?: Buffer,
): Promise<Answer> {
  return new Promise((resolve, reject) => {
    const options = {
      port: service.port,
      path,
      method,
      headers: { 'x-marlox-local-token': token, ...headers },
    }
    const sent = request({ host: '127.0.0.1', ...options }, async response => {
      const text = Buffer.concat(await response.toArray()).toString()
      resolve({ status: response.statusCode!, headers: response.headers, text })
    })
    sent.on('error', reject)
    sent.end(body)
  })
}

// One path for each kind of answer: the API, the portal and a mounted file. The token is checked
// ahead of the routing, so all three get the same empty 403.
test.each(['/api/locale', '/', '/calculators/cutting-app/'])('%s needs the token', async path => {
  expect(await ask(path, 'GET', { 'x-marlox-local-token': 'x' })).toMatchObject({ status: 403, text: '' })
})

// A version of either kind selects the file: climate-old leads the search to reference-old. An
// unknown version gives 404 for a search, while health still answers. The 503 rows are those where
// something throws: "a b" holds a space, which safeRevision refuses, "x" is not JSON, and the
// stub's row() rejects a missing version. Code 8 is valid but has no row, hence 404.
test.each<[string, number, unknown]>([
  [
    'health',
    200,
    { ready: true, referenceVersion: 'reference-new', climateVersion: 'climate-new', searchIndex: 'ready' },
  ],
  ['health?version=absent', 200, expect.objectContaining({ ready: true })],
  ['health?version=a%20b', 503, undefined],
  ['manifest', 200, { version: 'reference-new' }],
  ['climate/manifest?version=reference-old', 200, { version: 'climate-old' }],
  ['search?q=%D0%A2%D1%83%D0%BB%D0%B0', 200, { options: ['reference-new', 'Тула', []] }],
  ['search?q=a&recent=[7]&version=climate-old', 200, { options: ['reference-old', 'a', [7]] }],
  ['search?q=a&version=absent', 404, undefined],
  ['search?q=a&recent=x', 503, undefined],
  ['record?version=reference-old&code=7', 200, { table: 'records', version: 'reference-old', code: 7 }],
  ['profile?version=climate-new&code=8', 404, undefined],
  ['profile?code=7', 503, undefined],
  ['normative?id=sp131-0001-x', 200, { id: 'sp131-0001-x', revision: 'reference-new' }],
  ['normative?id=x&revision=reference-old', 200, { id: 'x', revision: 'reference-old' }],
  ['other', 404, undefined],
])('settlements: %s', async (route, status, value) => {
  const answer = await ask(`/api/settlements/${route}`)
  expect(answer.status).toBe(status)
  if (status === 200) {
    expect(JSON.parse(answer.text)).toEqual(value)
    expect(answer.headers).toMatchObject({
      'content-type': 'application/json; charset=utf-8',
      'cache-control': 'no-store',
    })
  } else {
    expect(answer.text).toBe(status === 503 ? failure : '')
  }
})

// An empty 503 is a path of the web site, refused on purpose; one with the failure text comes from
// a thrown error. "/api/locale/" misses the exact match for the locale and falls under "/api/",
// while "/status" and "/authors" are caught by the prefixes "/stat" and "/auth". The segment
// "%2e%2e%2fsecret.json" passes URL parsing unchanged and turns into "../secret.json" when
// decoded. "%E0" is not valid UTF-8, so decoding it throws.
test.each<[string, string, number, string, string?]>([
  ['GET', '/api/locale', 200, '{"country":null}', 'application/json; charset=utf-8'],
  ['GET', '/api/locale/', 503, ''],
  ['HEAD', '/api/settlements/health', 405, ''],
  ['POST', '/api/settlements/search', 405, ''],
  ['POST', '/api/projects', 503, ''],
  ['GET', '/api/projects/house/underlays/plan', 503, ''],
  ['POST', '/api/calculators/cutting/usage', 503, ''],
  ['GET', '/status', 503, ''],
  ['GET', '/authors', 503, ''],
  ['GET', '/calculators/cutting-app/', 200, '<title>cutting</title>', 'text/html; charset=utf-8'],
  ['GET', '/calculators/cutting-app/assets/plan.PNG', 200, 'picture', 'application/octet-stream'],
  [
    'GET',
    '/calculators/cutting-app/assets/%D0%B4%D0%B2%D0%B0%20%D1%81%D0%BB%D0%BE%D0%B2%D0%B0.wasm',
    200,
    'module',
    'application/wasm',
  ],
  ['GET', '/desktop-assets/font.woff2', 200, 'font', 'font/woff2'],
  ['HEAD', '/desktop-assets/font.woff2', 200, '', 'font/woff2'],
  ['POST', '/desktop-assets/font.woff2', 405, ''],
  ['GET', '/calculators/cutting-app/assets', 404, ''],
  ['GET', '/calculators/cutting-app/assets/', 503, failure, 'application/json'],
  ['GET', '/calculators/cutting-app/%2e%2e%2fsecret.json', 503, failure],
  ['GET', '/calculators/cutting-app/%E0', 503, failure],
])('%s %s is answered with %i', async (method, path, status, text, type) => {
  const answer = await ask(path, method)
  expect(answer).toMatchObject({ status, text })
  // Rows without a type leave the header unchecked.
  if (type) expect(answer.headers['content-type']).toBe(type)
})

test('everything else comes from the portal', async () => {
  // The host sent here must not arrive: the page server is to see "app" whatever the caller wrote,
  // while rsc has to pass unchanged.
  const answer = await ask('/news?lang=ru', 'GET', { rsc: '1', host: 'elsewhere' })
  expect(JSON.parse(answer.text)).toEqual({
    method: 'GET',
    url: '/news?lang=ru',
    host: 'app',
    rsc: '1',
    size: 0,
  })
  expect(answer.headers['x-page']).toBe('yes')
  // The stub redirects to its own loopback address, which the window must not see. The next host
  // merely begins with "app" and has to stay as it is.
  expect((await ask('/moved')).headers.location).toBe('marlox://app/news')
  expect((await ask('/moved-away')).headers.location).toBe('http://application.org/')
  // The stub drops the connection without an answer, so the error comes from the passed-on request
  // and not from a status.
  expect(await ask('/broken')).toMatchObject({ status: 503, text: failure })
})

test('a request body may have 2,000,000 bytes', async () => {
  // The limit is inclusive. One byte more is refused, and the sender must still receive the 503
  // instead of a broken connection.
  expect(JSON.parse((await ask('/form', 'POST', {}, Buffer.alloc(2_000_000))).text).size).toBe(2_000_000)
  expect(await ask('/form', 'POST', {}, Buffer.alloc(2_000_001))).toMatchObject({
    status: 503,
    text: failure,
  })
})
