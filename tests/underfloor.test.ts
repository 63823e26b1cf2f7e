/*
 * Drives the built program through its own window: opens the underfloor heating calculator from
 * the menu, fills it in, and reads the result from the label of the drawing. The program is then
 * closed and started again over the same temporary root, so the second reading shows whether the
 * calculation was kept. `program` holds the latest start, which is the one that the last hook
 * ends.
 */
import type { ChildProcess } from 'node:child_process'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { afterAll, expect, test } from 'vitest'
import { exitOf, startProgram } from './testing/running-program.ts'

const root = mkdtempSync(join(tmpdir(), 'marlox-underfloor-'))
let program: ChildProcess

afterAll(async () => {
  const exit = exitOf(program)
  // `kill` gives false when the process has already ended. Its exit event is then past, and
  // waiting for it would never finish.
  if (program.kill()) await exit
  rmSync(root, { recursive: true, force: true, maxRetries: 5 })
})

async function openFromMenu(): Promise<Page> {
  const started = await startProgram(root)
  const { page } = started
  program = started.program
  const entry = page.getByRole('link', { name: 'Калькулятор тёплого пола' })
  // The menu answers once the page's scripts have arrived.
  await expect
    .poll(async () => {
      await page.getByRole('button', { name: 'Инженерные инструменты' }).click()
      return entry.isVisible()
    })
    .toBe(true)
  await entry.click()
  return page
}

/** The whole drawing in words, once the selection has ended. */
async function chosenFloor(page: Page): Promise<string | null> {
  await page.getByText('Подбор завершён. Цель поверхности: 26,5 °C').waitFor()
  return page.getByRole('img', { name: 'График температуры стяжки' }).getAttribute('aria-label')
}

/** A module that the program's window refused would go unnoticed but for the waiting. */
function answeringSolver(page: Page): Promise<string> {
  const worker = page.workers().find(worker => worker.url().includes('underfloor-section'))!
  return page.evaluate(address => {
    const another = new Worker(address, { type: 'module' })
    another.postMessage({ key: '', input: {} })
    // Listening after the post loses nothing, as the answer can arrive only in a later task.
    return new Promise<string>(resolve =>
      another.addEventListener('message', ({ data }) => resolve(data.backend)),
    )
  }, worker.url())
}

test('a floor on the ground of a town is built, chosen for a load, explained, and found again', async () => {
  let page = await openFromMenu()
  // Reads `page` at each call, so it works on the reopened window too once `page` is reassigned.
  const choice = (name: string) => page.getByRole('combobox', { name, exact: true })
  await choice('Населённый пункт').fill('Казань')
  await page
    .getByRole('option', { name: /^Казань/ })
    .first()
    .click()
  await choice('Среда снизу').selectOption('ground')
  await choice('Напольное покрытие').selectOption('laminate:9')
  // The dot before 28 accepts whichever minus sign the page prints.
  await page.getByText(/T воздуха за грунтом = .28 °C · P↓ = \d/).waitFor()

  await page.getByRole('tab', { name: 'Автоматический подбор' }).click()
  for (const box of await page.getByRole('checkbox').all()) await box.check()
  await page.getByRole('textbox', { name: 'Площадь контура' }).fill('16')
  await page.getByRole('textbox', { name: 'Требуемая мощность' }).fill('70')
  const floor = await chosenFloor(page)
  expect(floor).toContain('P↑ = 70,0 Вт/м²')
  expect(await choice('Основной шаг тёплого пола').inputValue()).toBe('300')

  expect(await answeringSolver(page)).toBe('module')

  await page.getByRole('button', { name: 'Методика расчёта' }).click()
  await page.getByRole('status', { name: 'Сетка текущего расчёта' }).getByText('220 × ').waitFor()

  // Listens before the close, since the exit may follow at once. The second start has to wait for
  // it because both use the same root.
  const exit = exitOf(program)
  await page.close()
  await exit
  page = await openFromMenu()
  expect(await chosenFloor(page)).toBe(floor)
  expect(await choice('Населённый пункт').inputValue()).toBe('Казань')
})
