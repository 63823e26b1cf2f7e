/*
 * Drives the built cutting page in a real browser through the life of a calculation: the quick
 * layout, the search in a worker, pausing, the offer of a better layout and its acceptance or
 * refusal. Each test gets a fresh page from one shared server, so nothing stored carries over from
 * one test to the next. `holdReplies` freezes the page at a chosen worker reply until the returned
 * function releases it, which makes short-lived states observable. The last test starts a browser
 * of its own.
 */
import { accessibilityFaults, type BuiltPage, launchBrowser, serveBuiltPage } from '@marlox/testing'
import type { Page } from 'playwright-core'
import { afterAll, afterEach, beforeAll, beforeEach, expect, test } from 'vitest'
import {
  becomeIdle,
  button,
  column,
  diagrams,
  dialog,
  editable,
  enterOrder,
  field,
  IMPROVABLE_PARTS,
  LONG_SEARCH_PARTS,
  openCalculator,
  saveAs,
  storedState,
  tab,
} from '../../testing/cutting-page.ts'
import { allowFaults, holdReplies, prolongSearches, setDiskFull } from '../../testing/page-faults.ts'

let built: BuiltPage
let page: Page

beforeAll(async () => {
  built = await serveBuiltPage('apps/cutting')
})
// `built` stays unset when serving fails, and the optional call then avoids a second error that
// would hide the first.
afterAll(() => built?.close())
beforeEach(async () => {
  page = await openCalculator(built, async context => {
    await allowFaults(context)
    // An init script runs before the page's own scripts on every navigation, so the value is there
    // again after each reload.
    await context.addInitScript('globalThis.marloxDesktopOrigin = location.origin')
  })
})
afterEach(() => page.context().close())

const calculate = () => button(page, 'Рассчитать раскрой').click()
const boardsUsed = () => page.getByLabel('Краткая сводка раскроя').locator('tbody td').first().textContent()
/**
 * Passed as text because the function is a global of the page, not of this module. It answers
 * false while a calculation is running or paused.
 */
const mayRestart = () => page.evaluate('marloxSaveBeforeRestart()')

test('the quick layout shows during the search; a better one is offered, and written only when it is applied', async () => {
  await enterOrder(page, '6000 0', IMPROVABLE_PARTS)
  // With `completed` held back, the page stays in the state where the quick layout is written and
  // the search is still open.
  const release = await holdReplies(page, 'completed')
  await calculate()
  await expect.poll(boardsUsed).toBe('6')
  expect([await field(page, 'Длина детали 1').isDisabled(), await mayRestart()]).toEqual([true, false])
  // The first diagram has to begin within the top 900 pixels.
  expect((await diagrams(page).first().boundingBox())!.y).toBeLessThan(900)
  await release()
  const offer = dialog(page, 'Найден более экономный раскрой')
  await offer.getByText('досок меньше на 1').waitFor()
  // A completed search has already ended its worker when the offer opens, so a restart is allowed
  // although the offer is unanswered.
  await expect.poll(mayRestart).toBe(true)
  expect(await accessibilityFaults(page)).toEqual([])
  // None of this answers the offer, and neither does a reload.
  for (const key of ['Enter', 'Space', 'Escape']) await page.keyboard.press(key)
  await page.mouse.click(5, 5)
  // The offer was stored when it was made, and `restoreOffer` brings it back as long as it still
  // beats the layout in the order.
  await page.reload()
  await offer.getByText('досок меньше на 1').waitFor()
  await button(page, 'Оставить быстрый').click()
  await editable(page)
  // Declining also clears the stored offer, so this reload must leave the page editable with the
  // quick layout of 6 boards.
  await page.reload()
  await editable(page)
  expect(await boardsUsed()).toBe('6')

  await calculate()
  await offer.waitFor()
  await expect.poll(mayRestart).toBe(true)
  // A failed write must keep the offer open: `applySearchResult` drops it only after the commit
  // succeeds. The second press can therefore still bring the order from 6 boards to 5.
  await setDiskFull(page, true)
  await button(page, 'Применить оптимальный').click()
  await offer.getByText('На диске не хватает места.').waitFor()
  await setDiskFull(page, false)
  await button(page, 'Применить оптимальный').click()
  await expect.poll(boardsUsed).toBe('5')
})

test('a search that finds nothing better offers nothing, and leaves its verdict on the quick layout', async () => {
  // The parts add up to 2 × 2400 + 4 × 1750 = 11800 mm, more than one board of 6000 mm can hold,
  // so no layout can do with fewer than two.
  await enterOrder(page, '6000 0', '2400 2\n1750 4')
  const release = await holdReplies(page, 'completed')
  await calculate()
  await page.getByText('минимум не доказан').waitFor()
  await release()
  // The stored boards stay as they are; `adoptSearchOutcome` only copies the proof and the search
  // figures onto them.
  await page.getByText('Оптимальность всех критериев доказана').waitFor()
  expect(await page.getByRole('dialog').count()).toBe(0)
})

