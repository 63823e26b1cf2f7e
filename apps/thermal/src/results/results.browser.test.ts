/*
 * Drives the calculator in a real browser and compares what its results show with known
 * constructions. The tests share one page, opened once before them. Most load a construction
 * through the `c` parameter of the address, wait until the results are no longer busy, and only
 * then read or touch the page. Because the page is shared, a test that changes the window size or
 * intercepts requests puts that back before it ends, or the tests after it would run under its
 * conditions.
 */
import { accessibilityFaults, type ToolPage } from '@marlox/testing'
import { DRAFT_KEY, type EnvelopeInput } from '@marlox/thermal-core'
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { encodeShareCode } from '../link/encode-share-code.ts'
import { openCalculator } from '../testing/calculator-page.ts'
import { brokenWall, dryFrame, emptyWall, ventilatedFrame, wetFrame } from '../testing/constructions.ts'
import { startingWall } from '../testing/report-walls.ts'

let calculator: ToolPage
let page: Page

beforeAll(async () => {
  calculator = await openCalculator()
  page = calculator.page
})
// `calculator` is still undefined when opening it failed, and this hook runs even then.
afterAll(() => calculator?.close())

const panel = () => page.getByRole('region', { name: 'Результат расчёта' })
const drawing = () => page.getByRole('group', { name: /^Разрез конструкции/ })
const card = () => page.locator('.diagram-card')
const tab = (name: string) => page.getByRole('tab', { name })
/**
 * Handed to `evaluate`, so it runs inside the page: it can use browser globals, but nothing else
 * from this module.
 */
const isFocused = (element: Element) => element === document.activeElement

async function open(input: EnvelopeInput) {
  await calculator.open(`?c=${encodeShareCode(input)}`)
  await settled()
}

/**
 * Holds after a failed calculation too, so a test can wait with it and then read the alert.
 */
const settled = () => page.locator('.results[aria-busy=false]').waitFor()

/** Moves the pointer to a point of the drawing, in its own units. */
async function pointAt(x: number, y: number) {
  // The drawing is 800 by 342 units, whatever its size on the screen. In a box 1000 px wide, x =
  // 400 lands 500 px from its left edge.
  const box = (await drawing().boundingBox())!
  await page.mouse.move(box.x + (x * box.width) / 800, box.y + (y * box.height) / 342)
}

test('the section is read with the pointer and with the keys', async () => {
  await open(dryFrame)
  const distance = () => page.locator('.diagram-distance').textContent()
  await pointAt(400, 150)
  // The layers are drawn from x = 115 to x = 685. At 400 the pointer is (400 − 115) / 570 = 0.5 of
  // the way through 187 mm, and 93.5 is shown as 94.
  expect(await distance()).toBe('От внутренней поверхности: 94 мм')
  const readings = card().locator('dl > div')
  // The first number of a reading becomes `#`, so the test holds the labels, units and their order
  // but not the calculated values.
  expect((await readings.allTextContents()).map(text => text.replace(/[−+\d]+(,\d+)?/, '#'))).toEqual([
    'Температура в конструкции# °C',
    'Относительная влажность# %',
    'Расчётное давление p# Па',
    'Предельное давление E# Па',
  ])
  // One point each above, left of, right of and below the layers. The pointer goes back to the
  // middle before each, so that the card is there and its going away is due to the move.
  for (const [x, y] of [
    [400, 65],
    [110, 150],
    [690, 150],
    [400, 268],
  ] as const) {
    await pointAt(400, 150)
    await card().waitFor()
    await pointAt(x, y)
    await card().waitFor({ state: 'detached' })
  }

  // Takes the pointer off the drawing, so that the readings below come from the keys alone.
  await page.mouse.move(0, 0)
  await tab('Температура и влажность').focus()
  await page.keyboard.press('Tab')
  await page.keyboard.press('Tab')
  expect(await drawing().evaluate(isFocused)).toBe(true)
  const read: (string | null)[] = [await distance()]
  for (const key of ['Home', 'ArrowLeft', 'ArrowRight', 'End', 'ArrowRight']) {
    await page.keyboard.press(key)
    read.push(await distance())
  }
  // Focus starts at the middle. ArrowLeft at 0 and ArrowRight at 187 change nothing: the reading
  // stops at both surfaces.
  expect(read.map(text => text?.match(/\d+/)?.[0])).toEqual(['94', '0', '0', '2', '187', '187'])
  await page.keyboard.press('Escape')
  expect(await card().count()).toBe(0)
})

