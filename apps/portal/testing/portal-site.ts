import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { existsSync } from 'node:fs'
import { type AddressInfo, createServer } from 'node:net'
import { join } from 'node:path'
import { launchBrowser, projectRoot } from '@marlox/testing'
import type { BrowserContextOptions, Page } from 'playwright-core'

/** The origin under which the program's window shows its pages where a browser refuses the program's scheme. */
const PROGRAM_ORIGIN = 'https://app'

interface Visit {
  context?: BrowserContextOptions
  /** Runs before the page is loaded. */
  prepare?: (page: Page) => Promise<unknown>
}

export interface PortalSite {
  /** Origin of the web site. */
  origin: string
  /** Opens a page as a visitor of the web site sees it. */
  open(path: string, visit?: Visit): Promise<Page>
  /** Opens a page as the program's window shows it, without the program's bridge. */
  openInProgram(path: string, visit?: Visit): Promise<Page>
  close(): Promise<void>
}

/** Serves the portal of the release tree and opens its pages in a real browser. */
export async function startPortalSite(): Promise<PortalSite> {
  const module = join(projectRoot, 'dist/app/site/portal/server.js')
  if (!existsSync(module)) throw new Error('The portal is not built, run `npm run build`')
  const port = await freePort()
  const origin = `http://127.0.0.1:${port}`
  const server = spawn(process.execPath, [module], {
    env: { ...process.env, NODE_ENV: 'production', HOSTNAME: '127.0.0.1', PORT: String(port) },
    stdio: ['ignore', 'ignore', 'inherit'],
  })
  const browser = await launchBrowser()
  await answered(origin)

  async function open(address: string, { context, prepare }: Visit) {
    const page = await browser.newPage({ viewport: { width: 1440, height: 960 }, ...context })
    // Neither the suite's fonts nor the statistics are part of the portal.
    await page.route(/\/(desktop-assets|stat)\//, route => route.fulfill({ status: 404 }))
    await prepare?.(page)
    await page.goto(address)
    // A loaded page answers no click yet; the router adds this once the page has come alive.
    await page.locator('next-route-announcer').waitFor({ state: 'attached' })
    return page
  }

  return {
    origin,
    open: (path, visit = {}) => open(origin + path, visit),
    openInProgram: (path, visit = {}) =>
      open(PROGRAM_ORIGIN + path, {
        ...visit,
        async prepare(page) {
          await page.addInitScript(`globalThis.marloxDesktopOrigin = '${PROGRAM_ORIGIN}'`)
          await page.route(`${PROGRAM_ORIGIN}/**`, async route => {
            const url = route.request().url().replace(PROGRAM_ORIGIN, origin)
            await route
              .fetch({ url, maxRetries: 2 })
              .then(response => route.fulfill({ response }))
              // The page may be closed before its last request is answered.
              .catch(() => {})
          })
          await page.route(`${PROGRAM_ORIGIN}/api/locale`, route =>
            route.fulfill({ json: { country: null } }),
          )
          await page.route(/\/(desktop-assets|stat)\//, route => route.fulfill({ status: 404 }))
          await visit.prepare?.(page)
        },
      }),
    async close() {
      await browser.close()
      server.kill()
      await once(server, 'exit')
    },
  }
}

async function freePort(): Promise<number> {
  const probe = createServer().listen(0, '127.0.0.1')
  await once(probe, 'listening')
  const { port } = probe.address() as AddressInfo
  probe.close()
  await once(probe, 'close')
  return port
}

async function answered(origin: string): Promise<void> {
  const end = Date.now() + 100_000
  while (Date.now() < end) {
    try {
      await fetch(`${origin}/api/locale`)
      return
    } catch {
      await new Promise(resolve => setTimeout(resolve, 50))
    }
  }
  throw new Error('The portal does not answer')
}
