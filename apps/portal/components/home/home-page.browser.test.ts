/*
 * Checks the home page as served and as it behaves in a browser, against one site that is started
 * before the tests and closed after them. The first group reads the server's HTML alone; the
 * others open a page and look at the language, the dialog, the layout, the counters and the
 * requests. Where time matters, the clock is stopped while the page is being prepared and then
 * moved by hand, so no test waits half a minute.
 */
import { SUPPORTED_LANGUAGES } from '@marlox/product-shell/language'
import { stopClock } from '@marlox/testing'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { type PortalSite, startPortalSite } from '../../testing/portal-site.ts'

let site: PortalSite

beforeAll(async () => {
  site = await startPortalSite()
})
afterAll(() => site.close())

// One known language is followed; an unknown one and a repeated parameter both fall back to
// Russian.
test.each([
  ['/?lang=de', 'Quenvar — 9 CAD-Werkzeuge, eine Plattform', 'Quenvar'],
  ['/?lang=xx', 'Marlox — полный цикл проектирования', 'Marlox'],
  ['/?lang=de&lang=en', 'Marlox — полный цикл проектирования', 'Marlox'],
])('the server renders %s as %s', async (path, title, brand) => {
  const html = await (await fetch(site.origin + path)).text()
  expect(html).toContain(`<title>${title}</title>`)
  // The server writes ru here even for the German page; HomePage sets the real language in an
  // effect.
  expect(html).toContain('<html lang="ru">')
  expect(html.match(/class="qvr-header-actions"/g)).toHaveLength(1)
  expect(html).toContain(`<strong>${brand}</strong>`)
})

test('the page follows the stored language, its head too', async () => {
  const page = await site.open('/', {
    // An init script runs before the page's own scripts, so the stored language is there when they
    // first look for it.
    prepare: page => page.addInitScript("localStorage['quenvar-language'] = 'en'"),
  })
  await expect.poll(() => page.title()).toBe('Quenvar — 9 CAD tools, one platform')
  // A change of language has to replace the title, not add a second one.
  expect(await page.locator('title').count()).toBe(1)
  expect(await page.locator('meta[name=description]').getAttribute('content')).toContain('A platform for')
  const buttons = page.getByRole('region', { name: 'Independent Quenvar disciplines' }).getByRole('button')
  // Nine disciplines and the centre button: outside Russian the orbit leaves visualization out.
  expect(await buttons.allInnerTexts()).toHaveLength(10)
  expect(await page.locator('.qvr-direction', { hasText: 'Floor slabs' }).innerText()).toBe(
    'Slab\nFloor slabs\nIn development',
  )
})

test('the centre button tells that the system is in development', async () => {
  const page = await site.open('/?lang=ru')
  const opener = page.getByRole('button', { name: 'Marlox: система в разработке' })
  const dialog = page.getByRole('dialog', { name: 'Система в разработке' })
  // The last one clicks near the left edge of the window, outside the dialog.
  const closings = [
    () => dialog.getByRole('button', { name: 'Понятно' }).click(),
    () => page.keyboard.press('Escape'),
    () => page.mouse.click(10, 500),
  ]
  for (const close of closings) {
    await opener.press('Enter')
    await dialog.waitFor()
    await close()
    await dialog.waitFor({ state: 'hidden' })
    // Closing has to give the focus back to the opener, or a keyboard user would lose their place.
    expect(await opener.evaluate(element => element === document.activeElement)).toBe(true)
  }
  // The second click of a double click must not close what the first one opened. Enter then closes
  // the dialog because the focus begins on its button.
  await opener.dblclick()
  await dialog.waitFor()
  await page.keyboard.press('Enter')
  await dialog.waitFor({ state: 'hidden' })
})

test.each(SUPPORTED_LANGUAGES)('no window cuts the header or the heading off (%s)', async language => {
  const page = await site.open(`/?lang=${language}`)
  const texts = page.locator('.qvr-header-actions > *, .qvr-hero h1')
  for (const width of [320, 360, 720, 768, 900, 1000, 1151]) {
    await page.setViewportSize({ width, height: 700 })
    const ends = await texts.evaluateAll(elements =>
      elements.map(element => {
        // A range measures the content itself, which can stick out of an element whose own box
        // still fits the window.
        const content = document.createRange()
        content.selectNodeContents(element)
        return content.getBoundingClientRect().right
      }),
    )
    // Without this count a selector that matches nothing would pass the next check, as Math.max()
    // of no numbers is -Infinity.
    expect(ends).toHaveLength(7)
    expect(Math.max(...ends), `${width} px`).toBeLessThanOrEqual(width)
  }
})

test('the counters show dashes whenever they cannot be read', async () => {
  // The route handler reads this at every request, so flipping it changes the outcome of the next
  // refresh.
  let available = true
  const page = await site.open('/?lang=ru', {
    async prepare(page) {
      await stopClock(page)
      await page.route('**/stat/api/v1/public/counters?product=home', route =>
        available ? route.fulfill({ json: { visits: 25_000, actions: 89 } }) : route.abort(),
      )
    },
  })
  const counters = page.getByRole('note', { name: 'Посещения / действия' })
  // Russian number format puts a no-break space between the thousands.
  await expect.poll(() => counters.innerText()).toBe('25\u00a0000 / 89')
  available = false
  // The counters must have been asked for again within these 30 seconds.
  await page.clock.runFor(30_000)
  await expect.poll(() => counters.innerText()).toBe('— / —')
  available = true
  await page.clock.runFor(30_000)
  await expect.poll(() => counters.innerText()).toBe('25\u00a0000 / 89')
})

test('an idle page in the program asks for nothing but its own files', async () => {
  const asked: string[] = []
  const page = await site.openInProgram('/?lang=ru', {
    async prepare(page) {
      await stopClock(page)
      // Only fetch calls are gathered; scripts, styles and images have other resource types.
      page.on('request', request => request.resourceType() === 'fetch' && asked.push(request.url()))
    },
  })
  // Hovering is tried because a link may begin to prefetch its page at that moment.
  await page.getByRole('link', { name: 'Новости' }).hover()
  await page.clock.runFor(60_000)
  // Requests are told in their order, so none that came before this one is still to be told.
  await page.evaluate(() => fetch('/api/locale').then(() => {}))
  expect(asked).toEqual(['https://app/api/locale'])
})