test('the section shows films without thickness, condensation and what lies outside a ventilated gap', async () => {
  await open(dryFrame)
  const film = page.locator('.diagram-membrane')
  // The film has no width of its own, so it is a line where the first 25 mm of boards end: 115 +
  // 25 / 187 × 570 ≈ 191.2.
  expect(Number(await film.getAttribute('x1'))).toBeCloseTo(115 + (25 / 187) * 570, 3)
  await open(wetFrame)
  expect(await page.locator('.diagram .diagram-condensation').count()).toBe(1)
  // These are the words of `moistureVerdict` for an annual assessment of 'risk'. Water on the
  // inner surface would come first there and give another detail.
  expect(
    await page
      .getByRole('button', { name: /^Внутри 55 %: конденсация есть\. Идёт влагонакопление\./ })
      .count(),
  ).toBe(1)
  await open(ventilatedFrame)
  // One unit short of the right end at 685, which puts the pointer in the outermost layer, the
  // cladding.
  await pointAt(684, 150)
  expect(await card().textContent()).toContain(
    'За вентзазором: тепловой и влажностный расчёт не выполняется.',
  )
  expect(await page.locator('.diagram-hover circle').count()).toBe(0)
})

test('in summer the outer surface’s temperature keeps clear of the humidity scale’s label', async () => {
  for (const outsideTemperatureC of [32, 38]) {
    await open({ ...dryFrame, outsideTemperatureC })
    const reading = (await page.locator('.diagram-surface.is-outside').boundingBox())!
    const label = (await page.locator('.diagram-saturation-label').boundingBox())!
    // Only heights are compared: one box must end before the other begins, and touching is
    // allowed. With a label from 100 to 112, a reading may start at 112 or end at 100.
    expect(reading.y >= label.y + label.height || label.y >= reading.y + reading.height).toBe(true)
  }
})

test('the smallest window shows the section with its legend, figures and report buttons, in letters of 11 px', async () => {
  const before = page.viewportSize()!
  await page.setViewportSize({ width: 1250, height: 720 })
  await open(dryFrame)
  for (const part of [
    drawing(),
    page.locator('.diagram-legend'),
    page.locator('.results-figures'),
    page.getByRole('button', { name: 'Отчёт PDF' }),
  ]) {
    const { y, height } = (await part.boundingBox())!
    expect(y + height).toBeLessThan(720)
  }
  // The computed font size is in the drawing's units; the matrix's `a` is the horizontal scale to
  // screen pixels. Letters of 12 units at a scale of 0.95 come to 11.4 px and pass, at 0.9 to 10.8
  // px and fail.
  const smallest = await drawing().evaluate((svg: SVGSVGElement) =>
    Math.min(
      ...[...svg.querySelectorAll('text')].map(
        text => Number.parseFloat(getComputedStyle(text).fontSize) * text.getScreenCTM()!.a,
      ),
    ),
  )
  expect(smallest).toBeGreaterThanOrEqual(11)
  await page.setViewportSize(before)
})

test.each([
  ['an empty construction', emptyWall],
  ['a construction with a fault', brokenWall],
])('%s shows no figures and says why', async (_, input) => {
  await open(input)
  // `textContent` joins neighbouring elements without a space, hence the two sentences run
  // together.
  expect(await drawing().textContent()).toContain('Влажностный разрез не рассчитанИсправьте ошибки расчёта')
  expect(await page.locator('.diagram-resistance').textContent()).toBe('R₀=—м²·К/Вт')
  expect(await page.locator('.results-figures b').allTextContents()).toEqual(['—', '—', '—'])
  expect(await page.locator('.calculation-notes p').first().isVisible()).toBe(true)
})

test('the parts of the section lead to their editors and explanations', async () => {
  await open(dryFrame)
  const marker = page.getByRole('button', { name: /^Пароизоляция типа B\. Слой 2\./ })
  await marker.hover()
  expect(await page.locator('.thermal-layers tr.is-highlighted').textContent()).toContain('Пароизоляция')
  await marker.click()
  // The dialog is cancelled, so the construction stays as it was for the steps below.
  await page
    .getByRole('dialog', { name: 'Сопротивление пару мембраны' })
    .getByRole('button', { name: 'Отмена' })
    .click()

  const scale = page.getByRole('button', { name: /^Шкала сопротивления\. R санитарное: 1,24 м²·К\/Вт\./ })
  await scale.focus()
  expect(await page.locator('.diagram-tooltip').textContent()).toContain('R базовое по СП: 2,93 м²·К/Вт')
  await page.keyboard.press('Escape')
  expect(await page.locator('.diagram-tooltip').count()).toBe(0)

  await page.getByRole('button', { name: /Открыть влажностный режим$/ }).click()
  const analysis = page.getByRole('region', { name: 'Что происходит внутри конструкции' })
  // Polled, because the focus may reach the panel only after the click has returned.
  await expect.poll(() => analysis.evaluate(isFocused)).toBe(true)
  expect(await tab('Влажностный режим').getAttribute('aria-selected')).toBe('true')
})

