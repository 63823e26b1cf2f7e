/*
 * Installs the program into a temporary folder and takes it through real updates, offered by a
 * local server that stands in for the portal. Three releases are prepared: one that works, one
 * that fails at its start and one that never reports itself ready. The tests form a chain and must
 * run in order: each takes over the installed root, the open `page`, the requests and the offered
 * version as the one before left them. They judge an update by the release record, the log, the
 * files asked for and the version whose window comes up.
 */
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
import { tmpdir } from 'node:os'
import { join, relative } from 'node:path'
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'

// Hoisted code runs before the imports, so a module that reads the variable while it loads finds
// it set. The host is the one that `adopt` writes into the feed address.
vi.hoisted(() => {
  process.env.MARLOX_PORTAL_HOST = 'portal.test'
})

import type { DesktopBridge } from '@marlox/product-shell/desktop-bridge'
import { projectRoot } from '@marlox/testing'
import { bundleModule } from '../tools/build/bundle.ts'
import { layOutInstallRoot } from '../tools/release/install-root.ts'
import { makeRelease } from '../tools/release/release.ts'
import { layOutRelease } from '../tools/release/release-tree.ts'
import { runningIn } from './testing/processes.ts'
import { exitOf, logOf, SLOW, testEnvironment, windowOf } from './testing/running-program.ts'

declare const marloxDesktop: DesktopBridge

// Every wait has a limit of its own, which names what did not happen.
vi.setConfig({ testTimeout: 600_000, hookTimeout: 600_000 })

const BASE = '/download/desktop/win-x64/'
const GOOD = '90.0.0'
const BROKEN = '91.0.0'
const HANGING = '92.0.0'

/**
 * `makeRelease` gets the private half, and `adopt` puts the public half into each tree, so the
 * installed program and the releases offered to it belong to one pair.
 */
const { privateKey, publicKey } = generateKeyPairSync('ed25519', {
  privateKeyEncoding: { type: 'pkcs8', format: 'pem' },
  publicKeyEncoding: { type: 'spki', format: 'pem' },
})

/** Far from the project, whose packages an installed program must not need. */
const folder = mkdtempSync(join(tmpdir(), 'marlox-update-'))
/**
 * The space and the Cyrillic letters take every start and update through such a path.
 */
const root = join(folder, 'Мои программы', 'Marlox')
const place = (path: string) => join(root, path)
const record = () => readFileSync(place('current.ini'), 'utf8')
/**
 * After a proven update `pending` is 0, as in GOOD, first, 0. After a failed one the record still
 * names the failed release as current, with `pending` 1, while the previous one runs: BROKEN,
 * GOOD, 1.
 */
const recordOf = (current: string, previous: string, pending: number) =>
  `[release]\ncurrent=${current}\nprevious=${previous}\npending=${pending}\n`

/** There once the hanging release has its window and all its processes. */
const hung = join(folder, 'hung')
/** The launcher's minutes: they stand still until then, and are over at once. */
const clock = join(folder, 'clock.cjs')
// The script is preloaded through NODE_OPTIONS, which child processes may inherit, so it compares
// the executable and changes only the launcher's timer. The delay asked for is ignored: ticks do
// nothing until `hung` exists, then come about every millisecond, and a limit of 300 s passes
// without a real wait.
writeFileSync(
  clock,
  `if (process.execPath === ${JSON.stringify(place('Marlox.exe'))}) {
    const { setInterval } = globalThis
    const { existsSync } = require('node:fs')
    globalThis.setInterval = tick => setInterval(() => existsSync(${JSON.stringify(hung)}) && tick(), 1)
  }`,
)

/** The version of the build, which is the one installed first. */
let first: string
let launcher: ChildProcess
let page: Page

/** The release that the maker's server offers, and the files that the program has asked it for. */
let offered = GOOD
const requests: string[] = []
/**
 * Tests replace this to cut a download short. Only paths under `objects/` pass through it, so
 * `latest.json` is answered in full.
 */
