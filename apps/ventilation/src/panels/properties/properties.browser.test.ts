/*
 * Drives the properties panel in a real browser: objects are picked on the plan, values typed into
 * fields, and the outcome read both from the fields and from the saved project. The studio is
 * opened once for the file and each test gets its own page. Between them the tests cover refused
 * numbers, undo steps, text that must stay with its object, and editing by groups.
 */
import { accessibilityFaults, type ToolPage } from '@marlox/testing'
import { createDefaultProject } from '@marlox/ventilation-core'
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import { showPlan } from '../../testing/plan-view.ts'
import { walledOffice } from '../../testing/projects.ts'
import {
  button,
  calculate,
  field,
  openProject,
  openStudioPage,
  savedProject,
  sidePanel,
  waitForToast,
} from '../../testing/studio-page.ts'

let studio: ToolPage
/**
 * Replaced before each test, so the helpers below must read it when called and not keep a copy.
 */
let page: Page
beforeAll(async () => {
  studio = await openStudioPage('unpainted')
})
afterAll(() => studio.close())
beforeEach(async () => {
  page = await studio.open()
})

const togglePanel = () => button(page, /Открыть панель свойств/).click()

/** Key by key, as a user does: every keystroke reaches the project. Answers what the field shows once left. */
async function retype(label: string, text: string): Promise<string> {
  // The field is emptied first, so the typed text is not joined to the old one. The blur is what
  // makes a refused text give way to the last good value, which is why the answer is read after
  // it.
  const input = field(page, label)
  await input.fill('')
  await input.pressSequentially(text)
  await input.blur()
  return input.inputValue()
}

test('a duct and a terminal take good numbers only', async () => {
  // It cuts away what is lower than a metre, as the terminal is on the way to its new height.
  const bottom = { elevationM: 1, mode: 'clipped' } as const
  await openProject(page, {
    ...createDefaultProject(),
    sectionPlanes: { top: { elevationM: 9, mode: 'off' }, bottom },
  })
  const plan = await showPlan(page)
  await calculate(page)
  await togglePanel()
  await plan.click([0.5, 0])
  // Waiting for the calculated flow makes sure that the result is in the panel before the diameter
  // is typed over.
  await sidePanel(page).getByText('1152 м³/ч').waitFor()
  // Empty, zero and absurdly large texts must each fall back to the calculated diameter of 315.
  for (const text of ['', '0', '9e99']) expect(await retype('Диаметр', text)).toBe('315')
  await field(page, 'Форма сечения').selectOption('rectangular')
  await retype('Ширина', '450')

  await plan.click([3, 4])
  // A text that is no number leaves Y at 4000, while a negative X is kept, as coordinates have no
  // lower limit.
  expect([await retype('Y', 'abc'), await retype('X', '-1500')]).toEqual(['4000', '-1500'])
  expect(await retype('Z', '2800')).toBe('2800')
  expect(await retype('Коэффициент сопротивления ζ', '0,04')).toBe('0,04')
  expect(await accessibilityFaults(page)).toEqual([])
  const { segments, nodes } = await savedProject(page)
  // The section was edited by hand, so its mode must have become fixed. The height of 200 was
  // never typed: it is the default that came with the rectangular shape.
  expect(segments[1]).toMatchObject({ sizeMode: 'fixed', section: { widthMm: 450, heightMm: 200 } })
  expect(nodes[4]).toMatchObject({ position: { x: -1.5, y: 4, z: 2.8 }, diffuserResistanceK: 0.04 })
})

test('a refused or emptied number leaves the one before it, and a visit to a field is one step of the history', async () => {
  await openProject(page, walledOffice())
  // Its result outlasts a refused text, too, and must not take the panel from who is typing.
  await calculate(page)
  await togglePanel()
  const plan = await showPlan(page)
  /** As a user does, who does not empty the field first. */
  async function typeOver(label: string, keys: string[]) {
    // The click only focuses the field; the keys then go to whatever has the focus, and Tab leaves
    // it.
    await field(page, label).click()
    for (const key of keys) await page.keyboard.press(key)
    await page.keyboard.press('Tab')
  }
  // Taken before any edit, to compare the ducts with it after the refused texts and again after
  // undoing.
  const before = await savedProject(page)

  await plan.drag([-6.6, -5.2], [-4.2, -6.8])
  await sidePanel(page).getByText('ОКНО', { exact: true }).waitFor()
  const height = await field(page, 'Высота').inputValue()
  await typeOver('Высота', [...'2500'])
  expect(await field(page, 'Высота').inputValue()).toBe(height)
  await plan.click([0.5, 0])
  // Deletes from the end key by key, which leaves a three-digit diameter empty.
  await typeOver('Диаметр', ['End', ...Array(3).fill('Backspace')])
  expect((await savedProject(page)).segments).toEqual(before.segments)
  // Nothing to undo: neither the refused height nor the emptied diameter may leave a step behind.
  expect(await button(page, 'Отменить').isDisabled()).toBe(true)

  await typeOver('Диаметр', [...'160'])
  await plan.click([3, 4])
  await typeOver('Название', [...'Grille'])
  // Nine keystrokes in two fields make two steps. After the first undo one must remain, after the
  // second none.
  for (const steps of [1, 2]) {
    await button(page, 'Отменить').click()
    expect(await button(page, 'Отменить').isDisabled()).toBe(steps === 2)
  }
  expect((await savedProject(page)).segments).toEqual(before.segments)
})