test('a page that still waits for its first result asks for no mending', async () => {
  const workers = '**/calculation-worker*'
  const answer = Promise.withResolvers<void>()
  await page.route(workers, async route => {
    // Holds back the worker's script until the test resolves `answer`, which keeps the page in its
    // first wait.
    await answer.promise
    await route.continue()
  })
  // Not the `open` of this module: that one waits for a settled result, which cannot come while
  // the script is held.
  await calculator.open()
  await page.getByText('Выполняется фоновый расчёт…').waitFor()
  const orders = page.getByText(/справьте ошибки расчёта/)
  expect(await orders.filter({ visible: true }).count()).toBe(0)
  // The orders are in the document but hidden. Without this count the check above would also pass
  // if the pattern matched nothing.
  expect(await orders.count()).toBeGreaterThan(0)
  answer.resolve()
  await settled()
  expect(await drawing().isVisible()).toBe(true)
  await page.unroute(workers)
})

test('old values stay until the new ones are there, and a failed calculation says so', async () => {
  const workers = '**/calculation-worker*'
  await open(dryFrame)
  const resistance = page.locator('.diagram-resistance-value')
  const thickness = page.getByRole('spinbutton', { name: /^Толщина: / }).first()
  const before = await resistance.textContent()
  // The worker takes the request and stays silent; the next edit ends it.
  const worker = page.workers().find(found => found.url().includes('calculation-worker'))!
  // The closing `0` is the value handed back. Without it the expression would yield the promise
  // itself, and `evaluate` would wait for a request that the test has not yet caused.
  await worker.evaluate('globalThis.asked = new Promise(resolve => (onmessage = () => resolve())); 0')
  await thickness.fill('250')
  await worker.evaluate('asked')
  await page.locator('.results[aria-busy=true]').waitFor()
  expect(await resistance.textContent()).toBe(before)
  // The results are already busy here, so `settled` cannot pass on the state before this edit.
  await thickness.fill('251')
  await settled()
  expect(await resistance.textContent()).not.toBe(before)

  await page.route(workers, route => route.abort())
  await open(dryFrame)
  const fault = panel().getByRole('alert')
  expect(await fault.textContent()).toBe('Не удалось запустить фоновый расчёт. Обновите страницу.')
  expect(await resistance.textContent()).toBe('—')
  // With the script reachable again, an edit is enough to recover; the page is not reloaded.
  await page.unroute(workers)
  await thickness.fill('26')
  await settled()
  expect(await fault.count()).toBe(0)
  expect(await resistance.textContent()).not.toBe('—')
})

test('the heat loss follows the area, and the kind of wood changes only the wood', async () => {
  await open(dryFrame)
  await tab('Теплопотери').click()
  const tiles = () => page.locator('.analysis-fuel .ui-tiles b').allTextContents()
  const loss = page.locator('.analysis-losses b').first()
  expect(await loss.textContent()).toBe('137')
  await page.getByRole('spinbutton', { name: 'Площадь ограждения' }).fill('1,5')
  await expect.poll(() => loss.textContent()).toBe('21')
  const [gas, lpg, coal, wood] = await tiles()
  await page.getByLabel('Порода дров').selectOption('oak')
  const oak = await tiles()
  // The first three tiles must stay the same to the letter, and the last must differ from its
  // earlier text.
  expect(oak).toEqual([gas, lpg, coal, expect.not.stringMatching(`^${wood}$`)])
})

test('the moisture of five years is read month by month', async () => {
  await open({ ...wetFrame, name: '' })
  await tab('Накопление влаги').click()
  const chart = page.getByRole('img', { name: /^Накопление влаги всей конструкции «Наружная стена»/ })
  await chart.focus()
  const month = page.locator('.history-tip > b')
  const read = [await month.textContent()]
  for (const key of ['ArrowLeft', 'ArrowRight', 'End', 'ArrowRight']) {
    await page.keyboard.press(key)
    read.push(await month.textContent())
  }
  // The start of the calculation is a position of its own before the first January. The keys stop
  // there and at the last December.
  expect(read).toEqual([
    'Начало Расчёта',
    'Начало Расчёта',
    'Январь · 1-й Год',
    'Декабрь · 5-й Год',
    'Декабрь · 5-й Год',
  ])
})