let sendObject = (response: ServerResponse, content: Buffer): unknown => response.end(content)
const portal = createServer((request, response) => {
  // A path under BASE splits into an empty string and the rest, as in '' and 'latest.json'. Any
  // other path leaves `before` filled and gets a 404.
  const [before, path] = request.url!.split(BASE)
  // The use of the pages is reported here too.
  if (before || !path) return response.writeHead(404).end()
  requests.push(path)
  const content = readFileSync(join(folder, `release-${offered}`, path))
  // The length announced is that of the whole file, so a body cut in half can be told from a
  // complete one.
  response.writeHead(200, { 'Content-Length': content.length })
  if (path.startsWith('objects/')) sendObject(response, content)
  else response.end(content)
})
const half = (content: Buffer) => content.subarray(0, content.length / 2)

/** Makes a release tree the one of a build for the portal and the key of this test. */
function adopt(tree: string, version: string): void {
  const app = join(tree, 'resources/app')
  cpSync(join(folder, 'host'), app, { recursive: true })
  const shipped = JSON.parse(readFileSync(join(app, 'desktop-config.json'), 'utf8'))
  const configuration = { ...shipped, version, feed: `https://portal.test${BASE}latest.json` }
  writeFileSync(join(app, 'desktop-config.json'), JSON.stringify(configuration))
  writeFileSync(join(app, 'public-key.pem'), publicKey)
  // The text differs with the version, so each release has content that the installed one lacks.
  // For 90.0.0 it is 16 characters repeated 10,000 times, or 160,000 bytes.
  writeFileSync(join(app, 'news.txt'), `News of ${version}. `.repeat(10_000))
}

async function publish(version: string): Promise<void> {
  const tree = join(folder, `tree-${version}`)
  await layOutRelease(tree)
  adopt(tree, version)
  // The file goes before `makeRelease` runs, so the release is made from the damaged tree and
  // fails only when it starts.
  if (version === BROKEN) rmSync(join(tree, 'resources/app/site/api/repository.js'))
  if (version === HANGING) {
    const host = join(tree, 'resources/app/main-chromium.js')
    // The promise never settles, so the host stops where it would have reported success. Its
    // executor runs at once and creates `hung`, which sets the launcher's clock going. The
    // replacement depends on the exact text of that call in the bundle.
    const hang = `await new Promise(() => mkdirSync(${JSON.stringify(hung)}));`
    writeFileSync(host, readFileSync(host, 'utf8').replaceAll('tellLauncher(shell, "works");', hang))
  }
  await makeRelease({ tree, output: join(folder, `release-${version}`), key: privateKey, format: 2 })
}

beforeAll(async () => {
  // The bundle has to exist before the first `adopt`, which copies it into the tree.
  const host = relative(projectRoot, join(folder, 'host'))
  await bundleModule('apps/marlox-desktop/src/main-chromium.ts', host, ['playwright-core'])
  const laidOut = join(folder, 'laid out')
  first = await layOutInstallRoot(laidOut)
  // The user installs anew a release that the launcher has given up.
  mkdirSync(place(`versions/${first}`), { recursive: true })
  // Written before the copy, because `cpSync` merges into an existing folder and leaves files
  // there that its source does not have.
  writeFileSync(place(`versions/${first}/trial.json`), '0')
  cpSync(laidOut, root, { recursive: true })
  rmSync(laidOut, { recursive: true })
  adopt(place(`versions/${first}`), first)
  // The three can be made side by side, as each has a tree and an output folder of its own.
  await Promise.all([GOOD, BROKEN, HANGING].map(publish))
  await new Promise<void>(resolve => portal.listen(0, '127.0.0.1', resolve))
})

/** After an update the program is nobody's child. */
const installedProcesses = () => runningIn(folder)

