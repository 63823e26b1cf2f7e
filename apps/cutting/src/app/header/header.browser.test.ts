/*
 * Drives the built page in a real browser to check its header, languages, sign-in and usage
 * counters. One server and browser serve the whole run, while each test opens its own context and
 * replaces network answers by routes. Those routes are set before the page opens when its first
 * requests matter, and later when just a following step should fail.
 */
import { accessibilityFaults, type BuiltPage, serveBuiltPage } from '@marlox/testing'
import type { Page } from 'playwright-core'
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest'
import { button, editable, keepFromIdling, openCalculator, openTab } from '../../testing/cutting-page.ts'

let built: BuiltPage

beforeAll(async () => {
  built = await serveBuiltPage('apps/cutting')
})
// `built` is still undefined if serving the page failed, and the `?.` keeps that first error from
// being joined by a second.
afterAll(() => built?.close())
// Closing the contexts drops their storage and open tabs, so no test meets the workspace or the
// lock of the one before.
afterEach(() => Promise.all(built.browser.contexts().map(context => context.close())))

const SIGN_IN_SCRIPT = `globalThis.QuenvarAuth = {
  create({ clientId, language }) {
    let deliver
    return {
      subscribe(listener) { deliver = listener; return () => {} },
      open: () => deliver({ status: 'authenticated', email: clientId + '@example.' + language() }),
      logout: () => deliver({ status: 'anonymous' }),
    }
  },
}`

const portalOf = (page: Page) => page.locator('marlox-product-navigation').getAttribute('portal-url')

test('on the web site a user signs in and out, and the header leads to that site', async () => {
  const page = await openCalculator(built, context =>
    context.route('**/auth/client.js', route =>
      route.fulfill({ contentType: 'text/javascript', body: SIGN_IN_SCRIPT }),
    ),
  )
  // The button can be pressed before the script has arrived, and such a press would be lost.
  await page.waitForFunction('globalThis.QuenvarAuth')
  await button(page, 'Войти').click()
  await page.getByText('cutting@example.ru').click()
  await button(page, 'Выйти').click()
  await button(page, 'Войти').waitFor()
  expect(await portalOf(page)).toBe(new URL('/', built.address).href)
})

// The last column is the number of requests for the sign-in script: one that is aborted on the web
// site, none once the desktop origin is set.
test.each([
  ['a site without the script', '', 1],
  ['the program’s window', 'globalThis.marloxDesktopOrigin = location.origin', 0],
])('in %s the sign-in is unavailable', async (_, setting, requests) => {
  let asked = 0
  const page = await openCalculator(built, async context => {
    await context.addInitScript({ content: `${setting};` })
    // `void` makes the argument undefined, so the request is counted while `abort` keeps its
    // default reason.
    await context.route('**/auth/**', route => route.abort(void asked++))
  })
  await page.locator('button:disabled[title="Вход недоступен"]').waitFor()
  expect(asked).toBe(requests)
})

test('a language that cannot be fetched is told at the start and in the header, and can be tried again', async () => {
  const page = await openCalculator(built)
  await page.route('**/messages.de*', route => route.abort())
  await page.getByLabel('Язык интерфейса').selectOption('de')
  await page.getByRole('alert').getByText('Не удалось загрузить язык.').waitFor()
  // A failed switch must leave the old language selected.
  expect(await page.getByLabel('Язык интерфейса').inputValue()).toBe('ru')
  // The language is now asked for at the start, so the failure shows on the start screen instead
  // of in the header.
  await page.goto(`${built.address}?lang=de`)
  await page.getByRole('alert').getByText('Die Sprache konnte nicht geladen werden.').waitFor()
  // Lifting the block lets the retry fetch the language.
  await page.unrouteAll()
  await button(page, 'Erneut versuchen').click()
  await editable(page)
})

