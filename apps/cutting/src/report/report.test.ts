/*
 * Renders whole reports from small calculated orders and reads the finished PDFs back as text, so
 * that the tests judge what stands on the pages. `render` goes the full way through
 * `renderReportParts`, with an optional page limit that forces a report into several parts;
 * `blocksOf` stops at the blocks, before any PDF exists. Many expectations lean on the order of
 * text on a page, where the footer comes last and ends with the page number.
 */
import { readFile } from 'node:fs/promises'
import { pdfPageTexts, readPdf } from '@marlox/testing/pdf'
import { afterEach, describe, expect, test, vi } from 'vitest'
import { switchLanguage } from '../language/switch-language.ts'
import type { CuttingOrder } from '../model/order.ts'
import {
  calculatedOrder,
  HOUSE_PARTS,
  HOUSE_STOCKS,
  partsForBoards,
} from '../results/testing/sample-results.ts'
import type { PdfExportProgress } from './export-messages.ts'
import { DEFAULT_REPORT_OPTIONS, type ReportOptions } from './report-options.ts'
import { renderReportParts } from './report-parts.ts'
import { reportSource } from './report-source.ts'
import { fitBoardTitle } from './report-table.ts'
import { unzip } from './testing/unzip.ts'

// Whatever the renderer fetches by URL is read from disk here, so no server is needed.
vi.stubGlobal('fetch', async (address: URL) => new Response(await readFile(address)))
// The language is shared by the whole module, so the German test would otherwise change the texts
// that later tests expect.
afterEach(() => switchLanguage('ru'))

const FULL: ReportOptions = { ...DEFAULT_REPORT_OPTIONS, schemeMode: 'full' }

/**
 * `parts` keeps the page texts of each PDF apart, while `pages` joins them in order, as if the
 * report had never been divided.
 */
async function render(order: CuttingOrder, options = DEFAULT_REPORT_OPTIONS, pageLimit?: number) {
  const progress: PdfExportProgress[] = []
  const bundle = await renderReportParts(
    order,
    order.input.materials,
    options,
    step => progress.push(step),
    pageLimit,
  )
  const parts = await Promise.all(bundle.parts.map(async part => pdfPageTexts(await part.blob.bytes())))
  return { bundle, progress, parts, pages: parts.flat() }
}

const blocksOf = (order: CuttingOrder, options = DEFAULT_REPORT_OPTIONS) => [
  ...reportSource(order, order.input.materials, options).blocks,
]

test('a German report tells the whole order', async () => {
  const order = {
    ...calculatedOrder(HOUSE_STOCKS, HOUSE_PARTS),
    name: 'Haus 5/7: "A"',
    updatedAt: '2026-03-04T12:00:00.000Z',
  }
  await switchLanguage('de')
  const { bundle, pages, progress } = await render(order)
  // Two equal names mean a single part that lends its name to the bundle. The characters / : and "
  // each become a hyphen, and the last one meets the hyphen of the suffix.
  expect([bundle.name, ...bundle.parts.map(part => part.name)]).toEqual(
    Array(2).fill('Haus 5-7- -A--zuschnitt.pdf'),
  )
  expect(pages).toHaveLength(2)
  // The marks can be checked by hand: two parts of 1800 with 4 between them end at 3604, and 4000
  // − 3604 − 4 leaves 392.
  for (const text of [
    'Haus 5/7: "A" Holzzuschnitt · kompakte Schnittpläne · mit Anreißmaßen',
    'Брус <100> & "Ко" 2 3 67,5% 2,59 lfm',
    'Nicht untergebracht: Прогон · 4.500 mm — 2 Stk.',
    'Bester gefundener Plan: 14 Bretter, Minimum nicht nachgewiesen · für die zugeordneten Teile',
    'Опора <А&"Б"> · 1.800 Опора <А&"Б"> · 1.800 392 0 1800 3604 4000 1×',
    'Standard Teil · 600',
    'Quenvar / Linearer Zuschnitt 4.3.2026 Haus 5/7: "A" 1',
  ]) {
    expect(pages[0]).toContain(text)
  }
  expect(pages[1]).toMatch(
    /^Stückliste .* Прогон \/ Брус <100> & "Ко" 4.500 2 0 Teil \/ Standard 600 5 5 Materialverbrauch/,
  )
  expect(pages[1]).toMatch(/Standard 2.000 2 Nutzbare Reste .* Standard 794 1 /)
  expect(progress.some(step => step.large)).toBe(false)
})