afterAll(async () => {
  for (const { pid } of installedProcesses()) {
    try {
      process.kill(pid)
    } catch {
      // It has ended with the one before.
    }
  }
  await vi.waitUntil(() => installedProcesses().length === 0, SLOW)
  portal.close()
  rmSync(folder, { recursive: true, force: true, maxRetries: 10 })
})

/**
 * One entry for each start noted in the log, or an empty list while there is no log or no such
 * line.
 */
const starts = () => (existsSync(place('user-data/logs/desktop.log')) && logOf(root).match(/Ready .*/g)) || []

/** Does what brings up a window, takes that window's page, and gives the version that runs in it. */
async function versionAfter(action: () => unknown): Promise<string> {
  // The log grows over all the runs, so a new window shows only as one more entry than before the
  // action.
  const before = starts().length
  await action()
  await vi.waitUntil(() => starts().length > before, SLOW)
  page = await windowOf(root)
  return starts().at(-1)!.replace('Ready ', '')
}

function startLauncher(): void {
  const { port } = portal.address() as AddressInfo
  launcher = spawn(place('Marlox.exe'), {
    // An installed program finds its root by itself.
    env: {
      ...testEnvironment(folder, [0, 0, 0]),
      MARLOX_TEST_PORTAL: `http://127.0.0.1:${port}`,
      NODE_OPTIONS: `--require ${clock}`,
    },
    stdio: 'ignore',
  })
}

/**
 * Waits for the launcher and all other processes to end before it removes the note of the last
 * check, so that the new start looks for an update again.
 */
async function startNextDay(): Promise<void> {
  await page.close()
  await vi.waitUntil(() => installedProcesses().length === 0, SLOW)
  rmSync(place('user-data/updates/checked.json'))
  startLauncher()
}

const open = (path: string) => page.goto(new URL(path, page.url()).href)
const state = () => page.evaluate(() => marloxDesktop.updates())
const allow = (updatesStatistics: boolean) =>
  page.evaluate(
    allowed => marloxDesktop.setAccess({ ai: true, updatesStatistics: allowed }),
    updatesStatistics,
  )
const installButton = () => page.getByRole('button', { name: 'Установить и перезапустить' })
const isUntouched = () => record() === recordOf(first, first, 0) && !existsSync(place(`versions/${GOOD}`))

/** The thickness of the first layer in the thermal calculator, opened without a link to a calculation. */
async function openThickness() {
  await open('/calculators/heat-loss')
  // The address gets its link once the calculation is open.
  await page.waitForURL(/[?&]c=/)
  const calculator = page.frameLocator('iframe').locator('.thermal-page:not([inert])')
  return calculator.getByLabel(/^Толщина: /).first()
}

test('a withdrawn permission ends the download at once', async () => {
  // Half of the object is sent and the response stays open, which keeps the download under way
  // until the permission is withdrawn.
  sendObject = (response, content) => response.write(half(content))
  expect(await versionAfter(startLauncher)).toBe(first)
  await expect.poll(() => requests.length, SLOW).toBe(2)
  expect(await state()).toEqual({ status: 'downloading', message: 'Скачиваем обновление…', version: GOOD })

  await allow(false)
  // Shorter than the silence after which a download ends by itself.
  await expect
    .poll(state, { timeout: 60_000 })
    .toEqual({ status: 'error', message: 'Доступ к обновлениям отключён.' })
  expect(isUntouched()).toBe(true)
})

test('a download goes on after a broken connection', async () => {
  let objects = 0
  sendObject = (response, content) => {
    // Only the second object is broken off. The count goes on rising, so later downloads are
    // served whole.
    if (++objects === 2) response.write(half(content), () => response.destroy())
    else response.end(content)
  }
  requests.length = 0
  await allow(true)
  await expect.poll(state, SLOW).toMatchObject({ status: 'error' })
  // The log holds `latest.json`, the finished object and the broken one. `splice` takes the third
  // and empties the log, so the next check can show that the finished object is not fetched again.
  const [, , missing] = requests.splice(0)
  expect(isUntouched()).toBe(true)

  await allow(true)
  await expect.poll(state, SLOW).toMatchObject({ status: 'ready', version: GOOD })
  expect(requests).toEqual(['latest.json', missing])
  expect(record()).toBe(recordOf(first, first, 0))
})