test('a wall with windows can be given a height through the refused ones on the way', async () => {
  await openProject(page, walledOffice())
  const plan = await showPlan(page)
  await plan.click([-3, -6])
  // The wall has no height of its own yet, so there is nothing to return to the next level.
  expect(await button(page, 'До следующего уровня').isDisabled()).toBe(true)
  // Typing 2750 passes through 2, 27 and 275, which must not stop the typing. The 900 is refused
  // as a final value, so the field goes back to 2750.
  expect([await retype('Высота', '2750'), await retype('Высота', '900')]).toEqual(['2750', '2750'])
  await retype('Масса 1 м²', '250')
  // 2.75 m × 250 kg/m² gives 687.5 kg per metre, and the 16 m of the wall make 11000 kg.
  expect(await sidePanel(page).getByRole('definition').allTextContents()).toEqual(['687,5 кг/м', '11000 кг'])
  // The hint would go by the clock, on a busy machine before it is seen.
  await page.evaluate('performance.now = (now => () => now)(performance.now())')
  // Playwright's own checks are skipped by force, since the button is expected to answer the press
  // with a reason and not to delete.
  await button(page, 'Удалить стену').click({ force: true })
  await page.getByText('Перемещение и удаление стен доступны в режиме редактирования').waitFor()

  // What was typed for the window is its own, although the field is left by choosing another object.
  await plan.drag([-6.6, -5.2], [-4.2, -6.8])
  await sidePanel(page).getByText('ОКНО', { exact: true }).waitFor()
  // The saved sill of 1.1 m equals the typed 1100 mm, as this wall's base is at 0.
  await retype('Абсолютная отметка', '1100')
  await retype('R', '-1')
  await waitForToast(page, 'R указывается положительным числом')
  // Filled but not left: the click on the wall is what takes the focus away. The value must go to
  // the window, and the wall's own R must still be empty.
  await field(page, 'R').fill('0,6')
  await plan.click([-3, -6])
  expect(await field(page, 'R').inputValue()).toBe('')

  await togglePanel()
  await plan.drag([7.2, 1], [8.8, -1])
  await togglePanel()
  await field(page, 'Заполнение проёма').selectOption('hidden')
  await field(page, 'Готовый вариант R').selectOption({ label: 'Дверь с терморазрывом · R 1,00' })
  // The second window keeps its sill of 0.9, which shows that the edits reached the selected one
  // only. The empty object matches any opening and just holds the third place.
  expect((await savedProject(page)).building!.openings).toMatchObject([
    { sillHeightM: 1.1, thermalResistance: 0.6 },
    { sillHeightM: 0.9 },
    {},
    { fillVisible: false, thermalResistance: 1 },
  ])
})

test('several objects are edited group by group', async () => {
  const office = walledOffice()
  const sizes = [
    [300, 200],
    [400, 250],
  ]
  // Gives neighbouring ducts different sizes, so a width applied to all can be told apart from a
  // whole section applied to all.
  const segments = office.segments.map((segment, index) => {
    const [widthMm, heightMm] = sizes[index % 2]!
    return { ...segment, section: { shape: 'rectangular' as const, widthMm, heightMm } }
  })
  // The first duct keeps the section it has in walledOffice, yet is expected to end up like
  // segments[0]: the 300 × 200 there is also the default for a duct that becomes rectangular.
  await openProject(page, { ...office, segments: [office.segments[0]!, ...segments.slice(1)] })
  const plan = await showPlan(page)
  await plan.drag([7.6, 7.5], [-9, -7])
  const open = (group: string) => button(sidePanel(page), group).click()

  await open('Воздуховоды 5')
  await field(page, 'Форма сечения').selectOption('rectangular')
  // Heights and widths still differ after the shape is made common, so the width field must
  // announce mixed values.
  expect(await field(page, 'Ширина').getAttribute('placeholder')).toBe('Разные')
  await retype('Ширина', '500')
  await open('Терминалы 3')
  await retype('Расход воздуха', '50')
  await open('Стены 3')
  await retype('Масса 1 м²', '200')
  await sidePanel(page).getByText('26400 кг').waitFor()

  await open('Окна 3')
  // Two ways of leaving the field, each with its own answer. After No the names must be as before,
  // so the second round meets the same question about 2 of 3 windows. In that round the press on
  // the plan leaves the field, and the question must survive it.
  for (const [name, leave, answer] of [
    ['ОК-2', () => page.keyboard.press('Enter'), 'Нет'],
    // The drawing would take another object, or none, for what is selected.
    ['ОК-1', () => plan.click([0, 9]), 'Да'],
  ] as const) {
    await field(page, 'Имя').fill(name)
    await leave()
    await page.getByText('Общее имя будет применено к 2 объектам из 3.').waitFor()
    await button(page, answer).click()
  }
  expect(await accessibilityFaults(page)).toEqual([])

  const saved = await savedProject(page)
  // Every duct has the new width of 500 but its own height, 200 or 250.
  expect(saved.segments).toMatchObject(
    segments.map(({ section }) => ({ sizeMode: 'fixed', section: { ...section, widthMm: 500 } })),
  )
  // Nodes without an airflow contribute an empty array and vanish, so exactly the three terminals
  // remain.
  expect(saved.nodes.flatMap(node => node.airflowLps ?? [])).toEqual([50, 50, 50])
  // The refused ОК-2 appears nowhere, and the third window and the opening keep their names.
  expect(saved.building!.openings!.map(({ name }) => name)).toEqual(['ОК-1', 'ОК-1', 'Окно 3', 'Проём 1'])
})
