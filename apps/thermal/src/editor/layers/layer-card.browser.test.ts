/*
 * Drives the card of one layer in a real browser and reads back the layer that the page holds
 * after an edit. One served page is shared by the tests and reloaded before each, so edits kept in
 * the page's memory don't reach the next test. Fields are found by their accessible names, which
 * makes the Russian labels part of what is checked.
 */
import { openServedPage, type ServedPage } from '@marlox/testing'
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'

let served: ServedPage
let page: Page

beforeAll(async () => {
  served = await openServedPage('apps/thermal', {
    path: 'src/testing/layer-card.html',
  })
  page = served.page
})
// `served` is still undefined when opening the page fails; the optional call then adds no second
// error.
afterAll(() => served?.close())
beforeEach(async () => {
  await page.reload()
})

/**
 * The callback runs inside the page, where `shownLayer` is a global.
 */
const layer = () => page.evaluate(() => shownLayer)
const number = (name: string) => page.getByRole('spinbutton', { name })
const kind = () => page.getByLabel('Тип слоя 1')

test('the kind decides what a layer starts with and what can be set', async () => {
  await kind().selectOption('frame')
  expect(await layer()).toMatchObject({ secondaryMaterial: { id: 'wood-pine' }, secondaryFraction: 0.1 })
  await page.getByText('Дополнительные параметры').click()
  // The decimal comma is read as a point: 12.5 / 100 is stored as 0.125. After blur the field
  // shows whole per cents, and 12.5 rounds to 13.
  await number('Доля второго материала').fill('12,5')
  expect((await layer()).secondaryFraction).toBe(0.125)
  await number('Доля второго материала').blur()
  expect(await number('Доля второго материала').inputValue()).toBe('13')
  await kind().selectOption('air-gap')
  expect([(await layer()).fixedThermalResistance, await number('λБ').count()]).toEqual([0.16, 0])
  // Choosing this kind writes no homogeneity; the 1 is the field's fallback.
  await kind().selectOption('heterogeneous')
  expect(await number('Коэффициент однородности').inputValue()).toBe('1')
})

test('a value without a material makes one of the user’s own', async () => {
  await number('λБ').fill('0,04')
  const { material } = await layer()
  expect(material).toEqual({
    id: expect.stringMatching(/^custom-/),
    name: 'Свой материал',
    category: 'Пользовательские',
    source: 'Пользовательские данные',
    custom: true,
    conductivityB: 0.04,
  })
  await page.getByText('Дополнительные параметры').click()
  await page.getByLabel('Название').fill('Торф')
  // The name goes to both the layer and its material, and the λ entered before has to survive
  // that.
  expect(await layer()).toMatchObject({ name: 'Торф', material: { name: 'Торф', conductivityB: 0.04 } })
})

test('the second material is looked up by name and category', async () => {
  await kind().selectOption('masonry')
  await page.getByText('Дополнительные параметры').click()
  const search = page.getByLabel('Второй материал составного слоя')
  const results = page.getByRole('listbox', { name: 'Найденные материалы' }).getByRole('option')
  await search.fill('')
  // Ten catalogue matches at most, plus the option for an own material.
  expect(await results.count()).toBe(11)
  await search.fill('Раствор  цементно-песчаный')
  await page.keyboard.press('Enter')
  expect((await layer()).secondaryMaterial!.id).toBe('cement-mortar')
  expect(await results.count()).toBe(0)
  // Aerated concrete is another thing, and a phrase may stand in the catalogue in another order.
  for (const [text, name] of [
    ['бетон', 'Бетон тяжёлый'],
    ['вата минеральная 80', 'Минеральная вата, 80 кг/м³'],
  ] as const) {
    await search.fill(text)
    await page.keyboard.press('Enter')
    expect((await layer()).secondaryMaterial!.name).toBe(name)
  }
  // Nothing matches, so only the own material is listed. The keys must not choose it: that would
  // close the list before the click.
  await search.fill('ыы')
  await page.keyboard.press('ArrowDown')
  await page.keyboard.press('Enter')
  await results.getByText('+ Свой материал').click()
  await expect.poll(() => search.inputValue()).toBe('Свой второй материал')
  // Enter on an emptied field chooses nothing, and leaving the field brings the current name back.
  await search.fill('')
  await page.keyboard.press('Enter')
  await search.blur()
  expect(await search.inputValue()).toBe('Свой второй материал')
})

test('a layer moves until it stands at an end', async () => {
  const [inwards, outwards] = [
    page.getByRole('button', { name: 'Переместить внутрь' }),
    page.getByRole('button', { name: 'Переместить наружу' }),
  ]
  // The layer starts at the room side of two, so a single step takes it from one end to the other.
  expect(await inwards.isDisabled()).toBe(true)
  await outwards.click()
  expect([await inwards.isDisabled(), await outwards.isDisabled()]).toEqual([false, true])
  expect(await page.getByRole('alert').textContent()).toContain('Толщина должна быть больше нуля.')
})
