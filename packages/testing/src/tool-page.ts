import type { Browser, Page } from 'playwright-core'
import { serveBuiltPage } from './browser.ts'
import { STEP_LIMIT_MS } from './limits.ts'

const EMPTY_PAGE = '/empty'

/** Answers a request of the settlement service by its route and query; without an answer the service fails. */
type SettlementService = (route: string, query: URLSearchParams) => unknown

export interface ToolPage {
  browser: Browser
  page: Page
  /** Address of the tool, with a trailing slash. */
  address: string
  /** The root of the site that holds it. */
  site: string
  /** Replaces the settlement service, which otherwise is down. */
  serve(service: SettlementService): void
  /** Opens the tool anew, with nothing stored, at an address relative to its own. */
  open(query?: string): Promise<Page>
  close(): Promise<void>
}

/** A tool as it is built, in a real browser, with the services of the program played by the test. */
export async function openToolPage(
  folder: string,
  waitUntilLoaded: (page: Page) => Promise<unknown>,
): Promise<ToolPage> {
  let settlements: SettlementService | undefined
  // The server plays them and no route of the context does: once a test takes back its routes of the page, the browser
  // lets a request that is under way go on, and the context's answer to it would fail.
  const { browser, address, close } = await serveBuiltPage(folder, async ({ url }, response, next) => {
    const { pathname, searchParams } = new URL(url!, 'http://localhost')
    if (pathname === EMPTY_PAGE) {
      response.setHeader('content-type', 'text/html').end()
    } else if (pathname.startsWith('/api/settlements/')) {
      const answer = await settlements?.(pathname.split('/').at(-1)!, searchParams)
      if (answer === undefined) response.writeHead(503).end()
      else response.setHeader('content-type', 'application/json').end(JSON.stringify(answer))
    } else if (pathname.startsWith('/stat/')) {
      response.writeHead(503).end()
    } else {
      next()
    }
  })
  const context = await browser.newContext({ viewport: { width: 1440, height: 960 }, locale: 'en-US' })
  const page = await context.newPage()
  page.setDefaultTimeout(STEP_LIMIT_MS)
  const site = new URL('/', address).href
  const emptyPage = new URL(EMPTY_PAGE, address).href
  await page.goto(emptyPage)
  return {
    browser,
    page,
    address,
    site,
    serve(service) {
      settlements = service
    },
    async open(query = '') {
      settlements = undefined
      // A tool that is still open could store its work again.
      await page.goto(emptyPage)
      await page.evaluate(clearStorage)
      await page.goto(address + query)
      await waitUntilLoaded(page)
      return page
    },
    close,
  }
}

async function clearStorage(): Promise<void> {
  localStorage.clear()
  sessionStorage.clear()
  for (const { name } of await indexedDB.databases()) {
    await new Promise((onsuccess, onerror) =>
      Object.assign(indexedDB.deleteDatabase(name!), { onsuccess, onerror }),
    )
  }
}
