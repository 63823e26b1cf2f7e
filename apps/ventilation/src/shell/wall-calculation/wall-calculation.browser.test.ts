import { accessibilityFaults, type ToolPage } from '@marlox/testing'
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import { showPlan } from '../../testing/plan-view.ts'
import { walledOffice } from '../../testing/projects.ts'
import {
  button,
  field,
  openProject,
  openStudioPage,
  savedProject,
  waitForToast,
} from '../../testing/studio-page.ts'
import { calculateWallEnvelope } from '../../wall-calculator/engine/calculate-wall-envelope.ts'
import { defaultWallInput } from '../../wall-calculator/reference/default-input.ts'
import { wallCalculation } from '../../wall-calculator/wall-calculation.ts'

let studio: ToolPage
let page: Page

const dialog = () => page.getByRole('dialog')
const walls = async () => (await savedProject(page)).building!.walls

function buildUp(name: string, layerCount: number) {
  const start = defaultWallInput()
  const input = { ...start, name, layers: start.layers.slice(0, layerCount) }
  return { ...wallCalculation({ input, result: calculateWallEnvelope(input) }), overriddenFields: [] }
}

beforeAll(async () => {
  studio = await openStudioPage()
})
afterAll(() => studio?.close())

// The south and the north wall have build-ups of their own and are selected.
beforeEach(async () => {
  page = await studio.open()
  const plan = await showPlan(page)
  const project = structuredClone(walledOffice())
  const [south, , north] = project.building!.walls
  south!.envelopeCalculation = buildUp('Южная', 4)
  north!.envelopeCalculation = buildUp('Северная', 2)
  await openProject(page, project)
  await plan.click([-3, -6])
  await page.keyboard.down('Shift')
  await plan.click([-3, 6])
  await page.keyboard.up('Shift')
  await button(page, 'Теплотехнический калькулятор').click()
  await dialog().getByText('У выбранных стен разные составы').waitFor()
})

test('one of two build-ups is changed, applied with its thickness, and undone', {
  timeout: 90_000,
}, async () => {
  await button(dialog(), /Северная · 2 слоёв/).click()
  await dialog().getByText('Ниже требования').waitFor()
  await button(dialog(), 'Добавить слой снаружи').click()
  await field(dialog(), 'Населённый пункт').fill('новосибирск')
  await page.keyboard.press('Enter')
  await dialog().getByText('Соответствует').waitFor()
  await dialog().getByRole('img', { name: 'Распределение температуры по толщине конструкции' }).waitFor()
  expect(await accessibilityFaults(page)).toEqual([])

  await dialog().getByLabel('Изменить геометрическую толщину на 415 мм').check()
  await button(dialog(), 'Применить к выбранным').click()
  await waitForToast(page, 'Расчёт применён к 2 стенам')
  const [south, east, north] = await walls()
  for (const wall of [south!, north!]) {
    expect(wall.thermalResistance).toBeCloseTo(4.29, 2)
    expect(wall).toMatchObject({ thicknessMm: 415, envelopeCalculation: { input: { name: 'Северная' } } })
    expect(wall.envelopeCalculation!.input.climate.region).toBe('Новосибирская область')
  }
  expect(east!.envelopeCalculation).toBeUndefined()

  await page.keyboard.press('Control+z')
  expect((await walls())[0]).toMatchObject({
    thicknessMm: east!.thicknessMm,
    envelopeCalculation: { input: { name: 'Южная' } },
  })
})

test('a thickness that the openings cannot bear is refused, and the form stays', {
  timeout: 90_000,
}, async () => {
  await button(dialog(), 'Новый расчёт').click()
  await field(dialog(), 'Толщина').nth(1).fill('30000')
  await dialog()
    .getByLabel(/Изменить геометрическую толщину/)
    .check()
  await button(dialog(), 'Применить к выбранным').click()
  await waitForToast(page, 'Расчёт не применён.')
  await button(dialog(), 'Отмена').click()
  expect((await walls())[0]!.envelopeCalculation!.input.name).toBe('Южная')
})
