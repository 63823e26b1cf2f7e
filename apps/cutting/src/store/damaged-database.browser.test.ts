import { type BuiltPage, serveBuiltPage } from '@marlox/testing'
import type { Page } from 'playwright-core'
import { afterAll, afterEach, beforeAll, beforeEach, expect, test } from 'vitest'
import {
  button,
  column,
  dialog,
  editable,
  enterOrder,
  field,
  openCalculator,
  saveAs,
  tab,
  warehouseRows,
} from '../testing/cutting-page.ts'
import { DATABASE_NAME } from './database.ts'

let built: BuiltPage
let page: Page

beforeAll(async () => {
  built = await serveBuiltPage('apps/cutting')
})
afterAll(() => built?.close())

/** A saved part of 1000 mm that has become one of 1500 mm since, and two kinds of offcuts in the warehouse. */
beforeEach(async () => {
  page = await openCalculator(built)
  await enterOrder(page, '900 3 Брус\n800 2 Доска', '1000 1')
  await button(page, 'Переместить остатки на склад').click()
  await saveAs(page, 'Стена')
  await field(page, 'Длина детали 1').fill('1500')
  await tab(page, 'Склад').click()
  await expect.poll(() => warehouseRows(page)).toHaveLength(2)
})
afterEach(() => page.context().close())

/** Takes a field out of the first record of the store, and opens the page on that. */
async function damage(store: string, path: string): Promise<void> {
  await page.evaluate(
    async ([database, store, path]) => {
      const done = (request: EventTarget) =>
        new Promise(resolve => request.addEventListener('success', resolve))
      const opening = indexedDB.open(database)
      await done(opening)
      const records = opening.result.transaction(store, 'readwrite').objectStore(store)
      const reading = records.getAll()
      await done(reading)
      const fields = path.split('.')
      const last = fields.pop()!
      delete fields.reduce((holder, field) => holder[field], reading.result[0])[last]
      await done(records.put(reading.result[0]))
      opening.result.close()
    },
    [DATABASE_NAME, store, path] as const,
  )
  await page.reload()
  await editable(page)
}

test.each([
  ['state', 'value.order.draft.parts.0.description', [''], 2, /^Прежний ввод не удалось прочитать/],
  ['state', 'value.savedCalculations.0.savedAt', ['1500', ''], 2, /^$/],
  ['warehouseLots', 'material', ['1500', ''], 1, /^$/],
  ['warehouseLots', 'materialId', ['1500', ''], 2, /^$/],
])('without a field in %s, %s, the page has all the rest', async (store, path, parts, lots, message) => {
  await damage(store, path)
  expect(
    await page
      .getByRole('alert')
      .allInnerTexts()
      .then(texts => texts.join()),
  ).toMatch(message)
  expect(await column(page, 'Длина детали')).toEqual(parts)
  await tab(page, 'Склад').click()
  await expect.poll(() => warehouseRows(page)).toHaveLength(lots)
  await tab(page, 'Сохранённые').click()
  await button(page, 'Стена').waitFor()
})

test('a damaged saved calculation is refused before it replaces the order', async () => {
  await damage('snapshots', 'order.draft.parts.0.description')
  await tab(page, 'Сохранённые').click()
  await button(page, 'Стена').click()
  await button(page, 'Открыть расчёт').click()
  await dialog(page, 'Вы уверены?').getByText('Сохранённый расчёт повреждён').waitFor()
  await page.reload()
  expect(await column(await editable(page), 'Длина детали')).toEqual(['1500', ''])
})
