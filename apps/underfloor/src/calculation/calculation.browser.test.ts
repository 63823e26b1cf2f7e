import { stopClock } from '@marlox/testing'
import { expect, test } from 'vitest'
import { underfloorPage } from '../testing/underfloor-page.ts'

const floor = underfloorPage()

const DEFAULT_FIGURES =
  'P↑ = 99,1 Вт/м² · Средняя температура поверхности пола = 28,9 °C · Температурная гребёнка = 2,5 °C'

const holdRequests = (isHeld: boolean) =>
  floor.page.evaluate(held => {
    workerTraffic.isHeld = held
  }, isHeld)

test('the built page is answered by the compiled module', async () => {
  expect(await floor.drawing()).toContain(DEFAULT_FIGURES)
  expect((await floor.traffic()).replies).toMatchObject([
    { backend: 'module', elapsedMs: expect.any(Number) },
  ])
})

test('without the module the built-in solver gives the same figures', async () => {
  const module = /\/Underfloor_heating\/assets\/underfloor-section-[\w-]+\.wasm$/
  await floor.page.context().route(module, route => route.fulfill({ status: 404 }), { times: 1 })
  await floor.reload()
  expect(await floor.drawing()).toContain(DEFAULT_FIGURES)
  expect((await floor.traffic()).replies).toMatchObject([{ backend: 'built-in' }])
})

test('a burst of edits is one request to the same worker, and a known floor none', async () => {
  await floor.choice('Основной шаг тёплого пола').evaluate(async (select: HTMLSelectElement) => {
    for (const spacing of ['100', '300', '200']) {
      select.value = spacing
      select.dispatchEvent(new Event('change', { bubbles: true }))
      await Promise.resolve()
    }
  })
  await floor.calculated()
  await floor.choice('Основной шаг тёплого пола').selectOption('150')
  expect(await floor.drawing()).toContain(DEFAULT_FIGURES)
  expect(await floor.traffic()).toMatchObject({
    started: 1,
    requests: [{ input: { spacingMm: 150 } }, { input: { spacingMm: 200 } }],
  })
})

test('an edit ends a busy worker, and no earlier figure is shown meanwhile', async () => {
  await holdRequests(true)
  await floor.enter('Стяжка, всего', '80')
  await expect.poll(async () => (await floor.traffic()).requests).toHaveLength(2)
  expect(await floor.drawing()).toContain(DEFAULT_FIGURES.replace(/\d+,\d/g, '…'))
  expect(await floor.page.getByLabel('График температуры верха стяжки', { exact: true }).count()).toBe(0)

  await holdRequests(false)
  await floor.enter('Стяжка, всего', '15')
  await floor.status('Н/Д — Проверьте размеры разреза').waitFor()
  expect(await floor.drawing()).toContain(DEFAULT_FIGURES.replace(/\d+,\d/g, 'Н/Д'))
  expect(await floor.traffic()).toMatchObject({ started: 2, ended: 1 })
})

test('a calculation during which the machine has slept still has all of its time', async () => {
  const { clock } = floor.page
  await stopClock(floor.page)
  await holdRequests(true)
  await floor.enter('Стяжка, всего', '80')
  await clock.runFor(1000)
  expect((await floor.traffic()).requests).toHaveLength(2)
  await clock.fastForward('08:00:00')
  await clock.runFor(60_000)
  await floor.status('Рассчитывается температура поверхности…').waitFor()
  await clock.runFor(60_000)
  await floor.status('Н/Д — Фоновый расчёт превысил время ожидания').waitFor()
  await clock.resume()
})

test('a worker that does not start is said to have failed, and the next edit tries again', async () => {
  await floor.page.context().route('**/underfloor-section.worker*', route => route.abort(), { times: 1 })
  await floor.reload()
  await floor.status('Н/Д — Ошибка фонового расчёта').waitFor()
  await floor.enter('Стяжка, всего', '80')
  await floor.enter('Стяжка, всего', '70')
  await floor.calculated()
  expect(await floor.drawing()).toContain(DEFAULT_FIGURES)
})

