import type { ClimateProfile, SettlementPlace } from '@marlox/climate-selector/types'
import type { Page } from 'playwright-core'
import { serveBuiltPage } from '../../../../tests/support/browser.ts'

/** Answers a request of the settlement service by its route and query; without an answer the service fails. */
type SettlementService = (route: string, query: URLSearchParams) => unknown

export interface CalculatorPage {
  page: Page
  /** Address of the calculator, with a trailing slash. */
  address: string
  /** The root of the site that holds it. */
  site: string
  /** Replaces the settlement service, which otherwise is down. */
  serve(service: SettlementService): void
  /** Opens the calculator anew, with nothing stored, at an address relative to its own. */
  open(query?: string): Promise<Page>
  close(): Promise<void>
}

/** The calculator as it is built, in a real browser, with the services of the program played by the test. */
export async function openCalculator(): Promise<CalculatorPage> {
  const { browser, address, close } = await serveBuiltPage('apps/thermal')
  const context = await browser.newContext({ viewport: { width: 1440, height: 960 }, locale: 'en-US' })
  const page = await context.newPage()
  page.setDefaultTimeout(10_000)
  let settlements: SettlementService | undefined
  await page.route('**/stat/**', route => route.abort())
  await page.route('**/api/settlements/**', async route => {
    const { pathname, searchParams } = new URL(route.request().url())
    const answer = await settlements?.(pathname.split('/').at(-1)!, searchParams)
    return answer === undefined ? route.fulfill({ status: 503 }) : route.fulfill({ json: answer })
  })
  const site = new URL('/', address).href
  const emptyPage = `${site}empty`
  await page.goto(emptyPage)
  return {
    page,
    address,
    site,
    serve(service) {
      settlements = service
    },
    async open(query = '') {
      settlements = undefined
      // A calculator that is still open could store its construction again.
      await page.goto(emptyPage)
      await page.evaluate(() => {
        localStorage.clear()
        sessionStorage.clear()
      })
      await page.goto(address + query)
      await waitUntilLoaded(page)
      return page
    },
    close,
  }
}

export async function waitUntilLoaded(page: Page): Promise<void> {
  await page.waitForSelector('.thermal-page:not([inert])')
}

/** A place as the search offers it. */
export const settlement = (code: number, locality: string, available = true): SettlementPlace => ({
  id: `osm:n${code}`,
  code,
  locality,
  region: 'Рязанская область',
  datasetVersion: 'ru-1-v1',
  available,
})

/** A settlement's climate; the higher its code, the colder. */
export function climateOf({ id, code, locality, region }: SettlementPlace): ClimateProfile {
  return {
    id,
    locality,
    region,
    country: 'Россия',
    source: 'ERA5-Land',
    sourceKind: 'era5',
    settlementCode: code,
    datasetVersion: 'ru-1-v1',
    latitude: 54,
    longitude: 40,
    coldFiveDayC: -20 - code!,
    heatingPeriodDays: 230,
    heatingPeriodMeanC: -7.1,
    coldMonthHumidityPct: 84,
    qualityFlags: ['mountain'],
    monthlyMeanTemperatureC: [-12, -11, -4, 6, 13, 17, 30, 17, 11, 4, -3, -9],
    monthlyVaporPressureHpa: [2, 2, 3, 6, 9, 12, 14, 13, 10, 6, 4, 3],
  }
}
