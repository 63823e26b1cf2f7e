/*
 * Runs the built calculator in a real browser to check how its language moves between the address,
 * local storage, an embedding page, other tabs and the history. One served build is shared by the
 * tests, and each opens pages of its own.
 */
import { type BuiltPage, serveBuiltPage } from '@marlox/testing'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { keepFromIdling, openTab } from '../testing/cutting-page.ts'

let built: BuiltPage

beforeAll(async () => {
  built = await serveBuiltPage('apps/cutting')
})
// The optional call covers a failed start, where built was never assigned.
afterAll(() => built?.close())

test('a framed calculator takes its language from the portal, and writes a change back without a history entry', async () => {
  const page = await built.browser.newPage()
  await keepFromIdling(page.context())
  const portal = new URL('/portal', built.address).href
  // The portal is a made-up page on the calculator's own origin, so it shares local storage with
  // the frame and may read its document. Three languages compete: de in the portal's address, fr
  // in storage and an unknown xx in the frame's address. The German label of the select box below
  // shows that de wins.
  await page.route(`${portal}*`, route =>
    route.fulfill({
      contentType: 'text/html',
      body: `<script>localStorage['quenvar-language'] = 'fr'</script><iframe src="${built.address}?lang=xx"></iframe>`,
    }),
  )
  await page.goto(`${portal}?lang=de&from=home`)
  // Counted before the switch, so that an entry added by it would show up in the comparison at the
  // end.
  const entries = await page.evaluate(() => history.length)
  const frame = page.frameLocator('iframe')
  await frame.getByRole('combobox', { name: 'Sprache der Oberfläche' }).selectOption({ label: 'English' })
  await frame.getByText('Calculate cutting plan').waitFor()

  const title = 'Linear cutting calculator — Quenvar'
  expect(
    await page.evaluate(() => {
      const frame = document.querySelector('iframe')!
      const calculator = frame.contentDocument!
      return {
        addresses: [location.search, calculator.location.search],
        titles: [document.title, frame.title, calculator.title],
        description: calculator.querySelector<HTMLMetaElement>('meta[name=description]')!.content,
        languages: [calculator.documentElement.lang, localStorage['quenvar-language']],
        entries: history.length,
      }
    }),
  ).toEqual({
    addresses: ['?lang=en&from=home', '?lang=en'],
    titles: [title, title, title],
    description: expect.stringContaining('for boards'),
    languages: ['en', 'en'],
    entries,
  })
})

test("the page starts in Russian whatever the browser's language, and follows other tabs and the history", async () => {
  const context = await built.browser.newContext({ locale: 'de-DE' })
  await keepFromIdling(context)
  const page = await openTab(context, built.address)
  // The page itself is asked: the address that the driver knows may be the one before.
  const speaks = (language: string) =>
    page.waitForFunction(search => location.search === search, `?lang=${language}`)
  await page.getByText('Рассчитать раскрой').waitFor()

  await openTab(context, `${built.address}?lang=es`)
  await speaks('es')
  await page.getByText('Calcular el corte').waitFor()

  // Leaves an entry without a language behind one with fr, then steps back onto it. The page has
  // to keep Spanish there and write it into the address again, while stepping forward has to bring
  // French.
  await page.evaluate(() => {
    history.replaceState(null, '', location.pathname)
    history.pushState(null, '', '?lang=fr')
    history.back()
  })
  await speaks('es')
  await page.evaluate(() => history.forward())
  await page.getByText('Calculer la découpe').waitFor()
})
