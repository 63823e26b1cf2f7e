import type { ToolPage } from '@marlox/testing'
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import { openCalculator } from '../../testing/calculator-page.ts'

let calculator: ToolPage
let page: Page

beforeAll(async () => {
  calculator = await openCalculator()
})
afterAll(() => calculator?.close())
beforeEach(async () => {
  page = await calculator.open()
})

const catalogue = () => page.getByRole('dialog')
const selected = () => catalogue().getByRole('option', { selected: true })
const activeGroup = () => catalogue().getByRole('navigation').getByRole('button', { pressed: true })
const lastLayer = () => page.locator('.thermal-layers tbody tr').last()

const hasFocus = (element: Element) => element === document.activeElement

async function open(button: string | RegExp = 'Добавить слой') {
  await page.getByRole('button', { name: button }).click()
  await page.locator('.thermal-catalogue-search :focus').waitFor()
}

test('a search ranks the whole library and is answered from the keyboard alone', async () => {
  await open()
  expect(await activeGroup().textContent()).toMatch(/^Бетон\d+$/)
  await page.keyboard.type('кир')
  expect(await activeGroup().count()).toBe(0)
  expect(await selected().textContent()).toContain('Кирпич')
  const best = await selected().textContent()
  await page.keyboard.press('ArrowDown')
  expect(await selected().textContent()).not.toBe(best)
  await page.keyboard.press('ArrowUp')
  const name = (await selected().locator('b').textContent())!
  await page.keyboard.press('Enter')
  expect(await catalogue().count()).toBe(0)
  expect(await lastLayer().textContent()).toContain(name)
  expect(
    await page.getByRole('button', { name: 'Добавить слой' }).evaluate(button => button.matches(':focus')),
  ).toBe(true)
})

test('a search without matches offers an own material', async () => {
  await open()
  await page.keyboard.type('ыыы')
  expect(await catalogue().textContent()).toContain('0 найдено')
  await page.keyboard.press('Enter')
  await catalogue().getByRole('button', { name: 'Создать свой материал' }).click()
  await open()
  await catalogue().getByRole('button', { name: 'Свой материал' }).click()
  expect(await lastLayer().textContent()).toContain('Свой материал 2')
})

test('Enter takes only what was looked for, and confirms the material in use', async () => {
  await open()
  await page.keyboard.press('Enter')
  await page.keyboard.type('кир')
  await page.keyboard.press('ControlOrMeta+A')
  await page.keyboard.press('Delete')
  await page.keyboard.press('Enter')
  expect(await catalogue().count()).toBe(1)
  await catalogue().getByRole('button', { name: 'Свой материал' }).click()

  await open('Выбрать материал слоя: Свой материал')
  expect(await activeGroup().textContent()).toBe('Пользовательские1')
  await page.keyboard.press('Enter')
  expect(await catalogue().count()).toBe(0)
  expect(await lastLayer().textContent()).toContain('Свой материал')
})

test('a layer is replaced from the place in the library that it came from', async () => {
  await open('Выбрать материал слоя: Минеральная вата, 80 кг/м³')
  expect(await catalogue().getAttribute('aria-labelledby')).not.toBeNull()
  expect(await catalogue().getByRole('heading', { level: 2 }).textContent()).toBe(
    'Заменить материал · Минеральная вата',
  )
  expect(await activeGroup().textContent()).toMatch(/^Каменная вата\d+$/)
  expect(await selected().textContent()).toContain('Минеральная вата, 80 кг/м³')
  await catalogue().getByRole('option').last().dblclick()
  const third = page.locator('.thermal-layers tbody tr').nth(2)
  expect(await third.textContent()).not.toContain('80 кг/м³')
  expect(await third.getByRole('spinbutton', { name: /Толщина/ }).inputValue()).toBe('100')
})

test('the groups are walked with the arrow keys, round and round', async () => {
  await open()
  await activeGroup().focus()
  await page.keyboard.press('ArrowUp')
  expect(await activeGroup().textContent()).toMatch(/^Отделочные материалы/)
  await page.keyboard.press('ArrowDown')
  expect(await activeGroup().textContent()).toMatch(/^Бетон/)
  await page.keyboard.press('ArrowRight')
  await page.keyboard.press('ArrowDown')
  expect(await selected().evaluate(hasFocus)).toBe(true)
  expect(await catalogue().getByRole('option').nth(1).getAttribute('aria-selected')).toBe('true')

  await page.keyboard.press('Shift+Tab')
  await page.keyboard.press('Shift+Tab')
  expect(await activeGroup().evaluate(hasFocus)).toBe(true)
})

test('a frame is configured from the catalogue at its own entry', async () => {
  await open()
  await catalogue()
    .getByRole('button', { name: /^Кирпич/ })
    .click()
  await catalogue().getByRole('button', { name: 'Добавить конструкцию' }).click()
  await lastLayer()
    .getByRole('button', { name: /Выбрать материал слоя/ })
    .click()
  expect(await catalogue().getByRole('button', { name: 'Заменить конструкцией' }).isVisible()).toBe(true)
  await catalogue().getByRole('button', { name: 'Настроить состав текущего слоя' }).click()
  expect(await catalogue().getByRole('tab', { selected: true }).textContent()).toBe('Кладка')
  expect(await catalogue().textContent()).toContain('Доля раствора: 19,5 %')
  expect(await catalogue().evaluate(hasFocus)).toBe(true)
  await catalogue().getByRole('button', { name: 'Закрыть' }).press('Enter')
  expect(
    await lastLayer()
      .getByRole('button', { name: /Выбрать материал слоя/ })
      .evaluate(hasFocus),
  ).toBe(true)
})
