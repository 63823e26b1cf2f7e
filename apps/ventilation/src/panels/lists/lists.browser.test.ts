/*
 * Drives the lists of levels and systems in a browser page and checks the outcome in the fields,
 * the toasts and the saved project. One studio serves the whole file and is closed at the end,
 * while each test gets its page from it through the shared `page`, which the helpers use too.
 * Within a test the steps build on one another, so their order matters.
 */
import { accessibilityFaults, type ToolPage } from '@marlox/testing'
import type { Locator, Page } from 'playwright-core'
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import { button, field, openStudioPage, savedProject, waitForToast } from '../../testing/studio-page.ts'

let studio: ToolPage
let page: Page
beforeAll(async () => {
  studio = await openStudioPage('absent')
})
afterAll(() => studio.close())
beforeEach(async () => {
  page = await studio.open()
})

/**
 * The values come in document order, so one comparison checks both the names and the sorting.
 */
function texts(label: string): Promise<string[]> {
  return field(page, label).evaluateAll(inputs => inputs.map(input => (input as HTMLInputElement).value))
}

/**
 * Replaces the whole text and then presses the key. With Escape, CommitInput drops the text and
 * takes back what was stored during this visit.
 */
async function enter(input: Locator, text: string, key = 'Enter') {
  await input.fill(text)
  await input.press(key)
}

test('levels are added, sorted by their elevations, and refuse bad ones', async () => {
  await page.getByRole('tab', { name: 'Уровни' }).click()
  await button(page, 'Добавить уровень').click()
  const elevations = field(page, 'Высота уровня в миллиметрах')
  // The lowest level is the base one at this point, so its height can't be edited.
  expect(await elevations.first().isDisabled()).toBe(true)
  // The first three texts are stopped in the card itself; 3000 is a good number there and is
  // refused only by updateLayer. After each case the field must show 6000 again, so the next one
  // starts from the same state.
  for (const [text, refusal] of [
    ['', 'Высота уровня должна быть числом в миллиметрах'],
    ['3000,5', 'Высота уровня указывается целыми миллиметрами'],
    ['9e99', 'Высота уровня указывается целыми миллиметрами'],
    ['3000', 'Высоты уровней должны отличаться минимум на 1 мм'],
  ] as const) {
    await enter(elevations.last(), text)
    await waitForToast(page, refusal)
    expect(await elevations.last().inputValue()).toBe('6000')
  }
  expect(await accessibilityFaults(page)).toEqual([])
  // Going from 6000 to -2500 moves the card from the end to the start, which is why the next step
  // finds its name with first().
  await enter(elevations.last(), '-2500')
  await enter(field(page, 'Название уровня').first(), 'Подвал')
  expect(await texts('Название уровня')).toEqual(['Подвал', 'Default', 'Уровень 1'])
  await page.getByText('Z = -2500 мм').waitFor()

  await page.getByRole('radio', { name: 'Сделать активным уровень Уровень 1' }).click()
  // The base level has no delete button, and the basement is the lowest level, so the first button
  // belongs to it.
  await button(page, 'Удалить уровень').first().click()
  expect(await savedProject(page)).toMatchObject({
    activeFloorId: 'layer-1',
    floors: [{ name: 'Default' }, { name: 'Уровень 1' }],
  })
})

// The radio is already checked here, so the click causes no change event; only the saved
// `levelChosen` shows that it was handled.
test('the level that is active from the start can be chosen', async () => {
  await page.getByRole('tab', { name: 'Уровни' }).click()
  await page.getByRole('radio', { name: 'Активный уровень' }).click()
  expect(await savedProject(page)).toMatchObject({ activeFloorId: 'layer-default', levelChosen: true })
})

test('systems are added, ordered, renamed, coloured, hidden and deleted', async () => {
  await button(page, 'Управление сетями').click()
  await button(page, 'Добавить сеть').click()
  await button(page, 'Добавить сеть').click()
  await waitForToast(page, 'Создана сеть «Сеть 2»')
  const handle = (name: string) => button(page, `Переместить сеть ${name}`)
  // A dropped system lands directly before the one whose handle it is dropped on.
  await handle('Сеть 2').dragTo(handle('П1'))
  expect(await texts('Название сети')).toEqual(['Сеть 1', 'Сеть 2', 'П1', 'Default'])
  await handle('Сеть 1').focus()
  // Two presses take «Сеть 1» past «Сеть 2» and «П1»; at the third it is already last among the
  // movable systems, and nothing changes. The focus must stay on the handle while its card moves,
  // or the later presses would miss it.
  for (let times = 0; times < 3; times++) await page.keyboard.press('ArrowDown')

  const name = field(page, 'Название сети').first()
  // Differs from the existing «П1» in case only and must still be refused.
  await enter(name, 'п1')
  await waitForToast(page, 'Сеть с таким названием уже существует')
  expect(await name.inputValue()).toBe('Сеть 2')
  await enter(name, 'В1')
  // Escape brings back «В1», the name with which this visit began.
  await enter(name, 'Не то', 'Escape')
  expect(await texts('Название сети')).toEqual(['В1', 'П1', 'Сеть 1', 'Default'])

  await button(page, 'Цвет сети В1').click()
  await button(page, 'Выбрать #237EAF').click()
  expect(await button(page, 'Выбрать #237EAF').getAttribute('aria-pressed')).toBe('true')
  await page.keyboard.press('Escape')
  await button(page, 'Скрыть сеть').first().click()
  expect(await field(page, 'Активная сеть').getByRole('option').allTextContents()).toContain('П1 · скрыта')

  // The buttons follow the order В1, П1, Сеть 1, so index 1 is «П1», the system with the objects.
  await button(page, 'Удалить сеть').nth(1).click()
  await page.getByText('В сети: 6 точек, 5 участков, 0 элементов и 1 место вентилятора.').waitFor()
  expect(await accessibilityFaults(page)).toEqual([])
  await button(page, 'Перенести в Default').click()
  await button(page, 'Удалить сеть').last().click()
  // The button for an empty system is named like those in the list, so it is looked up inside the
  // dialog.
  await button(page.getByRole('dialog'), 'Удалить сеть').click()
  const { systems, segments } = await savedProject(page)
  expect(systems).toMatchObject([{ name: 'В1', color: '#237EAF' }, { name: 'Default' }])
  // The five segments of the deleted «П1» must survive the transfer under the default system.
  expect(segments.map(({ systemId }) => systemId)).toEqual(Array(5).fill('system-default'))
})
