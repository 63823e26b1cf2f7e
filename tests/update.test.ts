import { type ChildProcess, spawn } from 'node:child_process'
import { generateKeyPairSync } from 'node:crypto'
import {
  cpSync,
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  writeFileSync,
} from 'node:fs'
import { createServer, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { join } from 'node:path'
import { chromium, type Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'

vi.hoisted(() => {
  process.env.MARLOX_PORTAL_HOST = 'portal.test'
})

import type { DesktopBridge } from '@marlox/product-shell/desktop-bridge'
import { projectRoot } from '@marlox/testing'
import { bundleModule } from '../tools/build/bundle.ts'
import { makeRelease } from '../tools/release/release.ts'

declare const marloxDesktop: DesktopBridge

const base = '/download/desktop/win-x64/'
const { privateKey, publicKey } = generateKeyPairSync('ed25519', {
  privateKeyEncoding: { type: 'pkcs8', format: 'pem' },
  publicKeyEncoding: { type: 'spki', format: 'pem' },
})

/** Starts the release that `current.ini` names. */
const launcher = `
import { readFileSync, writeFileSync } from 'node:fs'
const place = name => new URL(name, import.meta.url)
writeFileSync(place('pid'), String(process.pid))
const [, current] = /^current=(.*)$/m.exec(readFileSync(place('current.ini'), 'utf8'))
await import(place('versions/' + current + '/resources/app/main-chromium.js'))
`

/** The install root, beside the built release, where the program finds its packages. */
let root: string
let server: string
let program: ChildProcess
let page: Page
/** The files that the program has asked the maker's server for. */
const requests: string[] = []
let sendObject = (response: ServerResponse, content: Buffer): unknown => response.end(content)
const portal = createServer((request, response) => {
  const [before, path] = request.url!.split(base)
  // The use of the pages is reported here too.
  if (before || !path) return response.writeHead(404).end()
  requests.push(path)
  const content = readFileSync(join(server, path))
  response.writeHead(200, { 'Content-Length': content.length })
  if (path.startsWith('objects/')) sendObject(response, content)
  else response.end(content)
})
const half = (content: Buffer) => content.subarray(0, content.length / 2)

const installed = '[release]\ncurrent=0.2.1\nprevious=0.1.0\npending=0\n'
const place = (path: string) => join(root, path)
const record = () => readFileSync(place('current.ini'), 'utf8')
const log = () => readFileSync(place('user-data/logs/desktop.log'), 'utf8')

beforeAll(async () => {
  root = mkdtempSync(join(projectRoot, 'dist/installed-'))
  server = place('server')
  const host = place('host')
  await bundleModule('apps/marlox-desktop/src/main-chromium.ts', host.slice(projectRoot.length), [
    'electron',
    'playwright-core',
  ])
  const shipped = JSON.parse(readFileSync(join(projectRoot, 'dist/app/desktop-config.json'), 'utf8'))
  for (const version of ['0.2.1', '0.3.0']) {
    const tree = place(`versions/${version}`)
    const app = join(tree, 'resources/app')
    cpSync(join(projectRoot, 'dist/app'), app, { recursive: true })
    cpSync(host, app, { recursive: true })
    const configuration = { ...shipped, version, feed: `https://portal.test${base}latest.json` }
    writeFileSync(join(app, 'desktop-config.json'), JSON.stringify(configuration))
    writeFileSync(join(app, 'public-key.pem'), publicKey)
    writeFileSync(join(app, 'news.txt'), `News of ${version}. `.repeat(10_000))
    writeFileSync(join(tree, 'Marlox.exe'), 'window system')
  }
  await makeRelease({ tree: place('versions/0.3.0'), output: server, key: privateKey, format: 2 })
  rmSync(place('versions/0.3.0'), { recursive: true })
  writeFileSync(place('current.ini'), installed)
  mkdirSync(place('versions/0.1.0'))
  mkdirSync(place('user-data/updates'), { recursive: true })
  writeFileSync(place('user-data/updates/owned.json'), '["0.1.0"]')
  writeFileSync(place('launcher.js'), launcher)
  await new Promise<void>(resolve => portal.listen(0, '127.0.0.1', resolve))
})

/** Sends a signal to the program that started itself anew, which is nobody's child; false when it has ended. */
function signal(kind: NodeJS.Signals | 0): boolean {
  try {
    return process.kill(Number(readFileSync(place('pid'), 'utf8')), kind)
  } catch {
    return false
  }
}

afterAll(async () => {
  signal('SIGTERM')
  await vi.waitUntil(() => !signal(0), { timeout: 10_000 })
  portal.close()
  rmSync(root, { recursive: true, force: true, maxRetries: 10 })
})

const allow = (updatesStatistics: boolean) =>
  page.evaluate(
    allowed => marloxDesktop.setAccess({ ai: true, updatesStatistics: allowed }),
    updatesStatistics,
  )
const state = () => page.evaluate(() => marloxDesktop.updates())
const isUntouched = () => record() === installed && !existsSync(place('versions/0.3.0'))

test('a withdrawn permission ends the download at once', async () => {
  sendObject = (response, content) => response.write(half(content))
  program = spawn(process.execPath, [place('launcher.js')], {
    env: {
      ...process.env,
      MARLOX_DESKTOP_TEST_ROOT: root,
      MARLOX_TEST_PORTAL: `http://127.0.0.1:${(portal.address() as AddressInfo).port}`,
      MARLOX_TEST_ANSWERS: '[0, 0, 0]',
      MARLOX_CHROMIUM_SWITCHES: '--remote-debugging-port=0',
    },
    stdio: 'ignore',
  })
  await expect.poll(() => requests.length, { timeout: 25_000 }).toBe(2)
  const [port] = readFileSync(place('user-data/sessionData/DevToolsActivePort'), 'utf8').split('\n')
  page = (await chromium.connectOverCDP(`http://127.0.0.1:${port}`)).contexts()[0]!.pages()[0]!
  expect(await state()).toEqual({ status: 'downloading', message: 'Скачиваем обновление…', version: '0.3.0' })

  await allow(false)
  await expect.poll(state).toEqual({ status: 'error', message: 'Доступ к обновлениям отключён.' })
  expect(isUntouched()).toBe(true)
})

test('a download goes on after a broken connection', async () => {
  let objects = 0
  sendObject = (response, content) => {
    if (++objects === 2) response.write(half(content), () => response.destroy())
    else response.end(content)
  }
  requests.length = 0
  await allow(true)
  await expect.poll(state, { timeout: 25_000 }).toMatchObject({ status: 'error' })
  const [, , missing] = requests.splice(0)
  expect(isUntouched()).toBe(true)

  await allow(true)
  await expect.poll(state, { timeout: 25_000 }).toMatchObject({ status: 'ready', version: '0.3.0' })
  expect(requests).toEqual(['latest.json', missing])
  expect(record()).toBe(installed)
})

test('an update waits for the consent of every frame', async () => {
  await page.evaluate(() => {
    const outer = document.body.appendChild(document.createElement('iframe'))
    const inner = outer.contentDocument!.body.appendChild(outer.contentDocument!.createElement('iframe'))
    Object.assign(inner.contentWindow!, { marloxSaveBeforeRestart: async () => document.title === 'Saved' })
  })
  expect(await page.evaluate(() => marloxDesktop.installUpdate())).toBe(false)
  expect(record()).toBe(installed)
})

test('the new release starts, proves itself and removes what is out of date', async () => {
  const exit = new Promise(resolve => program.on('exit', resolve))
  await page.evaluate(() => {
    document.title = 'Saved'
    void marloxDesktop.installUpdate()
  })
  expect(await exit).toBe(0)
  expect(record()).toBe('[release]\ncurrent=0.3.0\nprevious=0.2.1\npending=1\n')
  await expect.poll(log, { timeout: 25_000 }).toContain('Ready 0.3.0')
  expect(record()).toBe('[release]\ncurrent=0.3.0\nprevious=0.2.1\npending=0\n')
  expect(readdirSync(place('versions')).sort()).toEqual(['0.2.1', '0.3.0'])
  expect(log()).not.toContain('cleanup deferred')
})
