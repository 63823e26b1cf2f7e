/*
 * Drives the calculator in a browser through Playwright, from typing into the form to the stored
 * draft and the saved PDF. One `tool` serves the whole run, and a newly opened `page` is put in
 * place before each test. The helpers read that shared variable when called, so they work only
 * inside a test. Stored data are checked through `localStorage`, with polling where the form may
 * write them a little later than the action.
 */
import { accessibilityFaults, openToolPage, type ToolPage } from '@marlox/testing'
import { pdfPageTexts } from '@marlox/testing/pdf'
import { DRAFT_KEY, draftConstruction, RECENT_CLIMATES_KEY, serializeDraft } from '@marlox/thermal-core'
import { conducting, layer, wall } from '@marlox/thermal-core/testing'
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import { passFrame } from '../testing/plan-view.ts'
import { button, downloaded, field } from '../testing/studio-page.ts'
import { layerCard, lookUp, summary } from './testing/calculator-form.ts'

let tool: ToolPage
let page: Page

/** Until it has a draft: the form writes none before it has read the stored one, which replaces what was typed. */
async function waitForForm(shown: Page) {
  // The button alone shows only that the form is drawn; the wait for the draft follows.
  await button(shown, 'Скачать PDF').waitFor()
  // A missing key gives `undefined` and the wait goes on. The test for `{` also rejects a stored
  // `null`, so the wait ends only when the form has put a draft of its own in its place.
  await shown.waitForFunction(key => localStorage.getItem(key)?.startsWith('{'), DRAFT_KEY)
}

beforeAll(async () => {
  tool = await openToolPage('apps/ventilation/src/wall-calculator/testing', waitForForm)
})
afterAll(() => tool.close())
beforeEach(async () => {
  page = await tool.open()
})

/**
 * The function runs in the browser and cannot see variables of the test, so the key is passed as
 * an argument. A key that is not stored gives `null`.
 */
const stored = (key: string) => page.evaluate(name => localStorage.getItem(name), key)
const draft = async () => draftConstruction(await stored(DRAFT_KEY))
/**
 * Reads only the list that is open now and does not wait for one: a closed list gives an empty
 * array.
 */
const options = () => page.locator('.ui-search-panel:popover-open [role=option] > b').allTextContents()

async function reloadWith(key: string, text: string) {
  // An open form could write over it.
  await page.goto(`${tool.site}empty`)
  // Leaves the given entry as the only one, so the form starts with its defaults in everything
  // else.
  await page.evaluate(() => localStorage.clear())
  await page.evaluate(entry => localStorage.setItem(entry.key, entry.text), { key, text })
  // Only this visit reads the entry, because the form takes its stored data while loading.
  await page.goto(tool.address)
  await waitForForm(page)
}

// Starts with four layers and follows their numbers as they shift. The one added is 5 and moves to
// 4; the copy of 2 lands at 3 and pushes the membrane to 5 and the outer plaster to 6. Deleting
// the first leaves the five that the draft must hold.
test('layers are chosen, edited, copied, moved and removed', async () => {
  // A double click adds, copies or deletes one layer.
  await button(page, 'Добавить слой').dblclick()
  await lookUp(layerCard(page, 5), 'Материал слоя', 'МЕМБРАНЫ')
  await page.getByRole('tab', { name: 'Влага' }).click()
  await page.getByText('Конденсация не проверена').waitFor()
  // The membrane changes places with the outer plaster, which is now layer 5.
  await button(layerCard(page, 5), 'Переместить внутрь').click()
  await field(layerCard(page, 2), 'λБ').fill('0,2')
  // Nothing was looked up, so the table's value does not come back.
  await field(layerCard(page, 2), 'Материал слоя').click()
  // Enter in an untouched search field must not choose the material again, which would replace the
  // 0,2 just typed.
  await page.keyboard.press('Enter')
  // The copy stands right after its original, so the mineral wool becomes layer 4.
  await button(layerCard(page, 2), 'Копировать').dblclick()
  await field(page, 'Тип слоя 3').selectOption('frame')
  await layerCard(page, 3).getByText('Дополнительные параметры').click()
  await field(page, 'Доля второго материала').fill('')
  // Typed key by key, so the field also has to bear the unfinished «12,» on the way. The
  // percentage is stored as a fraction: 12,55 becomes 0.1255.
  await field(page, 'Доля второго материала').pressSequentially('12,55')
  await field(page, 'Тип слоя 4').selectOption('air-gap')
  await lookUp(layerCard(page, 6), 'Материал слоя', 'бетон')
  expect(await field(layerCard(page, 6), 'Материал слоя').inputValue()).toBe('Бетон тяжёлый')
  // The words of the query may stand in another order and with another ending than in the name
  // found.
  await lookUp(layerCard(page, 6), 'Материал слоя', '500 газобетонные')
  expect(await field(layerCard(page, 6), 'Материал слоя').inputValue()).toBe('Газобетон D500')
  // A query without a match still offers a material of one's own, which then lacks its
  // conductivity.
  await lookUp(layerCard(page, 6), 'Материал слоя', 'нет такого')
  await page.getByRole('option', { name: '+ Свой материал' }).click()
  await layerCard(page, 6).getByText('не задана теплопроводность для условий Б').waitFor()
  // A layer that is switched off stays in the draft with `enabled: false`; it is not removed.
  await layerCard(page, 6).getByLabel('Учитывать слой').uncheck()
  await button(layerCard(page, 1), 'Удалить').dblclick()

  // Polled, since the draft is written after the edit. `toMatchObject` passes over other fields
  // but compares the length of arrays, so a layer too many from a double click would fail here.
  await expect.poll(draft).toMatchObject({
    layers: [
      { kind: 'solid', material: { id: 'aerated-d500', conductivityB: 0.2, custom: true } },
      { name: 'Газобетон D500 — копия', secondaryMaterial: { id: 'wood-pine' }, secondaryFraction: 0.1255 },
      { kind: 'air-gap', fixedThermalResistance: 0.16 },
      { kind: 'membrane', thicknessMm: 0, surfaceMassKgM2: 0.15 },
      { name: 'Свой материал', enabled: false, material: { name: 'Свой материал' } },
    ],
  })
  // The outermost cards cannot move past the ends of the list.
  expect(await button(layerCard(page, 1), 'Переместить внутрь').isDisabled()).toBe(true)
  expect(await button(layerCard(page, 5), 'Переместить наружу').isDisabled()).toBe(true)
  expect(await accessibilityFaults(page)).toEqual([])
})