test('a long report comes in parts that lose no board and number their pages on', async () => {
  const { bundle, parts, pages, progress } = await render(
    calculatedOrder('6000;0;Доска', partsForBoards(200)),
    FULL,
    3,
  )
  expect(bundle.name).toBe('Линейный раскрой-раскрой.zip')
  expect(parts.length).toBeGreaterThan(2)
  expect(bundle.parts.map(part => part.pages)).toEqual(parts.map(part => part.length))
  expect(Math.max(...parts.map(part => part.length))).toBe(3)
  // The last word of a page is its number, which has to run on from part to part instead of
  // starting again at 1.
  expect(pages.map(page => Number(page.split(' ').at(-1)))).toEqual(pages.map((_, index) => index + 1))
  expect(bundle.parts[1]).toMatchObject({
    firstPage: parts[0]!.length + 1,
    name: 'Линейный раскрой-раскрой-002.pdf',
  })
  // Each page with a drawing must also name the material, even where the heading of the section
  // stands on an earlier page.
  const drawings = pages.filter(page => page.includes('Стойка · '))
  expect(drawings.filter(page => !page.includes('Доска'))).toEqual([])
  // In full mode each physical board has its own drawing, so 200 matches prove that none was lost
  // or doubled where the parts meet. The second part ends at 1150 + 3 + 1150 = 2303.
  expect(pages.join(' ').match(/ 0 1150 2303 /g)).toHaveLength(200)
  expect(progress.slice(1).every(step => step.large)).toBe(true)
  expect(progress.at(-1)).toEqual({ pages: pages.length, parts: parts.length, large: true })

  const files = await unzip(await bundle.blob.bytes())
  expect(files.map(file => file.name)).toEqual(bundle.parts.map(part => part.name))
  expect(await pdfPageTexts(files[1]!.bytes)).toEqual(parts[1])
})

test('a part that begins with the list of parts has no empty first page', async () => {
  // With a limit of one page each page is a part of its own, so the list of parts has to open one
  // of them; a blank page before it would be that part's first text instead.
  const { parts } = await render(calculatedOrder('6000;0', '1000;1'), FULL, 1)
  expect(parts.map(([first]) => first)).toContainEqual(expect.stringMatching(/^Спецификация деталей/))
})

test('a report whose last table fills its page has no empty page after it', async () => {
  const lines = (fields: string) =>
    Array.from({ length: 7 }, (_, index) => `${fields};Сорт${index}`).join('\n')
  const { pages } = await render(calculatedOrder(lines('6000;0'), lines('2000;1')))
  expect(pages.at(-1)).toContain('Пригодные остатки')
})

test('no heading is left at the foot of a page', async () => {
  // The counts come in neighbouring runs, such as 12, 13 and 14, to move the page break past a
  // heading one section at a time. A heading directly before the first word of the footer is the
  // last thing on its page.
  const names = Array.from({ length: 45 }, (_, index) => `Сорт${index}`)
  const lines = (fields: string, count: number) =>
    names
      .slice(0, count)
      .map(name => `${fields};${name}`)
      .join('\n')
  for (const count of [12, 13, 14, 27, 28, 29, 45]) {
    const { pages } = await render(calculatedOrder(lines('6000;0', count), lines('1000;1', count)))
    for (const page of pages)
      expect(page).not.toMatch(
        /(Сорт\d+|Схемы раскроя|Расход заготовок|Пригодные остатки|Количество) Quenvar/,
      )
  }
})

test('neither a part nor the page before a tall drawing ends with a heading', async () => {
  const lines = (fields: string) =>
    Array.from({ length: 40 }, (_, index) => `${fields};Сорт${index}`).join('\n')
  const cut = await render(calculatedOrder(lines('6000;0'), lines('1000;1')), FULL, 3)
  // 1800 short parts on one board give a list of marks far longer than the few lines that fit
  // under a heading, which makes the drawing a tall one.
  const tall = await render(calculatedOrder('100000;0;Нить;0,5', '40;1000;Нить\n30;800;Нить'), {
    ...FULL,
    textView: true,
  })
  expect(cut.parts.length).toBeGreaterThan(2)
  for (const page of [...cut.pages, ...tall.pages])
    expect(page).not.toMatch(
      /(Сорт\d+|Нить|Схемы раскроя|Спецификация деталей|Расход заготовок|Пригодные остатки) Quenvar/,
    )
})

test('a diameter is printed with a sign that the face has', async () => {
  const order = calculatedOrder('6000;0;Труба ⌀25', '2000;1;Труба ⌀25;Ось ∅25\n7000;1;Труба ⌀25;Вал ⌀25')
  const { pages } = await render({ ...order, name: 'Рама ⌀25', updatedAt: '2026-03-04T12:00:00.000Z' })
  // The pattern takes any character before 25, so a sign left unconverted would show up in the
  // set. The fixed date keeps a 25 of the calendar out of the text.
  expect(new Set(pages.join(' ').match(/.25/g))).toEqual(new Set(['Ø25']))
})

