/*
 * Runs the Chromium shell against a mocked driver, while short-lived Node processes play the
 * browser that ends. Each test hands `start` a launch function, which decides what the driver
 * returns and when. `start` resolves once `ready` has begun the launch, not once it has settled,
 * so the tests poll or await `openWindow` before they judge the outcome.
 */
import { type ChildProcess, spawn } from 'node:child_process'
import { EventEmitter, once } from 'node:events'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { chromiumShell } from './chromium.ts'
import { scriptedDialogs } from './dialogs.ts'
import { callHolder } from './instance-lock.ts'

/**
 * Hoisted because `vi.mock` factories are moved above the imports and would otherwise reach this
 * constant before it exists.
 */
const launchPersistentContext = vi.hoisted(() => vi.fn<() => Promise<unknown>>())
// With `spy`, the real functions still run and are recorded, so `browserEnding` starts true
// processes and a single test can replace one `spawn`.
vi.mock('node:child_process', { spy: true })
// The same executable as in `browserEnding`, since the shell heeds only the exit of a child whose
// `spawnfile` equals this path.
vi.mock('@marlox/chromium-path', () => ({ chromiumPath: () => process.execPath }))
vi.mock('playwright-core', () => ({ chromium: { launchPersistentContext } }))

/** Starts the browser by a driver that behaves like `launch`; `closed` hears that its windows are closed. */
async function start(launch: () => Promise<unknown>) {
  const folder = mkdtempSync(join(tmpdir(), 'marlox-shell-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  // The signals that end this process are not the shell's to answer.
  const signals = vi.spyOn(process, 'on').mockReturnValue(process)
  const shell = chromiumShell({ hidden: true, dialogs: scriptedDialogs([]), switches: [], reroute: String })
  signals.mockRestore()
  const closed = vi.fn()
  launchPersistentContext.mockImplementation(launch)
  shell.setPaths({ userData: folder, sessionData: folder, logs: folder, crashDumps: folder })
  shell.onWindowsClosed(closed)
  await shell.ready()
  const openWindow = () =>
    shell.openWindow({ title: '', launcher: '', width: 1, height: 1, minWidth: 1, minHeight: 1 })
  return { shell, folder, closed, openWindow }
}

/**
 * Waits for `close`, which Node emits after `exit`. The shell has therefore seen the exit code
 * before `failing` rejects, and with code 0 its own error wins the race.
 */
const browserEnding = (code: number) =>
  once(spawn(process.execPath, ['-e', `process.exit(${code})`]), 'close')
const failing = () => Promise.reject(new Error('Target page, context or browser has been closed'))

test('tells of a window that is closed before the host has asked for it', async () => {
  const window = new EventEmitter()
  const { closed } = await start(async () => ({ pages: () => [window] }))
  // The shell attaches its listener only after the launch promise has resolved, so an event
  // emitted earlier would be lost.
  await expect.poll(() => window.listenerCount('close')).toBeGreaterThan(0)
  expect(closed).not.toHaveBeenCalled()
  window.emit('close')
  expect(closed).toHaveBeenCalledOnce()
})

// With no pages, `closed` is called at once and `openWindow` trips over the missing page. In the
// other two cases exit code 0 decides, whether the driver rejects later or never settles.
test.each<[string, () => Promise<unknown>]>([
  ['finds none', async () => ({ pages: () => [] })],
  ['takes that for a failure', () => browserEnding(0).then(failing)],
  ['waits on', () => browserEnding(0).then(() => new Promise(() => {}))],
])('tells of a window that is closed so early that the driver %s', async (_, launch) => {
  const { closed, openWindow } = await start(launch)
  await expect(openWindow()).rejects.toThrow()
  expect(closed).toHaveBeenCalledOnce()
})

test('a browser that fails by itself is a failure of the start', async () => {
  const { closed, openWindow } = await start(() => browserEnding(1).then(failing))
  await expect(openWindow()).rejects.toThrow('Chromium failed to start')
  expect(closed).not.toHaveBeenCalled()
})

test('a start that comes while the program ends is made good afterwards', async () => {
  // Holds `context.close()` open, which keeps `quit` between setting its flag and releasing the
  // lock.
  const closing = Promise.withResolvers<void>()
  const close = () => closing.promise
  const { shell, folder } = await start(async () => ({ pages: () => [new EventEmitter()], close }))
  const broughtUp = vi.fn()
  shell.onSecondInstance(broughtUp)
  await shell.singleInstance()
  await callHolder(folder)
  expect(broughtUp).toHaveBeenCalledOnce()

  shell.quit()
  // The lock is still held here, so this call only notes a successor, and `broughtUp` stays at one
  // call.
  await callHolder(folder)
  // `quit` finishes with `process.exit(0)`, which would end the test process.
  const exit = vi.spyOn(process, 'exit').mockReturnValue(undefined as never)
  onTestFinished(() => exit.mockRestore())
  const started = vi.mocked(spawn).mockReturnValueOnce({ unref() {} } as ChildProcess)
  closing.resolve()
  await expect.poll(() => exit.mock.calls).toEqual([[0]])
  expect(started.mock.lastCall?.[0]).toBe(process.execPath)
  expect(broughtUp).toHaveBeenCalledOnce()
})

test('finds the address of a new window whose first request came too early', async () => {
  // The first read of the history fails, so the address is found only if the shell pauses and
  // tries again.
  const addresses = vi
    .fn<() => Promise<object>>()
    .mockRejectedValueOnce(new Error('Not attached to an active page'))
    .mockResolvedValue({ entries: [{ url: 'https://app/norm.pdf#page=21' }] })
  const send = async (method: string) => (method === 'Page.getNavigationHistory' ? addresses() : {})
  const done = async () => {}
  const context = Object.assign(new EventEmitter(), {
    pages: () => [new EventEmitter()],
    newCDPSession: async () => ({ send }),
    exposeBinding: done,
    addInitScript: done,
    route: done,
  })
  const { openWindow } = await start(async () => context)
  const opened = vi.fn()
  const window = await openWindow()
  // Must precede the `page` event, because until then the handler for new windows does nothing.
  window.onNewWindow(opened)
  context.emit('page', { url: () => 'chrome-error://chromewebdata/', context: () => context, close: done })
  await expect.poll(() => opened.mock.calls).toEqual([['marlox://app/norm.pdf#page=21']])
})