test('only a sound wall is green, and an error leaves its last figures without the colour', async () => {
  // Vapour condenses under the outer plaster of the default wall.
  await page.getByRole('tab', { name: 'Есть риск Влага' }).waitFor()
  // Green stands for a verdict that is passed, and one risk is enough to keep it off the whole
  // page.
  expect(await page.locator('.ui-tone-pass').count()).toBe(0)
  // Without the outer plaster and with 150 mm of wool the wall passes, which gives the later steps
  // a sound result to fall back on.
  await layerCard(page, 4).getByLabel('Учитывать слой').uncheck()
  await field(layerCard(page, 3), 'Толщина').fill('150')
  await page.locator('.ui-tone-pass').waitFor()
  // A result is kept as the last valid one once it has stood for a frame.
  await passFrame(page)
  await page.getByText('Расчётные условия').click()
  // More days than a year has, so the field is in error and the verdict has to go.
  await field(page, 'Отопительный период, сут').fill('400')
  await expect.poll(() => summary(page)).not.toContain('Соответствует')
  // Puts the first error right, so that the zero thickness is the only one left.
  await field(page, 'Отопительный период, сут').fill('205')
  await field(layerCard(page, 3), 'Толщина').fill('0')
  await layerCard(page, 3).getByText('Проверьте толщину слоя «Минеральная вата».').waitFor()
  // The summary still shows the wall before the last edit: 465 mm counts the wool at 150 mm, not
  // at 0. The texts of neighbouring tiles run together, hence «ВтМасса».
  await expect.poll(() => summary(page)).toMatch(/^Показан предыдущий расчёт.*5,26 м²·К\/ВтМасса.*465 мм/)
  expect(await page.locator('.ui-tone-pass').count()).toBe(0)
  // A report would print figures that do not belong to the input.
  expect(await button(page, 'Скачать PDF').isDisabled()).toBe(true)
  expect(await accessibilityFaults(page)).toEqual([])
})

test('a narrow window shows all main results', async () => {
  await page.setViewportSize({ width: 940, height: 576 })
  // Goes up from the summary to the element around it, as that is the one whose content could be
  // wider than its box.
  const results = page.getByRole('region', { name: 'Основные результаты' }).locator('..')
  // Zero means that nothing has to be scrolled sideways.
  expect(await results.evaluate(({ scrollWidth, clientWidth }) => scrollWidth - clientWidth)).toBe(0)
})

test('the undo key leaves the λ of the other condition as it is', async () => {
  // Leaves a change in the browser's undo history, made under condition Б.
  await layerCard(page, 2).getByLabel('λБ', { exact: true }).fill('0,2')
  await page.getByText('Расчётные условия').click()
  await page.getByLabel('Условия эксплуатации').selectOption('A')
  const dry = layerCard(page, 2).getByLabel('λА', { exact: true })
  await dry.click()
  // A browser keeps its undo history per input element. If both conditions shared one, undoing the
  // edit of λБ could put a foreign value into λА, which must stay at 0,14.
  await page.keyboard.press('Control+z')
  expect(await dry.inputValue()).toBe('0,14')
})

