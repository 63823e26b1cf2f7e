/*
 * Drives the analytics client in a browser page whose clock is stopped and whose collector is a
 * route that accepts everything. The route collects the batches, and the tests compare the kinds
 * of events in them with what the page did. Time is moved by hand, mostly through letPass, which
 * lets the client finish its work before and after. Each test has a browser context of its own, so
 * no stored events or sessions carry over. The tests of the program also install a bridge, through
 * which they grant or refuse permission.
 */
import { openServedPage, type ServedPage, stopClock } from '@marlox/testing'
import type { Page } from 'playwright-core'
import { afterAll, afterEach, beforeAll, beforeEach, describe, expect, test } from 'vitest'
import type * as Storage from './analytics-storage.ts'
import type * as Analytics from './product-analytics.ts'
import { type StatisticsEvent, statisticsBody } from './wire.ts'

declare const AnalyticsStorage: typeof Storage.AnalyticsStorage
declare const runningWrites: Set<unknown>
declare const analyticsFor: typeof Analytics.analyticsFor
/**
 * Set by openClient, and gone after a navigation until that is called again.
 */
declare const client: Analytics.ProductAnalytics
/**
 * Exists once the client has registered its listener with the bridge.
 */
declare const report: (updatesStatistics: boolean) => void

const NOW = 1_800_000_000_000

let served: ServedPage
let page: Page
/** Batches that reached the collector. */
let batches: StatisticsEvent[][]

const kinds = () => batches.flat().map(event => event.kind)

/**
 * Looks through a second storage at the same database, so it sees what the client has stored
 * without acknowledging it.
 */
const queued = () =>
  page.evaluate(async () => (await new AnalyticsStorage().pending()).map(({ kind }) => kind))

/** Waits until the client has stored and sent all that it has begun to. */
async function atRest(): Promise<void> {
  // Both conditions are needed: an event may be stored but still on its way, or not yet stored
  // while nothing is being sent. The null fills the place of the callback's argument.
  await page.waitForFunction(() => runningWrites.size === 0 && !client.flushing, null, { polling: 10 })
}

/** The page's time stands still while the client works, so no sending misses its deadline on a slow machine. */
async function letPass(ms: number): Promise<void> {
  await atRest()
  await page.clock.runFor(ms)
  await atRest()
}

beforeAll(async () => {
  served = await openServedPage('packages/product-analytics', { path: 'src/testing/page.html' })
})
afterAll(() => served?.close())
beforeEach(async () => {
  batches = []
  const context = await served.page.context().browser()!.newContext()
  page = await context.newPage()
  await stopClock(page, NOW)
  // Installed before the first navigation, so that no early request escapes it. A GET asks for the
  // counters; anything else is taken as a batch, whose events are all accepted.
  await page.route('**/stat/api/v1/**', route => {
    const request = route.request()
    if (request.method() === 'GET') return route.fulfill({ json: { visits: 5, actions: 2, since: 2026 } })
    const { events } = JSON.parse(statisticsBody(request.postData()!)) as { events: StatisticsEvent[] }
    batches.push(events)
    return route.fulfill({ json: { results: events.map(({ id }) => ({ id, status: 'accepted' })) } })
  })
})
afterEach(() => page.context().close())

/** Opens a page of the program whose bridge first answers this permission, or a page without a bridge. */
async function openDesktopPage(permission?: boolean): Promise<void> {
  // Runs before the page's own scripts on every navigation. Without a permission the origin is
  // still set, which makes a page of the program that lacks its bridge.
  await page.addInitScript(updatesStatistics => {
    globalThis.marloxDesktopOrigin = location.origin
    if (updatesStatistics === undefined) return
    Object.assign(globalThis, {
      marloxDesktop: {
        access: async () => ({ updatesStatistics }),
        onAccess: (listener: (report: { updatesStatistics: boolean }) => void) => {
          Object.assign(globalThis, {
            report: (updatesStatistics: boolean) => listener({ updatesStatistics }),
          })
        },
      },
    })
  }, permission)
  await openClient()
}

async function openPage(): Promise<void> {
  await page.goto(`${served.address}src/testing/page.html`)
  // The page's scripts may still be loading after the navigation, so this waits for the global
  // that they set.
  await page.waitForFunction(() => 'analyticsFor' in globalThis)
}

async function openClient(): Promise<void> {
  await openPage()
  await page.evaluate(() => {
    Object.assign(globalThis, { client: analyticsFor({ product: 'cutting', endpoint: '/stat' }) })
  })
}

test('a page has one client for a product, and none with an address that it may not use', async () => {
  await openClient()
  // The second call gets the same client although it passes another option. An address with a
  // query gets none.
  const outcome = await page.evaluate(async () => [
    analyticsFor({ product: 'cutting', endpoint: '/stat', language: () => 'en' }) === client,
    analyticsFor({ product: 'cutting', endpoint: '/stat?x' }) === undefined,
    await client.counters(),
  ])
  expect(outcome).toEqual([true, true, { visits: 5, actions: 2, since: 2026 }])
})

