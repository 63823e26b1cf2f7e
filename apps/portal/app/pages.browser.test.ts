/*
 * Checks the portal's pages against a running site. One site is started for the whole file and
 * shared by the tests, while each browser test opens a page of its own. The first table fetches
 * the HTML without a browser and so sees what the server sends; the other tests watch what the
 * page does once its scripts run. Since much of that happens late, they poll for a state instead
 * of reading it once.
 */
import { accessibilityFaults } from '@marlox/testing'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { type PortalSite, startPortalSite } from '../testing/portal-site.ts'

let site: PortalSite

beforeAll(async () => {
  site = await startPortalSite()
})
afterAll(() => site.close())

// Each row holds a path, the expected status and the whole title. '/Vent' is there because
// capitals matter in a path. '/a/b/c' gets the layout's title, unlike '/nothing/work', which has
// one for the missing page.
test.each([
  ['/vent', 200, 'Marlox Vent — Вентиляция'],
  ['/walls', 200, 'Marlox Стены — проектирование стен'],
  ['/visualization', 200, 'Marlox Визуализация — Визуализация'],
  ['/vent/work', 200, 'Marlox Vent — проектирование'],
  ['/heat/work', 200, 'Marlox Heat — модуль в разработке'],
  ['/Vent', 404, 'Страница не найдена — Marlox'],
  ['/nothing/work', 404, 'Страница не найдена — Marlox'],
  ['/a/b/c', 404, 'Marlox — платформа полного цикла проектирования'],
  ['/access', 200, 'Настройка доступа — Marlox'],
  ['/news', 200, 'Новости проекта — Marlox'],
  ['/download', 200, 'Скачать Marlox'],
  ['/pricing', 200, 'Цены — Marlox'],
  ['/calculators/heat-loss', 200, 'Теплотехнический калькулятор — Marlox'],
  ['/calculators/cutting', 200, 'Калькулятор линейного раскроя — Marlox'],
])('%s answers %i with the title "%s"', async (path, status, title) => {
  const response = await fetch(site.origin + path)
  const html = await response.text()
  expect(response.status).toBe(status)
  // The g flag collects every title element, so a second one in the HTML fails the test just as a
  // wrong one does.
  expect(html.match(/<title>.*?<\/title>/g)).toEqual([`<title>${title}</title>`])
  // Work pages that exist must ask search engines not to list them, yet to follow their links.
  if (path.endsWith('/work') && status === 200) {
    expect(html).toContain('<meta name="robots" content="noindex, follow"/>')
  }
})

test.each(['/nothing', '/nothing/work', '/a/b/c'])('%s shows the not-found page', async path => {
  const page = await site.open(`${path}?lang=de`)
  expect(await page.locator('h1').innerText()).toBe('Страница не найдена')
  // The heading stays Russian while the header turns German, and that only once the browser has
  // taken up the language, hence the poll.
  await expect.poll(() => page.locator('.qvr-header').innerText()).toContain('Neuigkeiten')
  await page.getByRole('link', { name: 'На главную' }).click()
  await page.waitForURL('**/?lang=de')
  await page.locator('.qvr-orbit').waitFor()
})

test('an error in drawing leaves a sentence in the page’s language and a way back', async () => {
  const page = await site.open('/?lang=de')
  await page.locator('.qvr-orbit').waitFor()
  // Breaks map for the whole window, then changes the language in the address and announces it.
  // The redraw that follows calls map and throws, which brings up the failure page; that one does
  // without map.
  await page.evaluate(() => {
    Array.prototype.map = () => {
      throw new Error('planted')
    }
    history.replaceState(history.state, '', '?lang=fr')
    dispatchEvent(new PopStateEvent('popstate'))
  })
  // French and not German: the sentence follows the address as it stands after the change.
  await page.getByText('La page s’est arrêtée à cause d’une erreur.').waitFor()
  // Reloading gives the window a fresh Array.prototype, so the page can be drawn again.
  await page.getByRole('button', { name: 'Recharger la page' }).click()
  await page.locator('.qvr-orbit').waitFor()
})

test('a discipline page leads down its own story and on to the next discipline', async () => {
  const page = await site.open('/heat?lang=ru', { context: { viewport: { width: 700, height: 720 } } })
  const current = page.locator('.qvr-product-nav [aria-current=page]')
  // Gives the distance in pixels between the middle of the current link and the middle of the
  // window. In a window 700 wide, a link at 400 that is 100 wide has its middle at 450 and is 100
  // off. Less than 2 counts as centred, which leaves room for rounding.
  const offCentre = () =>
    current.evaluate(link => {
      const { left, width } = link.getBoundingClientRect()
      return Math.abs(left + width / 2 - innerWidth / 2)
    })
  expect(await current.innerText()).toBe('Отопление')
  await expect.poll(offCentre).toBeLessThan(2)
  // A narrower window moves the middle from 350 to 280, so the navigation has to centre its link
  // again.
  await page.setViewportSize({ width: 560, height: 720 })
  await expect.poll(offCentre).toBeLessThan(2)

  expect(
    await page.getByRole('link', { name: 'Теплотехнический калькулятор уже доступен' }).getAttribute('href'),
  ).toBe('/calculators/heat-loss')
  await page.getByRole('link', { name: 'Узнать о направлении' }).click()
  // The section need not reach the very top: within the upper 300 of the window's 720 pixels is
  // enough.
  await expect
    .poll(() => page.locator('#project-path').evaluate(section => section.getBoundingClientRect().top))
    .toBeLessThan(300)

  await page.getByRole('link', { name: 'Крыши' }).click()
  await expect.poll(() => page.title()).toBe('Marlox Roof — Крыши')
  // Moving on to another discipline makes another link the current one, and that one must be
  // centred too.
  await expect.poll(offCentre).toBeLessThan(2)
})

