import { accessibilityFaults } from '@marlox/testing'
import { pdfDocument, pdfPageTexts } from '@marlox/testing/pdf'
import { type ProjectFile, wholeMm } from '@marlox/ventilation-core'
import { expect, onTestFinished, test } from 'vitest'
import { showIsometry } from './testing/isometric-view.ts'
import { showPlan } from './testing/plan-view.ts'
import {
  button,
  calculate,
  chooseFile,
  chooseProjectFile,
  downloaded,
  field,
  openStudioPage,
  reloadStudio,
  savedProject,
  sidePanel,
  waitForToast,
} from './testing/studio-page.ts'

test('a designer goes from a PDF plan to the exported calculation, and finds the work again', async () => {
  const studio = await openStudioPage('unpainted')
  onTestFinished(studio.close)
  await studio.page.setViewportSize({ width: 1250, height: 720 })
  const page = await studio.open()
  const { keyboard } = page
  const { click, hover, rightClick } = await showPlan(page)
  const panel = sidePanel(page)
  const enter = (text: string) => keyboard.type(`${text}\n`)
  const showTab = (name: string) => page.getByRole('tab', { name }).click()
  async function retype(label: string, text: string) {
    await field(page, label).click({ clickCount: 3 })
    await keyboard.type(text)
  }

  // The plan: what lies 4 m apart on it is 2 m in truth.
  const plan = { name: 'План.pdf', mimeType: 'application/pdf', buffer: pdfDocument(2) }
  await chooseFile(page, plan, () => button(page, 'Подложка').click())
  await button(page.getByRole('dialog'), '2').click()
  await button(page, 'Импортировать').click()
  await waitForToast(page, 'Страница 2 из 2 добавлена')
  await panel.getByRole('heading', { name: 'План.pdf · стр. 2' }).waitFor()
  await rightClick([1, 6])
  await page.getByRole('menuitem', { name: 'Задать масштаб' }).click()
  await click([1, 6])
  await click([5, 6])
  await enter('2000')
  await expect.poll(() => field(page, 'Ширина').inputValue()).toBe('5000')

  // Four walls, the last closed by pointing.
  await keyboard.press('w')
  await click([-8, -6])
  await hover([-2, -6])
  await enter('16000')
  await hover([7, 0])
  await enter('13000;90')
  await hover([0, 7])
  await enter('16000')
  await click([-8, -6])
  await keyboard.press('Escape')
  await keyboard.press('Escape')

  // A window, and its copy by a tap of Ctrl.
  const space = await showIsometry(page)
  const measured = () => page.locator('[data-measurement-field]').getAttribute('aria-label')
  await keyboard.press('d')
  await space.hover([0, 0, 0])
  await expect.poll(measured).toMatch(/^Размер/)
  await enter('1500;1400')
  await space.hover([-8.125, 5, 1])
  await expect.poll(measured).toMatch(/^Положение окна/)
  await enter('1000;900')
  await keyboard.press('m')
  await space.click([-8, 5.4, 1.6])
  await keyboard.press('Control')
  await space.hover([-8.125, 2, 1])
  await expect.poll(measured).toMatch(/^Копия окна/)
  await enter('3000;900')
  await keyboard.press('Escape')

  await showPlan(page)
  await showTab('Уровни')
  await button(page, 'Добавить уровень').click()

  // Two systems on the new level, each from a source to a terminal.
  for (const [y, kind] of [
    [4, 'Приточный терминал'],
    [-4, 'Вытяжной терминал'],
  ] as const) {
    await showTab('Сети')
    await button(page, 'Добавить сеть').click()
    await waitForToast(page, 'Создана сеть')
    await showTab('Свойства')
    await keyboard.press('u')
    await click([-6, y])
    await keyboard.press('p')
    await field(page, 'Тип точки').first().selectOption({ label: kind })
    await click([-1, y])
    await keyboard.press('l')
    await click([-6, y])
    await hover([-3, y])
    await enter('5000')
    await keyboard.press('Space')
    await click([-1, y])
    await retype('Расход воздуха', '150')
  }
  await click([-3, -4])
  await retype('Диаметр', '100')
  const narrowDuct = (await panel.getByRole('heading').textContent())!
  await field(page, 'Активная сеть').selectOption({ label: 'П1' })

  // The diagnostic leads to the narrow duct: its system is active, and it lies in the middle of the view.
  await calculate(page)
  await panel.getByText('Нужны исправления').waitFor()
  expect(await accessibilityFaults(page)).toEqual([])
  await button(panel, /фиксированное/)
    .first()
    .click()
  await panel.getByRole('heading', { name: narrowDuct }).waitFor()
  expect(await field(page, 'Активная сеть').locator(':checked').textContent()).toBe('Сеть 2')
  await click([-3, 2])
  await panel.getByText('Ничего не выбрано').waitFor()
  await click([0, 0])
  await panel.getByRole('heading', { name: narrowDuct }).waitFor()

  await button(page, 'Результат').click()
  const exported = async (name: string) => (await downloaded(page, () => button(page, name).click())).bytes
  expect((await pdfPageTexts(await exported('Отчёт PDF'))).join()).toContain('Ø100')
  expect((await exported('Таблицы XLSX')).includes('xl/worksheets/sheet3.xml')).toBe(true)
  expect((await exported('Модель IFC4')).toString().match(/IFCFLOWSEGMENT\(/g)).toHaveLength(7)

  const saved = await savedProject(page)
  expect(outline(saved)).toEqual({
    corners: ['-8000;-6000', '8000;-6000', '8000;7000', '-8000;7000'],
    windows: ['1500×1400 at 875', '1500×1400 at 5375'],
    levelsM: [0, 3, 6],
    points: [
      'source -6000;4000;6000',
      'supply -1000;4000;6000',
      'source -6000;-4000;6000',
      'exhaust -1000;-4000;6000',
    ],
  })

  // The file takes back what was changed after it, and the draft follows it from the next edit.
  await retype('Название проекта', 'Ошибка')
  await chooseProjectFile(page, JSON.stringify(saved), true)
  await page.getByText('Открыт из файла').waitFor()
  // A system is shown unless it is hidden, and opening drops the flag that only says so.
  const opened = {
    ...saved,
    systems: saved.systems.map(system => ({ ...system, objectsVisible: undefined })),
  }
  expect(await savedProject(page)).toEqual(opened)
  await retype('Название проекта', 'Склад')
  await page.getByText('Сохранено локально').waitFor()
  await reloadStudio(page)
  await panel.getByText('Нужны исправления').waitFor()
  expect(await savedProject(page)).toEqual({ ...opened, name: 'Склад', updatedAt: expect.any(String) })
})

/** What was drawn on top of the project that the studio starts with. */
function outline({ building, floors, nodes }: ProjectFile) {
  const mm = (...metres: number[]) => metres.map(wholeMm).join(';')
  return {
    corners: building?.vertices.map(({ position: { x, y } }) => mm(x, y)),
    windows: building?.openings?.map(
      ({ widthMm, heightMm, startOffsetM }) => `${widthMm}×${heightMm} at ${mm(startOffsetM)}`,
    ),
    levelsM: floors.map(({ elevationM }) => elevationM),
    points: nodes.slice(6).map(({ kind, position: { x, y, z } }) => `${kind} ${mm(x, y, z)}`),
  }
}
