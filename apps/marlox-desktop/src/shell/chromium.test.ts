import { EventEmitter } from 'node:events'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { chromiumShell } from './chromium.ts'
import { scriptedDialogs } from './dialogs.ts'

const pages = vi.hoisted(() => vi.fn<() => EventEmitter[]>())
vi.mock('@marlox/chromium-path', () => ({ chromiumPath: () => 'chromium' }))
vi.mock('playwright-core', () => ({ chromium: { launchPersistentContext: async () => ({ pages }) } }))

/** Starts the browser with those windows, and gives what hears that they are closed. */
async function start(windows: EventEmitter[]) {
  const folder = mkdtempSync(join(tmpdir(), 'marlox-shell-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  // The signals that end this process are not the shell's to answer.
  const signals = vi.spyOn(process, 'on').mockReturnValue(process)
  const shell = chromiumShell({ hidden: true, dialogs: scriptedDialogs([]), switches: [], reroute: String })
  signals.mockRestore()
  const closed = vi.fn()
  pages.mockReset().mockReturnValue(windows)
  shell.setPaths({ userData: folder, sessionData: folder, logs: folder, crashDumps: folder })
  shell.onWindowsClosed(closed)
  await shell.ready()
  await expect.poll(() => pages).toHaveBeenCalled()
  return closed
}

test('tells of a window that is closed before the host has asked for it', async () => {
  const window = new EventEmitter()
  const closed = await start([window])
  expect(closed).not.toHaveBeenCalled()
  window.emit('close')
  expect(closed).toHaveBeenCalledOnce()
})

test('tells of a window that is gone by the time the browser has started', async () => {
  expect(await start([])).toHaveBeenCalledOnce()
})