test('in every language the smallest window holds the page, and only the warehouse’s texts stay Russian', async () => {
  const page = await openCalculator(built)
  await page.setViewportSize({ width: 1250, height: 720 })
  for (const language of ['de', 'en', 'es', 'fr']) {
    await page.locator('header select').selectOption(language)
    // The list is disabled during a switch, so waiting for it to be enabled means that the new
    // texts are in place.
    await page.locator(`html[lang=${language}] header select:enabled`).waitFor()
    // Widths measured before the fonts arrive would be those of the fallback fonts.
    await page.evaluate(() => document.fonts.ready)
    const overflowing = await page
      .locator('html, th')
      .evaluateAll(boxes =>
        boxes.filter(box => box.scrollWidth > box.clientWidth).map(box => box.textContent),
      )
    expect([overflowing, (await page.locator('header').first().boundingBox())!.height]).toEqual([[], 76])
    // The range `А-я` does not contain `ё`, so the second set adds it; otherwise a word with that
    // letter would be split in two.
    const russian = (await page.locator('main').innerText()).match(/[А-я][А-яё ]*/g)
    expect(russian).toEqual(['Склад', 'Со склада', 'Переместить остатки на склад'])
    expect(await accessibilityFaults(page)).toEqual([])
  }
  // What this press changes has to survive the reload: no `h1` may be there afterwards.
  await page.locator('main section button').first().click()
  await page.reload()
  await editable(page)
  expect(await page.locator('h1').count()).toBe(0)
})

test('the footer shows the totals of the statistics service, where every press of the button is counted', async () => {
  const kinds: string[] = []
  const page = await openCalculator(built, async context => {
    await context.route('**/stat/api/v1/public/counters*', route =>
      route.fulfill({ json: { visits: 1200, actions: 34 } }),
    )
    await context.route('**/stat/api/v1/collect', route => {
      const events: { id: string; kind: string }[] = route.request().postDataJSON().events
      kinds.push(...events.map(event => event.kind))
      return route.fulfill({ json: { results: events.map(({ id }) => ({ id, status: 'accepted' })) } })
    })
  })
  await page.getByLabel('Посещения / нажатия').getByText('1 200 / 34').waitFor()
  await button(page, 'Рассчитать раскрой').click()
  // The order has no parts, so nothing is calculated, yet the press has to be counted.
  await page.getByText('Добавьте хотя бы одну деталь').waitFor()
  // Events are sent apart from the message on the page, so their arrival is polled for.
  await expect.poll(() => kinds).toContain('calculate')
})

test('on an unencrypted site the page only shows, and counts its visitors through the site’s own route', async () => {
  // Browsers withhold some features, such as Web Locks, from a plain HTTP page on a host other
  // than the local one. The route below answers for this host with the files of the test's server.
  const site = 'http://workshop.example'
  const { origin, pathname } = new URL(built.address)
  const context = await built.browser.newContext()
  await keepFromIdling(context)
  await context.route(`${site}/**`, async route =>
    route.fulfill({
      response: await route.fetch({ url: route.request().url().replace(site, origin), headers: {} }),
    }),
  )
  const events: unknown[] = []
  await context.route('**/api/calculators/cutting/usage', route => {
    events.push(route.request().postDataJSON())
    return route.fulfill({ json: { visitors: 7, calculations: 20 } })
  })
  const page = await openTab(context, site + pathname)
  const totals = page.getByLabel('Посетители / нажатия').getByText('7 / 20')
  await totals.waitFor()
  // An event whose answer is late is sent again, so there may be more than one for a load.
  const [visit] = events.splice(0)
  await page.reload()
  await page.getByText('Редактирование доступно в одной вкладке.').waitFor()
  await totals.waitFor()
  // The last event after the reload equals the first visit, `id` included: a reload repeats the
  // same visit rather than making a new one.
  expect([visit, events.at(-1)]).toEqual([{ kind: 'visit', id: expect.any(String) }, visit])
  // The page may still be fetching a font.
  await context.unrouteAll({ behavior: 'ignoreErrors' })
  await context.close()
})
