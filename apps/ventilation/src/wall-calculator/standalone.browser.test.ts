import { accessibilityFaults, openToolPage, type ToolPage } from '@marlox/testing'
import { pdfPageTexts } from '@marlox/testing/pdf'
import { DRAFT_KEY, draftConstruction, serializeDraft } from '@marlox/thermal-core'
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import { button, downloaded, field } from '../testing/studio-page.ts'
import { defaultWallInput } from './reference/default-input.ts'

let calculator: ToolPage
let page: Page

const waitForDraft = (page: Page) =>
  page.waitForFunction(key => localStorage[key]?.startsWith('{'), DRAFT_KEY)
const draft = async () => draftConstruction(await page.evaluate(key => localStorage[key], DRAFT_KEY))
const summary = () => page.getByRole('region', { name: 'Основные результаты' })

async function startWith(text: string): Promise<void> {
  await page.evaluate(([key, text]) => localStorage.setItem(key!, text!), [DRAFT_KEY, text])
  await page.reload()
  await waitForDraft(page)
}

beforeAll(async () => {
  calculator = await openToolPage('apps/ventilation/src/wall-calculator/testing', waitForDraft)
})
afterAll(() => calculator?.close())
beforeEach(async () => {
  page = await calculator.open()
})

test('a draft that is no construction gives the default wall', async () => {
  await startWith('null')
  await summary().getByText('4,21').waitFor()
  expect(await accessibilityFaults(page)).toEqual([])
})

test('the thermal calculator’s draft keeps what this form does not know, and its empty numbers', async () => {
  const roof = { name: 'Кровля', layers: defaultWallInput().layers }
  await startWith(
    serializeDraft({ ...defaultWallInput(), name: 'Своя', areaM2: Number.NaN, constructions: { roof } }),
  )
  await expect.poll(() => field(page, 'Название расчёта').inputValue()).toBe('Своя')
  await field(page, 'Толщина').first().fill('20')
  await expect.poll(async () => (await draft())?.layers[0]?.thicknessMm).toBe(20)
  expect(await draft()).toMatchObject({ areaM2: Number.NaN, constructions: { roof: { name: 'Кровля' } } })
})

test('an error keeps the last figures in view and the report from being made', async () => {
  await field(page, 'Толщина').nth(1).fill('')
  await page.getByLabel('Слой 2').getByText('Проверьте толщину слоя «Газобетон D500».').waitFor()
  expect(await summary().innerText()).toMatch(/Показан предыдущий расчёт.*4,21/s)
  expect(await button(page, 'Скачать PDF').isDisabled()).toBe(true)
})

test('a manual climate has no year until all its months are entered', async () => {
  await button(page, 'Ввести вручную').click()
  await field(page, 'Янв, средняя температура').fill('-8')
  await page.getByRole('tab', { name: 'Влага' }).click()
  await page.getByText('Годовую проверку нельзя выполнить: нужны').waitFor()
  await expect
    .poll(async () => (await draft())?.climate.monthlyMeanTemperatureC?.slice(0, 2))
    .toEqual([-8, Number.NaN])
})

test('the report says when it fails, and otherwise holds the calculation', async () => {
  await page.route('**/vfs_fonts*', route => route.abort())
  await button(page, 'Скачать PDF').click()
  await page.getByRole('alert').getByText('Не удалось создать PDF').waitFor()

  await page.unrouteAll()
  await page.reload()
  await field(page, 'Название расчёта').fill('Стена: вариант 2/3')
  await field(page, 'Толщина').nth(2).fill('10')
  const { name, bytes } = await downloaded(page, () => button(page, 'Скачать PDF').click())
  expect(name).toBe('Стена- вариант 2-3.pdf')
  const text = (await pdfPageTexts(bytes)).join(' ').replace(/\s+/g, ' ')
  for (const expected of ['2,29 м²·К/Вт', 'Газобетон D500 300 150,0 1,875', 'ниже базового нормативного'])
    expect(text).toContain(expected)
})