test('a count of five digits stays inside its drawing, and the list counts the parts of all its boards', async () => {
  // Only one part of 5000 fits a board of 6000, so 12 lines of 1000 give 12000 equal boards and
  // one drawing marked 12000×. The left edge it must not cross is the page margin, 10 mm or 28.346
  // points.
  const order = calculatedOrder('6000;0', Array(12).fill('5000;1000').join('\n'))
  const { bundle, pages } = await render(order)
  const [page] = await readPdf(await bundle.blob.bytes())
  expect(page!.texts.find(({ text }) => text === '12000×')!.left).toBeGreaterThanOrEqual(28.346)
  expect(pages[1]!.match(/5.000 1000 1000/g)).toHaveLength(12)
})

// The first order is both without boards and out of date, which fixes the precedence: the missing
// calculation is reported first. The long name is one element that cannot be divided to fit a
// single page.
test.each([
  ['Сначала выполните расчёт.', { boards: [], dirty: true }],
  ['Исходные данные изменились. Перед экспортом пересчитайте заказ.', { dirty: true }],
  [
    'Один элемент отчёта превышает предел страниц. Сократите слишком длинное описание.',
    { name: 'очень '.repeat(400) },
  ],
])('refuses with %j', async (message, fields) => {
  await expect(render({ ...calculatedOrder('6000;0', '1000;1'), ...fields }, FULL, 1)).rejects.toThrow(
    message,
  )
})

// The sizes include the repeated header: 50 rows make one table of 51, and the 51st row opens a
// second table of 2. Exactly 50 rows must not leave a table with a header alone.
test.each([
  [50, [51]],
  [51, [51, 2]],
])('a list of %i parts goes in tables of %j rows', (rows, sizes) => {
  const blocks = blocksOf(calculatedOrder('6000;0', Array(rows).fill('5900;1').join('\n')))
  const tables = blocks.flatMap(block => block.table ?? [])
  // Drops the tables before and after the list of parts.
  expect(tables.slice(1, -1).map(table => table.body.length)).toEqual(sizes)
  expect(blocks.at(-1)).toMatchObject({ text: 'Пригодных остатков нет.' })
})

test('a list of marks that is longer than a page goes on in a second drawing', async () => {
  const order = calculatedOrder('100000;0;Нить;0,5', '40;1000;Нить\n30;800;Нить')
  const { pages } = await render(order, { ...DEFAULT_REPORT_OPTIONS, textView: true })
  const text = pages.join(' ')
  expect(pages.filter(page => page.startsWith('Продолжение схемы'))).toHaveLength(1)
  expect(text.match(/\d×/g)).toEqual(['1×'])
  // The cut is 0.5 wide, so the second mark is 40 + 0.5 + 40 = 80.5 and the last is 1000 × 40.5 +
  // 800 × 30.5 − 0.5 = 64899.5. The count 1× stands only on the first drawing.
  expect(text).toMatch(/ 0 — 40 — 80,5 — .* 64899,5 /)
})

describe('the name of a part keeps to one line', () => {
  test.each([
    [' Стойка \n угловая', 'Доска', /^Стойка угловая \/ Доска$/, false],
    ['', 'Доска', /^Доска$/, false],
    ['🪚'.repeat(99), 'Доска', /^(🪚)+… \/ Доска$/u, false],
    ['Стойка', 'Доска'.repeat(20), /^(Доска){20}$/, true],
  ])('%#', (label, material, text, shrunk) => {
    // The cases are collapsed white space, an empty label, a label cut between whole characters,
    // and a material so wide that the label goes and the type shrinks.
    const cell = fitBoardTitle(label, material, 288.337)
    expect(cell.text).toMatch(text)
    expect(cell.fontSize! < 10).toBe(shrunk)
  })

  test('and fills its cell as the writer sets it', async () => {
    // The label is full of pairs such as AV and of ffi, which kerning and ligatures would draw
    // narrower than the sum of advances that the fitting uses.
    const order = calculatedOrder('6000;0;Доска', `1000;1;Доска;${'AVATAR office '.repeat(9)}`)
    const [, page] = await readPdf(await (await render(order)).bundle.blob.bytes())
    const cellEnd = 28.346 + 0.45 + 4 + 3 + 288.337
    const { right } = page!.texts.find(({ text }) => text.endsWith('Доска'))!
    // A positive gap means the title stays in its cell, whose text ends at 324.133 points; a gap
    // below 7 means the label was not shortened more than needed.
    expect(cellEnd - right).toBeGreaterThan(0)
    expect(cellEnd - right).toBeLessThan(7)
  })
})