test('the automatic choice is taken into the settings and starts nothing more; a failed one changes nothing', async () => {
  const { page } = floor
  await page.getByRole('tab', { name: 'Ручной подбор' }).press('ArrowLeft')
  await floor.status('Введите положительную требуемую мощность P.').first().waitFor()
  expect(await floor.drawing()).toContain(DEFAULT_FIGURES)

  await page.getByRole('checkbox', { name: 'Автоматический подбор: труба' }).check()
  await page.getByRole('checkbox', { name: 'Автоматический подбор: основной шаг' }).check()
  await floor.field('Площадь контура тёплого пола').fill('16,0')
  await floor.enter('Требуемая мощность пола', '100')
  await floor.calculated()
  await floor.status('Подбор завершён. Цель поверхности: 29 °C').waitFor()
  const chosen = { pipeDiameterMm: 16, pipeWallMm: 2.2, spacingMm: 200, supplyC: 49, returnC: 39 }
  await expect.poll(floor.state).toMatchObject({ settings: chosen, areaM2: 16, loadWm2: 100 })
  await page.getByText('16×2,2 (16×2) мм').waitFor()
  for (const control of [floor.choice('Труба'), floor.field('Подача')])
    expect(await control.isDisabled()).toBe(true)

  await floor.field('Площадь контура тёплого пола').fill('0,1')
  await floor.calculated()
  await floor.status('Не найден вариант').first().waitFor()
  await floor.status('Нет данных для оценки контура.').waitFor()
  expect((await floor.state()).settings).toMatchObject(chosen)
  const { requests } = await floor.traffic()
  expect(
    requests.filter(({ selection }) => selection?.loadWm2 === 100 && selection.areaM2 === 16),
  ).toHaveLength(1)
})

test('a selection without a variant points out the boxes that would give it more', async () => {
  await floor.page.getByRole('tab', { name: 'Автоматический подбор' }).click()
  await floor.field('Площадь контура тёплого пола').fill('60')
  await floor.enter('Требуемая мощность пола', '60')
  await floor.status('Отметьте «Автоматический подбор» под трубой и основным шагом.').first().waitFor()
  const box = (name: string) => floor.page.getByRole('checkbox', { name: `Автоматический подбор: ${name}` })
  const outlined = () =>
    floor.page
      .locator('.ui-check')
      .evaluateAll(labels => labels.map(label => getComputedStyle(label).outlineStyle))
  expect(await outlined()).toEqual(['solid', 'solid'])
  await box('труба').check()
  await floor.status('Отметьте «Автоматический подбор» под основным шагом.').first().waitFor()
  expect(await outlined()).toEqual(['none', 'solid'])
  await box('основной шаг').check()
  await floor.field('Площадь контура тёплого пола').fill('30')
  await floor.status('Подбор завершён').waitFor()
  expect(await outlined()).toEqual(['none', 'none'])
  await floor.enter('Требуемая мощность пола', '1500')
  await floor.status('Проверьте и требуемую мощность: она задаётся на 1 м² пола.').first().waitFor()
})

test('what half a number chose goes with it when the whole one has no variant', async () => {
  const load = floor.field('Требуемая мощность пола')
  await floor.page.getByRole('tab', { name: 'Автоматический подбор' }).click()
  await floor.enter('Площадь контура тёплого пола', '16')
  for (const text of ['250', '']) {
    await load.fill('25')
    await floor.status('Подбор завершён').waitFor()
    expect(await floor.field('Подача').inputValue()).not.toBe('45')
    await load.fill(text)
    await load.press('Tab')
    await floor.status('Не найден вариант').first().waitFor()
    expect(await load.inputValue()).toBe('250')
    expect(await floor.field('Подача').inputValue()).toBe('45')
    expect(await floor.drawing()).toContain(DEFAULT_FIGURES)
    expect((await floor.state()).settings).toMatchObject({ supplyC: 45, returnC: 35 })
  }
})

test('water that is too hot for a floor is a warning wherever its figures stand', async () => {
  await floor.choice('Напольное покрытие').selectOption('laminate:9')
  await floor.choice('Тип стяжки').selectOption('semiDry')
  await floor.page.getByRole('tab', { name: 'Автоматический подбор' }).click()
  await floor.field('Площадь контура тёплого пола').fill('10')
  await floor.field('Требуемая мощность пола').fill('100')
  const warning = floor.status('Подача 74,32 °C слишком горяча для тёплого пола')
  await expect.poll(() => warning.count()).toBe(2)
  expect(await floor.status('Подбор завершён').count()).toBe(0)
  await floor.page.getByRole('tab', { name: 'Ручной подбор' }).click()
  await expect.poll(() => warning.count()).toBe(1)
  await floor.enter('Подача', '60')
  await warning.waitFor({ state: 'detached' })
})

test('water that cools before the room has its heat is a warning, and never the choice', async () => {
  await floor.choice('Напольное покрытие').selectOption('tile:11')
  await floor.choice('Перепад температур ΔT').selectOption('15')
  await floor.enter('Подача', '33')
  await floor.status('Обратка 18 °C слишком холодна').waitFor()

  await floor.page.getByRole('tab', { name: 'Автоматический подбор' }).click()
  await floor.field('Площадь контура тёплого пола').fill('16')
  await floor.enter('Требуемая мощность пола', '25')
  await floor.status('Подбор завершён').waitFor()
  expect((await floor.state()).settings.returnC).toBeGreaterThan(22.6)
  await floor.field('Требуемая мощность пола').fill('2')
  await floor.status('вода едва теплее пола').first().waitFor()
})