test('a pause waits for the save dialog, does not end the search, and ends with the layout that is applied', async () => {
  await prolongSearches(page)
  await enterOrder(page, '6000 0', LONG_SEARCH_PARTS)
  // Holding `paused` leaves time to open the save dialog between the request to pause and its
  // answer.
  const release = await holdReplies(page, 'paused')
  // The second click lands on the button that pauses.
  await button(page, 'Рассчитать раскрой').dblclick({ delay: 100 })
  await diagrams(page).first().waitFor()
  await button(page, 'Остановить поиск').click()
  expect(await button(page, 'Приостанавливаем…').isDisabled()).toBe(true)
  await button(page, 'Сохранить результат расчёта').click()
  await field(page, 'Название сохранения').fill('Быстрый')
  await release()
  // The offer is awaited only after the save dialog is closed, although the reply was released
  // before that.
  await button(page, 'OK').click()
  const offer = dialog(page, 'Поиск приостановлен')
  await offer.waitFor()
  // A paused search keeps its worker and its run, so a restart is still refused, unlike after a
  // completed search.
  expect([await tab(page, 'Сохранённые').textContent(), await mayRestart()]).toEqual([
    'Сохранённые расчёты 1',
    false,
  ])

  const statesChecked = () => page.getByText('Проверено состояний:').textContent()
  const paused = await statesChecked()
  await button(page, 'Продолжить поиск').click()
  // The count moves on from the paused figure only if the worker really resumed.
  await expect.poll(statesChecked).not.toBe(paused)
  await button(page, 'Остановить поиск').click()
  await button(page, 'Применить найденный').click()
  await editable(page)
  await page.getByText('Поиск остановлен пользователем.').waitFor()
})

test('opening a saved calculation asks before it replaces unsaved work, and ends a search without an offer', async () => {
  await prolongSearches(page)
  await enterOrder(page, '6000 0', '1000 2')
  await saveAs(page, 'Стена')
  await enterOrder(page, '', LONG_SEARCH_PARTS)
  await calculate()
  await diagrams(page).first().waitFor()
  await tab(page, 'Сохранённые').click()
  await button(page, 'Стена').click()
  // Cancelling must leave the unsaved parts in place. The 62 fields include the blank row after
  // the parts, as in `['1000', '']` below.
  await dialog(page, 'Вы уверены?').getByText('Отмена').click()
  expect(await column(page, 'Длина детали')).toHaveLength(62)
  await button(page, 'Стена').click()
  await button(page, 'Открыть расчёт').click()
  // A trial click waits until the button could be clicked but does not click it, which proves that
  // the search has ended without starting another.
  await button(page, 'Рассчитать раскрой').click({ trial: true })
  expect([await column(page, 'Длина детали'), await diagrams(page).count()]).toEqual([['1000', ''], 0])

  await tab(page, 'Сохранённые').click()
  // Nothing is unsaved now, so the calculation opens without the question asked above.
  await button(page, 'Стена').click()
  await field(page, 'Длина детали 1').waitFor()
  await tab(page, 'Сохранённые').click()
  await button(page, 'Удалить расчёт «Стена»').click()
  await page.getByText('Пока нет сохранённых расчётов.').waitFor()
})

test('no better layout is offered again for boards whose offcuts were moved to the warehouse', async () => {
  await prolongSearches(page)
  await enterOrder(page, '6000 0', LONG_SEARCH_PARTS)
  await calculate()
  await diagrams(page).first().waitFor()
  await saveAs(page, 'Короб')
  const quick = await boardsUsed()
  // The search must have found a layout with one board less before it is paused; otherwise no
  // better offer would be stored.
  await page.getByText(`Лучший вариант: ${Number(quick) - 1} `).waitFor()
  await button(page, 'Остановить поиск').click()
  // Resuming closes the offer on the page but leaves the stored copy, which the rest of the test
  // depends on.
  await button(page, 'Продолжить поиск').click()
  await tab(page, 'Сохранённые').click()
  await button(page, 'Короб').click()
  await button(page, 'Переместить остатки на склад').click()
  await button(page, 'Остатки перемещены на склад').waitFor()
  // The stored offer outlives both the opening of the saved calculation and the transfer. It is
  // dropped after the reload, when `restoreOffer` sees `transferredAt`.
  expect(await storedState(page, 'offer')).not.toBeNull()
  await page.reload()
  await expect.poll(() => storedState(page, 'offer')).toBeNull()
  expect([await page.getByRole('dialog').count(), await boardsUsed()]).toEqual([0, quick])
})

