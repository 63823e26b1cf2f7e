import { afterAll, beforeAll, expect, test } from 'vitest'
import { type PortalSite, startPortalSite } from '../testing/portal-site.ts'

let site: PortalSite

beforeAll(async () => {
  site = await startPortalSite()
})
afterAll(() => site.close())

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
  expect(html.match(/<title>.*?<\/title>/g)).toEqual([`<title>${title}</title>`])
  if (path.endsWith('/work') && status === 200) {
    expect(html).toContain('<meta name="robots" content="noindex, follow"/>')
  }
})

test.each(['/nothing', '/nothing/work', '/a/b/c'])('%s shows the not-found page', async path => {
  const page = await site.open(`${path}?lang=de`)
  expect(await page.locator('h1').innerText()).toBe('Страница не найдена')
  await expect.poll(() => page.locator('.qvr-header').innerText()).toContain('Neuigkeiten')
  await page.getByRole('link', { name: 'На главную' }).click()
  await page.waitForURL('**/?lang=de')
  await page.locator('.qvr-orbit').waitFor()
})

test('a discipline page leads down its own story and on to the next discipline', async () => {
  const page = await site.open('/heat?lang=ru', { context: { viewport: { width: 700, height: 720 } } })
  const current = page.locator('.qvr-product-nav [aria-current=page]')
  const offCentre = () =>
    current.evaluate(link => {
      const { left, width } = link.getBoundingClientRect()
      return Math.abs(left + width / 2 - innerWidth / 2)
    })
  expect(await current.innerText()).toBe('Отопление')
  await expect.poll(offCentre).toBeLessThan(2)
  await page.setViewportSize({ width: 560, height: 720 })
  await expect.poll(offCentre).toBeLessThan(2)

  expect(
    await page.getByRole('link', { name: 'Теплотехнический калькулятор уже доступен' }).getAttribute('href'),
  ).toBe('/calculators/heat-loss')
  await page.getByRole('link', { name: 'Узнать о направлении' }).click()
  await expect
    .poll(() => page.locator('#project-path').evaluate(section => section.getBoundingClientRect().top))
    .toBeLessThan(300)

  await page.getByRole('link', { name: 'Крыши' }).click()
  await expect.poll(() => page.title()).toBe('Marlox Roof — Крыши')
  await expect.poll(offCentre).toBeLessThan(2)
})

test('a price is explained by a click that does not close the explanation again', async () => {
  const page = await site.open('/pricing?lang=ru')
  const help = page.getByRole('button', { name: 'Что входит в AI-функции' })
  const explanation = page.getByText('Распознавание документов')
  await help.click()
  await explanation.waitFor()
  await help.click()
  await page.waitForTimeout(300)
  expect(await explanation.isVisible()).toBe(true)
  await page.keyboard.press('Escape')
  await explanation.waitFor({ state: 'detached' })
})

test('the program, which lacks its own installer, says where it is', async () => {
  const page = await site.openInProgram('/download?lang=ru')
  let started = false
  page.on('download', () => {
    started = true
  })
  await page.getByRole('link', { name: /Скачать EXE/ }).click()
  await page.getByText('Здесь программа уже установлена.').waitFor()
  expect(started).toBe(false)
})

test('a calculator fills the window, only it scrolls, and all of it is printed', async () => {
  const page = await site.open('/calculators/heat-loss?lang=ru', {
    prepare: page =>
      page.route('**/calculators/heat-loss-app/index.html', route =>
        route.fulfill({ contentType: 'text/html', body: '<body style="margin:0;height:3000px">' }),
      ),
  })
  const frame = page.getByTitle('Marlox / Теплотехнический калькулятор')
  expect(await frame.boundingBox()).toEqual({ x: 0, y: 0, width: 1440, height: 960 })
  await page.mouse.move(300, 300)
  await page.mouse.wheel(0, 500)
  await expect.poll(() => page.frames()[1]!.evaluate(() => scrollY)).toBe(500)
  expect(await page.evaluate(() => scrollY)).toBe(0)

  const paper = (await page.pdf({ format: 'A4' })).toString('latin1')
  expect(paper.match(/\/Type \/Page\b/g)).toHaveLength(2)
  expect(await frame.boundingBox()).toEqual({ x: 0, y: 0, width: 1440, height: 960 })
})

test('from page to page the title is that of the page', async () => {
  const page = await site.open('/?lang=en')
  await expect.poll(() => page.title()).toContain('Quenvar')
  await page.getByRole('link', { name: 'News' }).click()
  await expect.poll(() => page.title()).toBe('Новости проекта — Marlox')
  await page.getByRole('link', { name: 'Направления Marlox' }).click()
  await page.waitForURL('**/?lang=ru#directions')
  await expect.poll(() => page.title()).toBe('Marlox — полный цикл проектирования')
  await page.goBack()
  await expect.poll(() => page.title()).toBe('Новости проекта — Marlox')
})
