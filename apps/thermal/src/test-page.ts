import type { Page } from 'playwright-core'
import { openServedPage, type ServedPage } from '../../../tests/support/browser.ts'

/** Answers a request of the settlement service by its route and query. */
export type SettlementService = (route: string, query: URLSearchParams) => unknown

export interface CalculatorPage extends ServedPage {
  /** Replaces the settlement service, which otherwise is down. */
  serve(service: SettlementService): void
  /** Opens the calculator anew, with nothing stored, at an address relative to its own. */
  open(query?: string): Promise<Page>
}

const path = 'calculators/heat-loss-app/'

/** The whole calculator in a real browser, with the services of the program played by the test. */
export async function openCalculator(): Promise<CalculatorPage> {
  const served = await openServedPage('apps/thermal', { path, context: { locale: 'en-US' } })
  const { page, address } = served
  let settlements: SettlementService | undefined
  await page.route('**/stat/**', route => route.abort())
  await page.route('**/api/settlements/**', route => {
    const { pathname, searchParams } = new URL(route.request().url())
    const answer = settlements?.(pathname.split('/').at(-1)!, searchParams)
    return answer === undefined ? route.fulfill({ status: 503 }) : route.fulfill({ json: answer })
  })
  return {
    ...served,
    serve(service) {
      settlements = service
    },
    async open(query = '') {
      settlements = undefined
      await page.evaluate(() => localStorage.clear())
      await page.goto(new URL(path + query, new URL('/', address)).href)
      await waitUntilLoaded(page)
      return page
    },
  }
}

export async function waitUntilLoaded(page: Page): Promise<void> {
  await page.waitForSelector('.thermal-page:not([inert])')
}
