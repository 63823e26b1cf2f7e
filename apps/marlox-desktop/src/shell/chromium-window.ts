import { setTimeout as sleep } from 'node:timers/promises'
import type { DesktopBridge } from '@marlox/product-shell/desktop-bridge'
import type { BrowserContext, Page, Request as PageRequest, Route } from 'playwright-core'
import { ORIGIN } from '../core.ts'
import { type HostChannels, pageBridge } from '../host/page-bridge.ts'
import type { Dialogs } from './dialogs.ts'
import type { ShellWindow, WindowOptions } from './shell.ts'

/** Chromium refuses the program's own scheme, so here its pages live at an address that nobody else has. */
const PAGE_ORIGIN = 'https://app'

/** The longest that a window takes to close. */
const CLOSING = 2_000

interface WindowHost {
  dialogs: Dialogs
  /** Whether pages may send a request to an address. */
  allows(url: string): boolean
  handle(request: Request): Promise<Response>
  answer(channel: string, sender: string, value: unknown): unknown
}

/** The one window, in a browser that has just been started for it. */
export async function openChromiumWindow(
  context: BrowserContext,
  host: WindowHost,
  { width, height }: WindowOptions,
): Promise<ShellWindow> {
  const page = context.pages()[0]!
  const devtools = await context.newCDPSession(page)
  const { windowId } = await devtools.send('Browser.getWindowForTarget')
  await devtools.send('Browser.setWindowBounds', { windowId, bounds: { width, height } })

  let newWindow = (_url: string) => {}
  let mayNavigate = (_url: string) => true
  await context.exposeBinding('marloxRequest', ({ frame }, channel: string, value: unknown) =>
    host.answer(channel, hostAddress(frame.url()), value),
  )
  await context.addInitScript({ content: `(${preparePage})('${PAGE_ORIGIN}', ${pageBridge})` })
  await context.route('**/*', route => answerRoute(route).catch(() => route.abort().catch(() => {})))

  context.on('page', async popup => {
    newWindow(hostAddress(await askedAddress(popup)))
    popup.close().catch(() => {})
  })

  async function answerRoute(route: Route): Promise<void> {
    const request = route.request()
    const url = hostAddress(request.url())
    if (request.isNavigationRequest()) {
      // A new window stays empty. Its address is known in full, with its place in the document, once it is a page.
      if (!isOwn(request, page)) return route.fulfill({ contentType: 'text/html', body: '' })
      if (!mayNavigate(url)) return route.abort('aborted')
    }
    if (!host.allows(url)) return route.abort('blockedbyclient')
    if (!url.startsWith(`${ORIGIN}/`)) return route.continue()

    let response = await host.handle(
      new Request(url, {
        method: request.method(),
        headers: request.headers(),
        body: request.postDataBuffer() as Uint8Array<ArrayBuffer> | null,
      }),
    )
    const location = response.headers.get('location')
    if (location && response.status >= 300 && response.status < 400) {
      // The browser itself would look for the target outside of these routes.
      const target = new URL(location, url).href
      if (request.isNavigationRequest()) {
        const script = `<script>location.replace(${JSON.stringify(pageAddress(target))})</script>`
        return route.fulfill({ contentType: 'text/html', body: script })
      }
      response = await host.handle(new Request(target, { headers: request.headers() }))
    }
    const body = Buffer.from(await response.arrayBuffer())
    await route.fulfill({
      status: response.status,
      headers: Object.fromEntries(response.headers),
      body: isWorkerScript(request) ? Buffer.concat([WORKER_START, body]) : body,
    })
  }

  return {
    async load(url) {
      const isBlank = !page.url().startsWith(PAGE_ORIGIN)
      try {
        await page.goto(pageAddress(url))
      } catch (error) {
        // A window that is being closed ends its load before it says that it is gone.
        if (!page.isClosed()) await page.waitForEvent('close', { timeout: CLOSING }).catch(() => {})
        throw error
      }
      // Going back must not lead to the blank page that the browser started with.
      if (isBlank) await devtools.send('Page.resetNavigationHistory').catch(() => {})
      // The driver waits for whichever page the user has gone on to.
      return new URL(page.url()).pathname === new URL(url).pathname
    },
    onReadyToShow: f => void page.once('domcontentloaded', f),
    // The browser shows its window at once, or never.
    show() {},
    restore() {
      const isMinimized = devtools
        .send('Browser.getWindowBounds', { windowId })
        .then(({ bounds }) => bounds.windowState === 'minimized')
      const bounds = { windowState: 'normal' } as const
      isMinimized
        .then(minimized => minimized && devtools.send('Browser.setWindowBounds', { windowId, bounds }))
        .catch(() => {})
    },
    focus: () => void page.bringToFront().catch(() => {}),
    // The browser's own dialog tells of what goes wrong.
    print: () => page.evaluate<void>('print()').catch(() => {}),
    onPageGone: f => void page.on('crash', () => f('crashed')),

    onControlKey(keys, f) {
      void context.exposeBinding('marloxControlKey', f)
      void context.addInitScript(keys => {
        addEventListener(
          'keydown',
          event => {
            if (!event.ctrlKey || !keys.includes(event.key.toLowerCase())) return
            event.preventDefault()
            event.stopImmediatePropagation()
            globalThis.marloxControlKey()
          },
          true,
        )
      }, keys)
    },
    onNewWindow(f) {
      newWindow = f
    },
    filterNavigation(f) {
      mayNavigate = f
    },
    askForDownloads(onEnd) {
      page.on('download', async download => {
        const place = await host.dialogs.savePlace(download.suggestedFilename())
        if (place) {
          const isSaved = await download.saveAs(place).then(
            () => true,
            () => false,
          )
          onEnd(isSaved ? 'completed' : 'interrupted', place)
        } else {
          void download.cancel()
          onEnd('cancelled', '')
        }
      })
    },

    frames: () =>
      page.frames().map(frame => ({
        evaluate: script => frame.evaluate(script),
        send(channel, value) {
          frame
            .evaluate(([channel, value]) => globalThis.marloxReceive?.(channel, value), [
              channel,
              value,
            ] as const)
            .catch(() => {})
        },
      })),
  }
}

