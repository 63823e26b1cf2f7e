/*
 * Opens portal pages in a real browser and checks which language each one settles on, and what
 * becomes of its address and links. A test starts with `visit`, which sets the browser's locale
 * and stored choice and answers or counts calls to `/api/locale`. It then polls `language`,
 * because the language is applied by an effect some time after the page is there. One site serves
 * the whole run, started before the tests and closed after them.
 */
import type { Page, Route } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { type PortalSite, startPortalSite } from '../../testing/portal-site.ts'

let site: PortalSite

beforeAll(async () => {
  site = await startPortalSite()
})
afterAll(() => site.close())

interface Visitor {
  stored?: string
  country?: (route: Route) => Promise<void>
  locale?: string
}

/** Opens a page and tells how often the visitor's country was asked for. */
async function visit(path: string, { stored, country, locale = 'pt-BR' }: Visitor) {
  let lookups = 0
  const page = await site.open(path, {
    context: { locale },
    async prepare(page) {
      if (stored) {
        // An init script runs again on every page load, so `??=` writes the value only while
        // nothing is stored. A plain assignment would put the old language back after a test has
        // changed it.
        await page.addInitScript(`localStorage['quenvar-language'] ??= '${stored}'`)
      }
      await page.route('**/api/locale', route => {
        // Counted before the answer is given, so a look-up that fails or is still waiting counts
        // too.
        lookups++
        return country ? country(route) : route.continue()
      })
    },
  })
  // The count is handed out as a function because look-ups may still arrive after `visit` has
  // returned; a plain number would stay at its value of that moment.
  return { page, lookups: () => lookups }
}

/**
 * Reads both places a language must reach, the `lang` of the document and the stored choice, so
 * `['de', 'de']` means applied and remembered.
 */
const language = (page: Page) =>
  page.evaluate(() => [document.documentElement.lang, localStorage.getItem('quenvar-language')])

const from = (country: string | null) => (route: Route) => route.fulfill({ json: { country } })

test('a chosen language holds without a look-up, that of the address first', async () => {
  // The address asks for French against a stored German, and the expected pair shows that French
  // also replaces German in the store.
  const french = await visit('/?lang=fr', { stored: 'de' })
  await expect.poll(() => language(french.page)).toEqual(['fr', 'fr'])
  const spanish = await visit('/news', { stored: 'es' })
  await expect.poll(() => language(spanish.page)).toEqual(['es', 'es'])
  await expect.poll(() => spanish.page.locator('.qvr-header').innerText()).toContain('Noticias')
  expect([french.lookups(), spanish.lookups()]).toEqual([0, 0])
})

// Each row gives the visitor, the expected language and the expected address. With the default
// locale pt-BR, which the site does not speak, a status of 500 counts as no country and ends in
// Russian, written into the address. A broken connection or unreadable JSON throws instead, and
// that path applies a language but leaves the address alone.
test.each<[string, Visitor, string, string]>([
  ['a known country', { country: from('AT') }, 'de', '/pricing?x=1&lang=de#top'],
  [
    'a country without a language',
    { country: from('CH'), locale: 'fr-CH' },
    'fr',
    '/pricing?x=1&lang=fr#top',
  ],
  [
    'a failing answer',
    { country: route => route.fulfill({ status: 500 }) },
    'ru',
    '/pricing?x=1&lang=ru#top',
  ],
  ['a broken connection', { country: route => route.abort(), locale: 'en-GB' }, 'en', '/pricing?x=1#top'],
  ['an answer that is no JSON', { country: route => route.fulfill({ body: '<' }) }, 'ru', '/pricing?x=1#top'],
])('a first visit with %s', async (_, visitor, expected, address) => {
  const { page } = await visit('/pricing?x=1#top', visitor)
  await expect.poll(() => language(page)).toEqual([expected, expected])
  expect(page.url()).toBe(site.origin + address)
})

test('the program speaks Russian on a machine of any language', async () => {
  // On the web site en-US would lead to English; in the program the machine's languages are left
  // out, so Russian remains.
  const page = await site.openInProgram('/', { context: { locale: 'en-US' } })
  await expect.poll(() => language(page)).toEqual(['ru', 'ru'])
})

test('a choice made during the look-up wins over the country', async () => {
  // The promise runs its callback at once, so `answer` is already the real resolver when the
  // look-up starts to wait for it.
  let answer = () => {}
  const asked = new Promise<void>(resolve => {
    answer = resolve
  })
  const { page, lookups } = await visit('/pricing', {
    async country(route) {
      await asked
      await route.fulfill({ json: { country: 'DE' } })
    },
  })
  // The choice may be stored only once the look-up is under way. Stored earlier, it could be found
  // when the page starts, and no look-up would happen.
  await expect.poll(lookups).toBe(1)
  await page.evaluate(() => localStorage.setItem('quenvar-language', 'es'))
  answer()
  await expect.poll(() => language(page)).toEqual(['es', 'es'])
  // No `lang` is added, since only a language taken from the look-up is written into the address.
  expect(page.url()).toBe(`${site.origin}/pricing`)
})

test('a clicked link carries the language, and pages change without a reload', async () => {
  const { page } = await visit('/vent', { stored: 'de' })
  await expect.poll(() => language(page)).toEqual(['de', 'de'])
  // A mark on the global object is lost when the document is loaded anew, so finding it after the
  // move proves that there was no reload.
  await page.evaluate(() => Object.assign(globalThis, { kept: true }))
  const heating = page.locator('.qvr-product-nav a', { hasText: 'Отопление' })

  // A click with Control has its address rewritten as well, for the new tab, but must leave this
  // page where it is.
  await heating.click({ modifiers: ['Control'] })
  expect(await heating.getAttribute('href')).toBe(`${site.origin}/heat?lang=de`)
  expect(page.url()).toBe(`${site.origin}/vent`)

  await heating.click()
  await page.waitForURL(`${site.origin}/heat?lang=de`)
  await page.locator('h1', { hasText: 'Heat' }).waitFor()
  expect(await page.evaluate(() => 'kept' in globalThis)).toBe(true)
})

test('links elsewhere, to a fragment, to a file and in the program stay as they are', async () => {
  const links = {
    out: 'https://other.test/x',
    mail: 'mailto:a@b.test',
    part: '#main-content',
    file: '/f.zip',
  }
  const follow = async (page: Page) => {
    await expect.poll(() => language(page)).toEqual(['de', 'de'])
    return page.evaluate(links => {
      // Keeps the clicks from leading away. This listener runs in the bubbling phase, after the
      // capturing one that rewrites links, so the rewriting is still put to the test.
      document.addEventListener('click', event => event.preventDefault())
      return Object.entries(links).map(([name, href]) => {
        const link = Object.assign(document.createElement('a'), { href, download: '' })
        // Only the file keeps `download`. With it, the other links would be skipped for that
        // reason and their own rules would go untested.
        if (name !== 'file') link.removeAttribute('download')
        document.body.append(link)
        link.click()
        // The attribute gives the address as written, `#main-content`, where the property would
        // give it resolved against the page.
        return link.getAttribute('href')
      })
    }, links)
  }
  const { page } = await visit('/pricing?lang=de', {})
  expect(await follow(page)).toEqual(Object.values(links))

  const program = await site.openInProgram('/vent?lang=de')
  await expect.poll(() => language(program)).toEqual(['de', 'de'])
  await program.locator('.qvr-product-nav a', { hasText: 'Отопление' }).click()
  // The page is German, yet the followed address has no `lang`: the program's links are not
  // rewritten.
  await program.waitForURL('https://app/heat')
})