test('a layout is not written into an order that has changed since it was calculated', async () => {
  await prolongSearches(page)
  await enterOrder(page, '6000 0', LONG_SEARCH_PARTS)
  // Holding the quick result keeps the order unwritten, so the edit below falls between sending
  // the input and storing a layout.
  const release = await holdReplies(page, 'quick-result')
  await calculate()
  await button(page, 'Остановить поиск').waitFor()
  // An edit that slipped in before the tables were disabled.
  await page
    .locator('fieldset:has(table)')
    .last()
    .evaluate(tables => tables.removeAttribute('disabled'))
  await field(page, 'Длина детали 1').fill('701')
  // The write now prepares the input again, finds that it differs from the one sent, and refuses.
  // That failure also ends the run, which makes the tables editable again.
  await release()
  await page.getByText('Исходные данные изменились во время поиска.').waitFor()
  await editable(page)
  expect(await diagrams(page).count()).toBe(0)
})

test('the first screen loads one script; the workers start while it is idle, and a calculation uses its own up', async () => {
  const scripts = () =>
    performance.getEntriesByType('resource').filter(({ name }) => /\/assets\/.*js$/.test(name)).length
  // Has to be measured before the page becomes idle, because the workers load their own scripts
  // then.
  expect(await page.evaluate(scripts)).toBe(1)

  await becomeIdle(page)
  const workers = () =>
    page
      .workers()
      .map(worker => worker.url().match(/\w+\.worker/)![0])
      .sort()
  // The match drops the path and whatever follows `.worker` in the file name, and sorting makes
  // the order of starting irrelevant.
  await expect.poll(workers).toEqual(['cutting.worker', 'pdf.worker'])
  await enterOrder(page, '6000 0', '1000 2')
  await calculate()
  // Ending a run terminates its worker, and no replacement appears in its place.
  await expect.poll(workers).toEqual(['pdf.worker'])
})

test('an optimiser that does not start is told, and the next calculation starts another', async () => {
  // The route is blocked before the order is entered, so that a worker started early fails as
  // well.
  await page.context().route('**/cutting.worker-*', route => route.abort())
  await enterOrder(page, '6000 0', '1000 2')
  await calculate()
  await page.getByText('Ошибка расчётного модуля').waitFor()
  await page.context().unrouteAll()
  // The failure cleared the run, so this press is not refused as a second calculation and takes a
  // new worker.
  await calculate()
  await diagrams(page).first().waitFor()
})

test('an agent reads the order and starts its calculation through the browser’s own interface', async () => {
  // The interface is behind a launch flag, so the shared browser cannot be used here.
  const browser = await launchBrowser(['--enable-features=WebMCP'])
  try {
    const agent = await openCalculator({ browser, address: built.address })
    await prolongSearches(agent)
    // A call of a tool that is not registered yet would pass for a refusal.
    await expect
      .poll(() => agent.evaluate('document.modelContext.getTools().then(tools => tools.length)'))
      .toBe(2)
    // The tool's answer arrives as JSON text. Only a rejected call becomes `refused`; text that
    // cannot be parsed still fails the test.
    const call = (name: string, input: object) =>
      agent
        .evaluate<string>(`document.modelContext.getTools().then(tools =>
        document.modelContext.executeTool(tools.find(tool => tool.name === '${name}'), ${JSON.stringify(input)}))`)
        .then(JSON.parse, () => 'refused')
    const start = () => call('start_cutting_calculation', {})
    // The first call is refused for its extra argument, the second because no order has been
    // entered yet. Neither may raise an alert on the page.
    expect([await call('read_cutting_order', { order: 1 }), await start()]).toEqual(['refused', 'refused'])
    expect(await agent.getByRole('alert').count()).toBe(0)

    await enterOrder(agent, '6000 0', '1000 0')
    // A quantity of 0 leaves no part to place, so an empty result is written without a worker and
    // the status is `completed` at once.
    expect(await start()).toEqual({ status: 'completed' })
    expect(await call('read_cutting_order', {})).toMatchObject({
      calculation: { status: 'idle' },
      order: { result: { boards: [] } },
    })

    await enterOrder(agent, '', LONG_SEARCH_PARTS)
    // `runCalculation` sets its starting flag before its first await, so of two simultaneous calls
    // exactly one gets through.
    const starts = await Promise.all([start(), start()])
    const accepted = starts.filter(answer => answer !== 'refused')
    expect(accepted).toEqual([{ status: 'running', requestId: expect.any(String) }])
    expect(await call('read_cutting_order', {})).toMatchObject({
      calculation: accepted[0],
      materials: [{ name: 'По умолчанию' }],
    })
    await diagrams(agent).first().waitFor()
  } finally {
    await browser.close()
  }
})