test('a climate is entered by hand, or chosen and remembered', async () => {
  // A locator is looked up anew at each use, so `count()` tells the state of that moment.
  const mark = page.getByText('Параметры изменены вручную')
  // Only one of the five ids belongs to a known place. The others must neither break the list nor
  // show up in it.
  await reloadWith(RECENT_CLIMATES_KEY, JSON.stringify(['a', 'sp131-0001-majkop', 'b', 'c', 'd']))
  expect(await mark.count()).toBe(0)
  await button(page, 'Ввести вручную').click()
  await page.getByRole('tab', { name: 'Влага' }).click()
  // A climate entered by hand begins without its monthly values, so the yearly check has nothing
  // to work with.
  await page.getByText('Годовую проверку нельзя выполнить').waitFor()
  // One value that the climate from the directory must not take over, and that has to be there
  // again after the reload.
  await field(page, 'Фев, средняя температура').fill('-7,5')
  await button(page, 'Выбрать из справочника').click()
  // Neither has taken anything from the other, nor does a reload.
  await page.getByText('Годовая проверка не пройдена').waitFor()
  await expect.poll(async () => (await draft())!.climate.locality).toBe('Москва')
  // The form now starts from the stored draft, where the hand-entered climate has to be kept
  // beside the chosen one.
  await page.reload()
  await waitForForm(page)
  await button(page, 'Ввести вручную').click()
  expect(await field(page, 'Фев, средняя температура').inputValue()).toBe('-7,5')
  await button(page, 'Выбрать из справочника').click()

  const place = field(page, 'Населённый пункт')
  await place.click()
  // Before anything is typed, the list offers the recent places, and unknown ids are passed over.
  expect(await options()).toEqual(['Майкоп'])
  await place.fill('нигде')
  await page.getByText('Пункт не найден. Используйте ручные параметры.').waitFor()
  // Escape drops the query and brings back the place that is still chosen.
  await place.press('Escape')
  expect(await place.inputValue()).toMatch(/^Москва, /)
  await place.fill('область')
  // A broad query fills the list with eight options.
  expect(await options()).toHaveLength(8)
  await place.fill('омск')
  // A name that begins with the query comes before one that merely contains it.
  expect((await options()).slice(0, 2)).toEqual(['Омск', 'Томск'])
  // Spaces around the query and capital letters make no difference.
  await lookUp(page, 'Населённый пункт', ' ОРЕЛ ')
  await lookUp(page, 'Населённый пункт', 'майкоп')
  await expect.poll(async () => (await draft())!.climate.id).toBe('sp131-0001-majkop')
  const { climate, outsideTemperatureC, outsideHumidityPct } = (await draft())!
  // Choosing a place also sets the outside air of the calculation: the temperature from the
  // coldest five days and the humidity from the cold month.
  expect([outsideTemperatureC, outsideHumidityPct]).toEqual([
    climate.coldFiveDayC,
    climate.coldMonthHumidityPct,
  ])
  expect(climate).not.toHaveProperty('manual')

  const period = field(page, 'Отопительный период, сут')
  await page.getByText('Расчётные условия').click()
  // An edit left with Escape is not taken over, so no mark of a manual change may appear.
  await period.fill('2')
  await period.press('Escape')
  expect(await mark.count()).toBe(0)
  // Traces one edit through three choices. Another place comes with its own values and no mark,
  // the way back to Майкоп brings the 263 and the mark again, and choosing Майкоп once more while
  // it is already chosen resets it to 143.
  await period.fill('263')
  await lookUp(page, 'Населённый пункт', 'орел')
  expect(await mark.count()).toBe(0)
  await lookUp(page, 'Населённый пункт', 'майкоп')
  expect([await period.inputValue(), await mark.count()]).toEqual(['263', 1])
  await lookUp(page, 'Населённый пункт', 'майкоп')
  expect([await period.inputValue(), await mark.count()]).toEqual(['143', 0])
  // The newest place comes first and none is repeated. Орёл pushed `d` out of the five, and the
  // unknown ids that remain keep their order.
  expect(await stored(RECENT_CLIMATES_KEY)).toMatch(/^\["sp131-0001-majkop","sp131-[^"]+","a","b","c"\]$/)
})

test('a draft that is no construction is put aside', async () => {
  // Valid JSON, but not a construction, so parsing alone would not turn it away.
  await reloadWith(DRAFT_KEY, 'null')
  await expect.poll(draft).toMatchObject({ name: 'Наружная стена' })
  expect(await summary(page)).toContain('4,21')
  // The default wall has taken over the draft key, while the old text stays under a key of its own
  // and is not lost.
  expect(await stored(`${DRAFT_KEY}.unreadable`)).toBe('null')
})

test("the thermal calculator's draft stays one that it can open", async () => {
  // JSON has no NaN and would write it as `null`, so an empty number survives only if the draft's
  // own serialisation takes care of it.
  const execution = { mode: 'log', diameterMm: 240, grooveWidthMm: Number.NaN } as const
  const logs = layer('logs', 240, { kind: 'log', material: conducting(0.18), execution })
  const roof = { name: 'Кровля', layers: [layer('wool', 200, conducting(0.04))] }
  // Carries things that this form must hand back untouched: an empty area, a parked roof and a
  // field named `later` that it does not know.
  const theirs = { ...wall([logs], { areaM2: Number.NaN, constructions: { roof } }), later: 'field' }
  await reloadWith(DRAFT_KEY, serializeDraft(theirs))
  await expect.poll(() => field(layerCard(page, 1), 'Толщина').inputValue()).toBe('240')
  await field(page, 'Название расчёта').fill('Сруб')
  // `toEqual` takes NaN as equal to NaN, so this also proves that the empty numbers are still
  // empty after an edit.
  await expect.poll(draft).toEqual({ ...theirs, name: 'Сруб' })
  await field(page, 'Тип конструкции').selectOption('roof')
  // Changing the type keeps the layers on screen. The parked roof is not dropped or loaded but
  // moves to the key `wall`, which has become free.
  await expect.poll(draft).toEqual({ ...theirs, name: 'Сруб', kind: 'roof', constructions: { wall: roof } })
})

test('a draft that cannot be stored is said', async () => {
  // Replaced on the prototype inside the page, after the form has loaded, so only later writes
  // throw. The change ends with the document.
  await page.evaluate(() => {
    Storage.prototype.setItem = () => {
      throw new Error('full')
    }
  })
  // Any edit will do here: it makes the form store the draft again.
  await field(page, 'Название расчёта').fill('Другая')
  await page.getByRole('alert').getByText('Не удалось сохранить черновик').waitFor()
})

test('the report is saved', async () => {
  // A colon and a slash cannot stand in file names everywhere; both are expected as hyphens in the
  // name of the download.
  await field(page, 'Название расчёта').fill('Стена: вариант 2/3')
  // Takes layer 4 out of the thermal calculation, so the report shows dashes for its resistance
  // and temperature.
  await field(page, 'Тип слоя 3').selectOption('ventilated-gap')
  // Behind the gap only the mass counts.
  await field(layerCard(page, 4), 'λБ').fill('0,5')
  // At 10 mm this gives 0.01 · 1500 = 15,0 kg/m². The report names ρ as the user's value but not
  // the λБ, which has no effect behind the gap.
  await field(layerCard(page, 4), 'ρ').fill('1500')
  // 300 mm at 0,2 give a resistance of 0.3 / 0.2 = 1,500, the figure expected in the row of this
  // layer.
  await field(layerCard(page, 2), 'λБ').fill('0,2')
  await page.getByText('Расчётные условия').click()
  await field(page, 'Отопительный период, сут').fill('203')
  const { name, bytes } = await downloaded(page, () => button(page, 'Скачать PDF').click())
  expect(name).toBe('Стена- вариант 2-3.pdf')
  // Line and page breaks depend on the layout, so white space is reduced to single spaces. `\s`
  // covers non-breaking spaces too, such as one inside «1 500».
  const text = (await pdfPageTexts(bytes)).join(' ').replace(/\s+/g, ' ')
  for (const part of [
    'Quenvar · Теплотехнический расчёт',
    'внутри 20 °C, 55 % · снаружи −23 °C, 84 %',
    'Сопротивление 1,69 м²·К/Вт Ниже требования',
    '2 Газобетон D500 Значения пользователя: λБ 0,2 300 150,0 1,500 -21,9',
    '4 Наружная штукатурка Значения пользователя: ρ 1 500 кг/м³ 10 15,0 — —',
    'Санитарное требование: 1,24 м²·К/Вт',
    'Сопротивление конструкции ниже базового нормативного значения.',
    'Изменено пользователем: отопительный период 203 сут. Исходные данные: СП 131.13330.2025, таблицы 5.1, 7.1 и 11.1',
    'Кроме значений пользователя: СП 50.13330.2024, приложение М, таблица М.1',
    '1 / 1',
  ])
    expect(text).toContain(part)
})

test('a report that fails says so', async () => {
  // Set before the click, because the library is requested only when a report is made. `times: 1`
  // aborts one request and lets later ones through.
  await page.route('**/pdfmake*', route => route.abort(), { times: 1 })
  await button(page, 'Скачать PDF').click()
  await page.getByRole('alert').getByText('Не удалось создать PDF').waitFor()
})