test('an update waits for the consent of every frame', async () => {
  await page.evaluate(() => {
    const outer = document.body.appendChild(document.createElement('iframe'))
    const inner = outer.contentDocument!.body.appendChild(outer.contentDocument!.createElement('iframe'))
    // The refusal comes from a frame within a frame, so asking only the page or its direct frames
    // would miss it. The next test loads another document, and these frames go with this one.
    Object.assign(inner.contentWindow!, { marloxSaveBeforeRestart: async () => false })
  })
  expect(await page.evaluate(() => marloxDesktop.installUpdate())).toBe(false)
  expect(record()).toBe(recordOf(first, first, 0))
})

test('the new release starts by itself, proves itself, and holds the user’s draft', async () => {
  const thickness = await openThickness()
  const untouched = page.url()
  await thickness.fill('137')
  // The address changes once the edit is in the link; leaving earlier could lose the draft.
  await page.waitForURL(({ href }) => href !== untouched)
  await open('/access')
  const exit = exitOf(launcher)
  expect(await versionAfter(() => installButton().click())).toBe(GOOD)
  expect(await exit).toBe(0)
  expect(record()).toBe(recordOf(GOOD, first, 0))
  expect(await (await openThickness()).inputValue()).toBe('137')
})

test('the next start removes the releases that are out of date', async () => {
  offered = BROKEN
  mkdirSync(place('versions/0.0.1'))
  // All three are listed as owned, yet only 0.0.1 may go: the record names GOOD as current and
  // `first` as previous.
  writeFileSync(place('user-data/updates/owned.json'), JSON.stringify(['0.0.1', first, GOOD]))
  expect(await versionAfter(startNextDay)).toBe(GOOD)
  // The download of the next release may have begun already.
  const kept = readdirSync(place('versions')).filter(name => !name.startsWith(BROKEN))
  expect(kept.sort()).toEqual([first, GOOD].sort())
  expect(logOf(root)).not.toContain('cleanup deferred')
})

test('a broken release gives way to the working one, which says so and does not offer it again', async () => {
  await open('/access')
  // The broken release never logs that it is ready, so the next such entry comes from GOOD,
  // started again by the launcher.
  expect(await versionAfter(() => installButton().click())).toBe(GOOD)
  expect(logOf(root)).toContain(`Release ${BROKEN} failed (exit code 1); going back to ${GOOD}`)
  expect(record()).toBe(recordOf(BROKEN, GOOD, 1))
  expect(await (await openThickness()).inputValue()).toBe('137')

  requests.length = 0
  expect(await versionAfter(startNextDay)).toBe(GOOD)
  // The log still holds the failure of the day before. A second match would mean that the broken
  // release had been tried again.
  expect(logOf(root).match(/Startup failed/g)).toHaveLength(1)
  await expect.poll(() => requests, SLOW).toEqual(['latest.json'])
  await open('/access')
  await page.getByText(`Версия ${BROKEN} не запустилась`).waitFor()
  expect(await installButton().count()).toBe(0)
})

test('a release that hangs is ended and gives way too', async () => {
  offered = HANGING
  expect(await versionAfter(startNextDay)).toBe(GOOD)
  await open('/access')
  expect(await versionAfter(() => installButton().click())).toBe(GOOD)
  expect(logOf(root)).toContain(`Release ${HANGING} failed (not ready after 300 s); going back to ${GOOD}`)
  expect(record()).toBe(recordOf(HANGING, GOOD, 1))
  // The command line of a process names its release folder, so an empty list shows that nothing of
  // the hanging release was left running.
  expect(runningIn(place(`versions/${HANGING}`))).toEqual([])
})
