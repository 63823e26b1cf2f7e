import { type ChildProcess, fork, spawn } from 'node:child_process'
import { subscribe } from 'node:diagnostics_channel'
import { mkdirSync } from 'node:fs'
import type { Server } from 'node:net'
import { join } from 'node:path'
import { isSea } from 'node:sea'
import { chromiumPath } from '@marlox/chromium-path'
import type { BrowserContext } from 'playwright-core'
import { atomicWrite, readJson } from '../core.ts'
import { openChromiumWindow } from './chromium-window.ts'
import type { Dialogs } from './dialogs.ts'
import { lockInstance } from './instance-lock.ts'
import type { Service, Shell, ShellPaths } from './shell.ts'

interface ChromiumOptions {
  hidden: boolean
  dialogs: Dialogs
  /** Further switches for the browser. */
  switches: string[]
  /** Where a request to the internet really goes. */
  reroute(url: string): string
}

/** Stands in for the window system: the same window in the machine's own Chromium. */
export function chromiumShell({ hidden, dialogs, switches, reroute }: ChromiumOptions): Shell {
  const windowsClosed: (() => void)[] = []
  const beforeQuit: (() => void)[] = []
  const answers = new Map<string, (sender: string | null, value: unknown) => unknown>()
  let paths: ShellPaths
  let secondInstance = () => {}
  let lock: Server | undefined
  let browser: Promise<BrowserContext> | undefined
  let pageAllows = (_url: string) => true
  let onlineAllows = (_url: string, _method: string) => true
  let handle = async (_request: Request) => new Response(null, { status: 503 })
  let successor: { executable: string; args: string[] } | undefined
  let quitting = false

  const itself = () => {
    const [executable, ...args] = [process.execPath, ...process.execArgv, ...process.argv.slice(1)]
    return { executable, args }
  }

  const closeBrowser = () => browser?.then(context => context.close()).catch(() => {})

  async function quit(): Promise<void> {
    if (quitting) return
    quitting = true
    for (const f of beforeQuit) f()
    await closeBrowser()
    // A successor that still found the lock held would end at once.
    lock?.close()
    if (successor) spawn(successor.executable, successor.args, { detached: true, stdio: 'inherit' }).unref()
    process.exit(0)
  }
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.on(signal, quit)

  function closed(): void {
    for (const f of windowsClosed) f()
  }

  /** The browser shows its window long before the host asks for it, and the user may close it at any time. */
  function watchWindow(context: BrowserContext): void {
    const [page] = context.pages()
    if (page) page.on('close', closed)
    else closed()
  }

  return {
    // In a release the stand-in is an executable of its own.
    packaged: isSea(),
    executable: process.execPath,
    setPaths(value) {
      paths = value
    },
    engineSwitch: (name, value) =>
      void switches.push(value === undefined ? `--${name}` : `--${name}=${value}`),
    registerScheme() {},
    async singleInstance() {
      lock = await lockInstance(paths.userData, () => {
        // A program that ends has no window left to bring up.
        if (quitting) successor ??= itself()
        else secondInstance()
      })
      return lock !== undefined
    },
    onSecondInstance(f) {
      secondInstance = f
    },
    async ready() {
      browser = launch(paths.sessionData, hidden, switches)
      browser.then(watchWindow, error => {
        // A failure is for whoever opens the window.
        if (error instanceof BrowserClosed) closed()
      })
    },
    onWindowsClosed: f => void windowsClosed.push(f),
    onBeforeQuit: f => void beforeQuit.push(f),
    quit: () => void quit(),
    exit: code => process.exit(code),
    relaunch(target = itself()) {
      successor = target
    },
    removeMenu() {},

    pages: {
      refusePermissions: () => void browser?.then(context => context.grantPermissions([])).catch(() => {}),
      filter(f) {
        pageAllows = f
      },
      handle(f) {
        handle = f
      },
    },

    online: {
      filter(f) {
        onlineAllows = f
      },
      async fetch(url, options) {
        if (!onlineAllows(url, options.method ?? 'GET')) throw new Error('Request refused')
        // One connection for each request, so that none is left when the requests have ended.
        const headers = new Headers(options.headers)
        headers.set('connection', 'close')
        return fetch(reroute(url), { ...options, headers })
      },
      async closeAllConnections() {},
    },

    async openWindow(options) {
      return openChromiumWindow(
        await browser!,
        {
          dialogs,
          allows: url => pageAllows(url),
          handle: request => handle(request),
          answer: (channel, sender, value) => answers.get(channel)!(sender, value),
        },
        options,
      )
    },

    answer: (channel, f) => void answers.set(channel, f),
    async errorBox(title, text) {
      // The empty window of a start that has failed would come up over the box.
      await closeBrowser()
      await dialogs.error(title, text)
    },
    ask: dialogs.ask,
    startService,
  }
}

