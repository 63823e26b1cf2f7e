/*
 * Drives the gallery in a real browser, from its cover and thumbnails through the dialog to the
 * image and PDF viewers. One page is opened for the whole run and reloaded before each test with a
 * list of five files in the query string. Requests for those files are answered from memory,
 * including ones that are meant to fail.
 */
import { openServedPage, type ServedPage } from '@marlox/testing'
import { pdfDocument } from '@marlox/testing/pdf'
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import type { StageMaterial } from '../../content/disciplines.ts'

/**
 * The order matters: the tests expect "Вид" as 2 of 5 and "План" before it. The last three entries
 * are the ones that cannot be shown: a protected PDF, a damaged one and a missing image.
 */
const files: StageMaterial[] = [
  { id: 'plan', title: 'План', src: '/files/plan.pdf', kind: 'pdf', caption: 'План первого этажа' },
  { id: 'view', title: 'Вид', src: '/files/view.svg', kind: 'image' },
  { id: 'closed', title: 'Закрытый', src: '/files/closed.pdf', kind: 'pdf' },
  { id: 'broken', title: 'Повреждённый', src: '/files/broken.pdf', kind: 'pdf' },
  { id: 'lost', title: 'Потерянный', src: '/files/lost.svg', kind: 'image' },
]

/**
 * Answers by request path. The file lost.svg is left out on purpose, so the route replies 404;
 * broken.pdf is served as a PDF although its body is plain text.
 */
const bodies: Record<string, { contentType: string; body: string | Buffer }> = {
  '/files/plan.pdf': { contentType: 'application/pdf', body: pdfDocument(3) },
  '/files/closed.pdf': { contentType: 'application/pdf', body: pdfDocument(1, true) },
  '/files/broken.pdf': { contentType: 'application/pdf', body: 'no document' },
  '/files/view.svg': {
    contentType: 'image/svg+xml',
    body: '<svg xmlns="http://www.w3.org/2000/svg" width="800" height="600"><rect width="800" height="600"/></svg>',
  },
}

let served: ServedPage
let page: Page

beforeAll(async () => {
  served = await openServedPage('apps/portal/testing/gallery')
  page = served.page
  // Registered before the first navigation, so the gallery's very first preview request is already
  // intercepted.
  await page.route('**/files/*', route => {
    const file = bodies[new URL(route.request().url()).pathname]
    return route.fulfill(file ?? { status: 404 })
  })
})
afterAll(() => served.close())

beforeEach(async () => {
  // A fresh load clears the React state, so an open dialog, a zoom or a chosen file does not carry
  // over from the test before.
  await page.goto(`${served.address}?materials=${encodeURIComponent(JSON.stringify(files))}`)
})

const dialog = () => page.getByRole('dialog', { name: 'Рабочая документация' })
const button = (name: string) => dialog().getByRole('button', { name, exact: true })
/**
 * The search is limited to the strip because the cover bears the same label as the thumbnail of
 * its file. Across the whole page "Открыть: План" would match two buttons, and Playwright refuses
 * to click an ambiguous match.
 */
const open = (title: string) =>
  page
    .getByRole('group', { name: 'Материалы: Рабочая документация' })
    .getByRole('button', { name: `Открыть: ${title}` })
    .click()

test('without files the gallery says what is being prepared', async () => {
  // Loads the page again without the query that beforeEach supplied, which leaves the gallery with
  // no files.
  await page.goto(served.address)
  expect(await page.locator('.qvr-material-empty-output').innerText()).toMatch(
    /Материалы примера\s+готовятся\s+ЧЕРТЕЖИ И ОТЧЁТЫ/,
  )
})