test('a visible page reports its visit, its language, its first 25 seconds and its leaving', async () => {
  await openClient()
  await page.evaluate(() => {
    // Started twice, yet one visit is expected. The language is set in lower case and must arrive
    // as de-AT.
    client.start().start()
    document.documentElement.lang = 'de-at'
  })
  await expect.poll(kinds).toEqual(['visit', 'language'])
  for (let tick = 0; tick < 7; tick++) {
    await letPass(5_000)
    // Beside the visit and the language come five progress events, at 5 to 25 seconds: 3 events
    // after the first tick, 7 after the fifth, and still 7 after the seventh.
    expect(kinds()).toHaveLength(2 + Math.min(tick + 1, 5))
  }
  const last = batches.flat().at(-1)!
  expect(last).toMatchObject({ kind: 'progress', language: 'de-AT', visibilityComplete: true })
  // One unbroken stretch from the start of the session to the event, since the page was visible
  // throughout.
  expect(last.visible).toEqual([[last.startedAt, last.at]])

  await page.evaluate(() => window.dispatchEvent(new PageTransitionEvent('pagehide')))
  await expect.poll(() => kinds().at(-1)).toBe('leave')

  // The sent copy also waits in the store, for the case that it did not arrive.
  await atRest()
  // Or the page would report its real leaving too, of which nobody can say when it arrives.
  await page.evaluate(() => client.dispose())
  await openClient()
  // The visit gets a later time than the stored leave and so sorts behind it; at equal times the
  // sequence would decide.
  await page.clock.runFor(1)
  await page.evaluate(() => client.start())
  // The first leave was sent on leaving; the second is its stored copy, sent by the new client.
  await expect.poll(() => kinds().slice(-4)).toEqual(['progress', 'leave', 'leave', 'visit'])
})

test('the user’s activity is reported at most every 5 seconds', async () => {
  await openClient()
  await page.evaluate(() => client.start())
  await expect.poll(kinds).toEqual(['visit'])
  await page.keyboard.press('a')
  await expect.poll(kinds).toEqual(['visit', 'activity'])
  // The press at 4 seconds comes too early and is not made up for later: at 5 seconds just the
  // progress arrives. The click then is 5 seconds after the reported press and counts again.
  await letPass(4_000)
  await page.keyboard.press('a')
  await letPass(1_000)
  expect(kinds()).toEqual(['visit', 'activity', 'progress'])
  await page.mouse.click(5, 5)
  await expect.poll(kinds).toEqual(['visit', 'activity', 'progress', 'activity'])
})

test('after each failure in a row the next sending waits longer, until the network is back', async () => {
  await openClient()
  // A handle keeps the list in the page, where it goes on growing, and each jsonValue takes a
  // fresh copy. The answer settles an unknown id and none of those sent, which the client has to
  // treat as a failure.
  const sendings = await page.evaluateHandle(() => {
    const sendings: number[] = []
    globalThis.fetch = async () => {
      sendings.push(Date.now())
      return Response.json({ results: [{ id: 'unknown', status: 'accepted' }] })
    }
    client.start()
    return sendings
  })
  const seconds = async () => (await sendings.jsonValue()).map(time => (time - NOW) / 1_000)
  for (let tick = 0; tick < 9; tick++) await letPass(5_000)
  // The first tick after a wait of 2, 4, 8 and 16 seconds.
  expect(await seconds()).toEqual([0, 5, 10, 20, 40])
  // The clock stands at 45 seconds, where the ninth tick sent nothing, so the last sending is due
  // to this event alone.
  await page.evaluate(() => window.dispatchEvent(new Event('online')))
  await expect.poll(seconds).toEqual([0, 5, 10, 20, 40, 45])
})

describe('in the program', () => {
  test('nothing is recorded without its bridge', async () => {
    await openDesktopPage()
    const outcome = await page.evaluate(async () => {
      client.calculate()
      return client.counters().catch(error => error.message)
    })
    expect(outcome).toBe('Statistics disabled')
    await atRest()
    expect([kinds(), await queued()]).toEqual([[], []])
  })

  test('a permission given from the start keeps what waits to be sent', async () => {
    await openPage()
    // Stored while the page has no client that could send it. Its time is a second before the
    // visit's, so it comes first in the order of sending.
    await page.evaluate(() =>
      new AnalyticsStorage().enqueue({
        id: crypto.randomUUID(),
        tab: crypto.randomUUID(),
        sequence: 1,
        product: 'cutting',
        kind: 'calculate',
        at: Date.now() - 1_000,
        language: 'ru',
        visible: [],
      }),
    )
    await openDesktopPage(true)
    await expect.poll(kinds).toEqual(['calculate', 'visit'])
  })

  test('a refusal empties the store, and a new permission begins with a visit', async () => {
    await openDesktopPage(false)
    // This choice falls under the refusal and must not turn up once permission is given.
    await page.evaluate(() => {
      client.parameterChanged()
    })
    await page.evaluate(() => report(true))
    await expect.poll(kinds).toEqual(['visit'])
    // All three calls run without a pause, so the refusal arrives before the choice can be sent.
    // Neither that choice nor the later calculation may be sent or stay queued.
    await page.evaluate(() => {
      client.parameterChanged()
      report(false)
      client.calculate()
    })
    await atRest()
    expect([kinds(), await queued()]).toEqual([['visit'], []])
  })

  test('the latest report wins, however fast they follow', async () => {
    await openDesktopPage(false)
    // Permission is reported three times here, but a single visit may result, and the last report
    // leaves the counters available.
    await page.evaluate(() => {
      report(true)
      report(false)
      report(true)
      report(true)
    })
    await atRest()
    expect(kinds()).toEqual(['visit'])
    expect(await page.evaluate(() => client.counters())).toMatchObject({ visits: 5 })
  })
})