test('a climate of one’s own starts from the design values and is filled month by month', async () => {
  await open({ ...dryFrame, climate: { ...dryFrame.climate, latitude: 55.75, longitude: 37.6 } })
  await page.getByRole('button', { name: 'Параметры климата' }).click()
  const dialog = page.getByRole('dialog', { name: 'Климатические параметры' })
  expect(await dialog.textContent()).toContain('Точка населённого пункта: 55.750°, 37.600°.')
  await dialog.getByRole('button', { name: 'Ввести собственный климат' }).click()
  expect(await dialog.textContent()).not.toContain('Точка населённого пункта')
  expect(await dialog.getByLabel('Название населённого пункта').inputValue()).toBe('Свой населённый пункт')
  await dialog.getByText('Помесячные данные для расчёта влаги').click()
  await dialog.getByRole('spinbutton', { name: 'Янв, температура' }).fill('-7,5')
  await dialog.getByRole('button', { name: 'Готово' }).click()
  // The function runs in the page and cannot see the import, so the key is passed as an argument.
  const draft = await page.evaluate(key => JSON.parse(localStorage.getItem(key)!), DRAFT_KEY)
  expect(draft).toMatchObject({
    outsideTemperatureC: dryFrame.outsideTemperatureC,
    climate: {
      manual: true,
      coldFiveDayC: dryFrame.climate.coldFiveDayC,
      monthlyMeanTemperatureC: [-7.5, ...Array(11).fill({ $thermalNumber: 'empty' })],
    },
  })
  // `toMatchObject` ignores additional properties, so the missing `id` needs its own check.
  expect(draft.climate).not.toHaveProperty('id')
  await page.getByRole('button', { name: 'Методика расчёта' }).click()
  expect(await page.getByRole('dialog').textContent()).toContain(
    'Пользовательские климатические данные: холодная пятидневка',
  )
})

test('a refused value marks its own field and says why, and raises no other notes', async () => {
  await open(startingWall)
  const reasonOf = (field: Element) => [field.ariaInvalid, field.ariaDescribedByElements?.[0]?.textContent]
  for (const [name, typed, sound, reason] of [
    ['Толщина: Газобетон D500', '-50', '300', 'Толщина должна быть больше 0.'],
    ['λB: Газобетон D500', '0', '0,16', 'Укажите λ больше 0.'],
    ['Влажность внутри', '150', '40', 'Влажность — от 1 до 100 %.'],
    ['Температура снаружи', '-230', '-23', 'Укажите от −90 до 60 °C.'],
  ] as const) {
    const field = page.getByRole('spinbutton', { name })
    await field.fill(typed)
    await settled()
    expect(await field.evaluate(reasonOf)).toEqual(['true', reason])
    expect([
      await page.locator('[aria-invalid]').count(),
      await page.locator('.calculation-notes p').count(),
    ]).toEqual([1, 1])
    // Mends the field before the next row, so that the counts of one mark and one note hold for a
    // single fault.
    await field.fill(sound)
  }
  const permeability = page.getByRole('spinbutton', { name: 'Паропроницаемость μ: Газобетон D500' })
  await permeability.fill('-1')
  // Zero is allowed for μ, unlike λ, so the refused value here is a negative one.
  expect(await permeability.evaluate(reasonOf)).toEqual(['true', 'Укажите μ не меньше 0.'])
})

test('λ and μ behind a ventilated gap are a dash that says why, and can still be edited', async () => {
  await open(ventilatedFrame)
  const conductivity = page.getByRole('spinbutton', { name: /^λB: / }).last()
  // The dash is only the placeholder and the value is empty; focus brings the stored 0,15 back for
  // editing.
  expect(
    await conductivity.evaluate((field: HTMLInputElement) => [
      field.value,
      field.placeholder,
      field.closest('span')!.title,
    ]),
  ).toEqual(['', '—', expect.stringContaining('За вентзазором')])
  await conductivity.focus()
  expect(await conductivity.inputValue()).toBe('0,15')
})

// The openers are functions because this table is built before `beforeAll` has set `page`.
test.each([
  ['a fault', brokenWall, () => tab('Теплозащита')],
  ['its moisture', wetFrame, () => tab('Влажностный режим')],
  ['the catalogue', wetFrame, () => page.getByRole('button', { name: 'Добавить слой' })],
])('the page with %s has a heading, can be read and has its names', async (_, input, opener) => {
  await open(input)
  expect(await page.getByRole('heading', { level: 1 }).count()).toBe(1)
  await opener().click()
  expect(await accessibilityFaults(page)).toEqual([])
})