test('the viewer steps through the files, and the cover keeps the last one', async () => {
  await open('Вид')
  await dialog().getByText('2 из 5').waitFor()
  const picture = dialog().getByRole('img', { name: 'Вид' })
  // The loading note of the image is a status element too, so the count is polled instead of read
  // once.
  await expect.poll(() => dialog().getByRole('status').count()).toBe(1)
  const width = (await picture.boundingBox())!.width
  // Click waits for an enabled button, so the loop also proves that the upper limit is not reached
  // before the eighth step. Starting at 100%, it ends at three times the width.
  for (let step = 0; step < 8; step++) await button('Увеличить').click()
  expect(await button('Увеличить').isDisabled()).toBe(true)
  expect((await picture.boundingBox())!.width).toBeCloseTo(3 * width, 0)
  await button('Вписать по ширине').click()
  await button('Уменьшить').click()
  await button('Уменьшить').click()
  expect([await button('Уменьшить').isDisabled(), await dialog().getByText('50%').isVisible()]).toEqual([
    true,
    true,
  ])

  // The zoom stood at 50% before this step. Seeing 100% afterwards shows that the viewer starts
  // afresh for another file.
  await button('Предыдущий файл').click()
  await dialog().getByText('1 из 5').waitFor()
  await dialog().getByText('100%').waitFor()
  expect(await button('Предыдущий файл').isDisabled()).toBe(true)
  await dialog().getByText('План первого этажа').waitFor()
  await button('Закрыть просмотр').click()
  await dialog().waitFor({ state: 'detached' })
  expect(await page.locator('.qvr-gallery-cover').innerText()).toContain('План')
})

test('a PDF is shown page by page, as wide as the window allows', async () => {
  await open('План')
  const canvas = dialog().getByRole('img', { name: 'План, страница 1' })
  await canvas.waitFor()
  const area = dialog().getByRole('region', { name: 'PDF, страница 1, область прокрутки' })
  // The 40 matches AREA_PADDING in the PDF viewer, and the two must change together.
  const space = await area.evaluate(element => element.clientWidth - 40)
  await expect.poll(async () => (await canvas.boundingBox())?.width).toBeCloseTo(space, 0)
  // Reads the red channel of one pixel, where 0 means no red, as in black. The position is a share
  // of the canvas's own pixel size, which can differ from its size on screen.
  const darkness = await canvas.evaluate((element: HTMLCanvasElement) => {
    const { width, height } = element
    return element.getContext('2d')!.getImageData(width * 0.3, height * 0.75, 1, 1).data[0]
  })
  expect(darkness).toBe(0)

  // Entries are clamped to the three pages and fractions cut off. The last two rows rely on the
  // row before them: an entry that is no number leaves page 2 in place.
  const field = dialog().getByRole('spinbutton', { name: 'Номер страницы PDF' })
  for (const [entered, shown] of [
    ['0', '1'],
    ['99', '3'],
    ['2.7', '2'],
    ['', '2'],
    ['x', '2'],
  ] as const) {
    await field.fill(entered)
    await field.press('Enter')
    expect(await field.inputValue(), entered).toBe(shown)
  }
  // Enter is not pressed, so the click has to commit the 1 by taking the focus away. If page 2
  // stayed current, the first click would reach page 3 and the second would wait on a disabled
  // button.
  await field.fill('1')
  await button('Следующая страница PDF').click()
  await button('Следующая страница PDF').click()
  await dialog().getByRole('img', { name: 'План, страница 3' }).waitFor()
  expect([
    await button('Следующая страница PDF').isDisabled(),
    await dialog().getByRole('alert').count(),
  ]).toEqual([true, 0])
})

// The first two messages come from the PDF viewer and the third from the image viewer.
test.each([
  ['Закрытый', 'Этот PDF защищён паролем. Откройте оригинал для просмотра.'],
  ['Повреждённый', 'Не удалось открыть PDF. Попробуйте открыть оригинал или скачать файл.'],
  ['Потерянный', 'Не удалось открыть изображение. Попробуйте открыть оригинал.'],
])('a file that cannot be shown says why: %s', async (title, message) => {
  await open(title)
  // Reading the texts does not wait by itself, so the alert must be there first. Comparing the
  // whole list then proves that a single alert is shown.
  await dialog().getByRole('alert').waitFor()
  expect(await dialog().getByRole('alert').allInnerTexts()).toEqual([message])
  // The link to the original has to stay usable when the file cannot be shown, since the messages
  // send the reader there.
  const original = dialog().getByRole('link', { name: 'Оригинал' })
  expect([await original.getAttribute('rel'), await original.getAttribute('target')]).toEqual([
    'noopener noreferrer',
    '_blank',
  ])
})