declare global {
  /** What the pages of the stand-in carry for the host. */
  var marloxRequest: (channel: string, value?: unknown) => Promise<unknown>
  var marloxReceive: ((channel: string, value: unknown) => void) | undefined
  var marloxControlKey: () => void
}

/** Runs in every document before its own scripts, from its source text alone. */
function preparePage(origin: string, bridge: (channels: HostChannels) => DesktopBridge): void {
  Object.assign(globalThis, { marloxDesktopOrigin: origin })
  // The browser's own menu belongs to no program: it offers to translate and to inspect.
  addEventListener('contextmenu', event => event.preventDefault())
  if (window !== window.top) return
  const subscriptions = new Map<string, Set<(value: unknown) => void>>()
  globalThis.marloxReceive = (channel, value) => {
    for (const f of subscriptions.get(channel) ?? []) f(value)
  }
  const marloxDesktop = bridge({
    request: globalThis.marloxRequest,
    subscribe(channel, f) {
      const callbacks = subscriptions.get(channel) ?? new Set()
      subscriptions.set(channel, callbacks.add(f))
      return () => void callbacks.delete(f)
    },
  })
  Object.assign(globalThis, { marloxDesktop: Object.freeze(marloxDesktop) })
}

const WORKER_START = Buffer.from(`globalThis.marloxDesktopOrigin='${PAGE_ORIGIN}';`)

/** Chromium describes itself in the script requests of pages, but not in those of workers. */
function isWorkerScript(request: PageRequest): boolean {
  return request.resourceType() === 'script' && !request.headers()['sec-ch-ua']
}

/** A new window may send its request before the routes hold for it. That fails, and only its history has the address. */
async function askedAddress(popup: Page): Promise<string> {
  // The history can't be read while the engine puts its own page in the place of the one that failed.
  for (let tries = 0; tries < 40 && popup.url().startsWith('chrome-error:'); tries++) {
    const asked = await popup
      .context()
      .newCDPSession(popup)
      .then(devtools => devtools.send('Page.getNavigationHistory'))
      .then(({ entries }) => entries.at(-1)?.url)
      .catch(() => sleep(50, ''))
    if (asked) return asked
  }
  return popup.url()
}

function isOwn(request: PageRequest, page: Page): boolean {
  try {
    return request.frame().page() === page
  } catch {
    return false
  }
}

function pageAddress(url: string): string {
  return url.startsWith(`${ORIGIN}/`) ? PAGE_ORIGIN + url.slice(ORIGIN.length) : url
}

function hostAddress(url: string): string {
  return url.startsWith(`${PAGE_ORIGIN}/`) ? ORIGIN + url.slice(PAGE_ORIGIN.length) : url
}