test('a price is explained by a click that does not close the explanation again', async () => {
  const page = await site.open('/pricing?lang=ru')
  const help = page.getByRole('button', { name: 'Что входит в AI-функции' })
  const explanation = page.getByText('Распознавание документов')
  await help.click()
  await explanation.waitFor()
  // The second click must leave the explanation open; the attribute is there only while it is, and
  // Escape is what closes it.
  await help.click()
  expect(await help.getAttribute('data-popup-open')).not.toBeNull()
  await page.keyboard.press('Escape')
  await explanation.waitFor({ state: 'detached' })
})

test('the download page offers no file, and knows when it stands in the program', async () => {
  const web = await site.open('/download?lang=ru')
  await web.getByText('Файлов для загрузки пока нет.').waitFor()
  expect(await web.locator('a[download]').count()).toBe(0)
  const program = await site.openInProgram('/download?lang=ru')
  await program.getByText('Вы уже работаете в настольной версии').waitFor()
})

// The rows are names of methods of the site, so the same steps run in the browser and in the
// program.
test.each(['open', 'openInProgram'] as const)(
  'the ways home from a Russian page keep the language: %s',
  async open => {
    for (const link of ['text=К платформе', '.qvr-footer .qvr-brand']) {
      const page = await site[open]('/news?lang=de')
      // Waits until the header is German, so that the click is made on a page that has taken up
      // the language.
      await page.getByRole('link', { name: 'Neuigkeiten' }).waitFor()
      await page.locator(link).click()
      await page.locator('.qvr-orbit').waitFor()
      await expect.poll(() => page.title()).toContain('Quenvar')
      expect(await page.evaluate(() => localStorage.getItem('quenvar-language'))).toBe('de')
      await page.close()
    }
  },
)

test.each(['/', '/news', '/download', '/pricing', '/access', '/vent', '/vent/work', '/nothing'])(
  '%s can be read and its controls have names',
  async path => {
    const page = await site.open(`${path}?lang=ru`, { context: { reducedMotion: 'reduce' } })
    expect(await accessibilityFaults(page)).toEqual([])
    await page.close()
  },
)

test('a calculator fills the window, only it scrolls, and all of it is printed', async () => {
  // Like a calculator whose tables grow with the window.
  const calculator =
    '<style>body { margin: 0; height: 1500px } @media (min-height: 880px) { body { height: 3000px } }</style><body>'
  // The route is set in prepare, before the page loads, so the frame gets the stand-alone document
  // above. The window is 960 high, more than 880, which makes that document 3000 high on screen.
  const page = await site.open('/calculators/heat-loss?lang=ru', {
    prepare: page =>
      page.route('**/calculators/heat-loss-app/index.html', route =>
        route.fulfill({ contentType: 'text/html', body: calculator }),
      ),
  })
  const frame = page.getByTitle('Marlox / Теплотехнический калькулятор')
  expect(await frame.boundingBox()).toEqual({ x: 0, y: 0, width: 1440, height: 960 })
  await frame
    .contentFrame()
    .locator('body')
    .hover({ position: { x: 300, y: 300 } })
  await page.mouse.wheel(0, 500)
  // The first of the frames is the page itself, the second the calculator. The wheel's 500 pixels
  // must all arrive in the second.
  await expect.poll(() => page.frames()[1]!.evaluate(() => scrollY)).toBe(500)
  expect(await page.evaluate(() => scrollY)).toBe(0)

  // Read as latin1, each byte of the PDF becomes one character and can be searched. The \b keeps
  // '/Type /Pages' from being counted. A sheet of A4 is about 1123 CSS pixels high, so a document
  // of 1500 takes two sheets and one of 3000 would take three.
  const paper = (await page.pdf({ format: 'A4' })).toString('latin1')
  expect(paper.match(/\/Type \/Page\b/g)).toHaveLength(2)
  // The size used for paper must not stay behind on the screen.
  expect(await frame.boundingBox()).toEqual({ x: 0, y: 0, width: 1440, height: 960 })
})

test('a calculator that starts before its page keeps the title that it gave', async () => {
  const calculator = `<script>parent.document.title = frameElement.title = 'Zuschnitt'; fetch('/named')</script>`
  // Settled when the calculator's request to /named is answered, which is after it has set the
  // title.
  const { promise: isNamed, resolve: named } = Promise.withResolvers<void>()
  const page = await site.open('/calculators/cutting?lang=de', {
    async prepare(page) {
      await page.route('**/cutting-app/index.html', route =>
        route.fulfill({ contentType: 'text/html', body: calculator }),
      )
      await page.route('**/named', route => route.fulfill().then(named))
      // Holds back the page's own scripts until then. This forces the order in question: the
      // calculator names the page first, and React takes over the document afterwards.
      await page.route('**/_next/**/*.js', route => isNamed.then(() => route.continue()))
    },
  })
  // Compares the list of title elements, so a second title beside the right one is a failure as
  // well.
  await expect.poll(() => page.locator('title').allTextContents()).toEqual(['Zuschnitt'])
})

test('from page to page the title is that of the page', async () => {
  const page = await site.open('/?lang=en')
  await expect.poll(() => page.title()).toContain('Quenvar')
  await page.getByRole('link', { name: 'News' }).click()
  await expect.poll(() => page.title()).toBe('Новости проекта — Marlox')
  await page.getByRole('link', { name: 'Направления Marlox' }).click()
  // The link leads to a section of the home page and carries the language chosen at the start,
  // though the news page itself is Russian.
  await page.waitForURL('**/?lang=en#directions')
  await expect.poll(() => page.title()).toContain('Quenvar')
  await page.goBack()
  await expect.poll(() => page.title()).toBe('Новости проекта — Marlox')
})