class BrowserClosed extends Error {}

/**
 * Fails once the browser has ended as it does with its last window. A driver that is still attaching takes that for a
 * crash, or waits on for minutes, and it keeps the process to itself.
 */
function closingOf(executable: string): Promise<never> {
  return new Promise((_resolve, reject) => {
    subscribe('child_process', message => {
      const { process: child } = message as { process: ChildProcess }
      child.once('exit', code => {
        if (child.spawnfile === executable && code === 0) reject(new BrowserClosed('The window was closed'))
      })
    })
  })
}

async function launch(folder: string, hidden: boolean, switches: string[]): Promise<BrowserContext> {
  const executablePath = chromiumPath()
  if (!executablePath) throw new Error('Chromium is not installed')
  setPreferences(folder)
  // Loaded only now, so that the local data service starts beside it.
  const { chromium } = await import('playwright-core')
  const root = process.getuid?.() === 0
  const closing = closingOf(executablePath)
  const launching = chromium.launchPersistentContext(folder, {
    executablePath,
    headless: hidden,
    chromiumSandbox: !root,
    // The driver would put its own values in the place of the user's.
    viewport: null,
    colorScheme: null,
    contrast: null,
    forcedColors: null,
    reducedMotion: null,
    serviceWorkers: 'block',
    handleSIGINT: false,
    handleSIGTERM: false,
    handleSIGHUP: false,
    ignoreDefaultArgs: ['--enable-automation'],
    args: [
      '--app=data:text/html,<title>Marlox</title>',
      // Whatever the window's own rules don't see ends at a closed door.
      '--proxy-server=http://127.0.0.1:9',
      '--proxy-bypass-list=<-loopback>',
      // The browser warns of its missing sandbox over every page.
      ...(root ? ['--test-type'] : []),
      ...switches,
    ],
  })
  return Promise.race([
    closing,
    // The driver's own message holds the browser's whole command line and output.
    launching.catch(cause => Promise.reject(new Error('Chromium failed to start', { cause }))),
  ])
}

/**
 * Has the browser print backgrounds, and neither offer to translate pages, nor suggest what was once entered, nor
 * announce downloads.
 */
function setPreferences(folder: string): void {
  const profile = join(folder, 'Default')
  const file = join(profile, 'Preferences')
  const preferences = readJson(file, {}) as object
  const printing = { version: 2, isCssBackgroundEnabled: true, isHeaderFooterEnabled: false }
  const own = {
    printing: { print_preview_sticky_settings: { appState: JSON.stringify(printing) } },
    translate: { enabled: false },
    autofill: { profile_enabled: false },
    download_bubble: { partial_view_enabled: false },
  }
  mkdirSync(profile, { recursive: true })
  atomicWrite(file, JSON.stringify({ ...preferences, ...own }))
}

function startService(
  module: string,
  args: string[],
  options: { environment?: Record<string, string> },
): Service {
  const child = fork(module, args, {
    env: { ...process.env, ...options.environment },
    stdio: ['ignore', 'pipe', 'pipe', 'ipc'],
  })
  return {
    onMessage: f => void child.on('message', f),
    onOutput(f) {
      child.stdout!.setEncoding('utf8').on('data', f)
      child.stderr!.setEncoding('utf8').on('data', f)
    },
    onExit: f => void child.on('exit', (code, signal) => f(code ?? signal!)),
    kill: () => void child.kill('SIGKILL'),
  }
}
