import { accessibilityFaults, type ToolPage } from '@marlox/testing'
import { createDefaultProject, type ProjectFile } from '@marlox/ventilation-core'
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, it, onTestFinished } from 'vitest'
import { showPlan } from '../testing/plan-view.ts'
import { underlay } from '../testing/projects.ts'
import {
  button,
  calculate,
  field,
  openProject,
  openStudioPage,
  savedProject,
} from '../testing/studio-page.ts'

let studio: ToolPage
beforeAll(async () => {
  studio = await openStudioPage()
  await studio.page.setViewportSize({ width: 1250, height: 720 })
})
afterAll(() => studio.close())

async function openPlan(project?: ProjectFile) {
  const page = await studio.open()
  if (project) await openProject(page, project)
  return { page, ...(await showPlan(page)) }
}

const measured = (page: Page) => () => page.locator('[data-measurement-field]').inputValue()
const overlay = (page: Page, name: string) => page.locator(`[data-overlay=${name}]`)

it('draws a duct of a typed length; Escape ends the line, and then the tool', async () => {
  const { page, click, hover } = await openPlan()
  await page.keyboard.press('l')
  await click([-8, 5])
  await hover([-4, 5])
  await expect.poll(measured(page)).toBe('4000')
  await page.keyboard.type('1250\n')
  await hover([-6.75, 8])
  await expect.poll(measured(page)).toBe('3000')

  await page.keyboard.press('Escape')
  await hover([7.1, 0])
  await overlay(page, 'snap-marker').waitFor({ state: 'attached' })
  expect(await measured(page)()).toBe('—')
  await page.keyboard.press('Escape')
  await overlay(page, 'select-cursor').waitFor({ state: 'attached' })
  const drawn = (await savedProject(page)).nodes.slice(6).map(({ position }) => [position.x, position.y])
  expect(drawn).toEqual([
    [-8, 5],
    [-6.75, 5],
  ])
})

it('loses no digit typed before the pointer has moved, or before the next picture', async () => {
  const { page, click, onPage } = await openPlan()
  await page.keyboard.press('l')
  await click([-8, 5])
  await page.keyboard.type('15')
  // From here on no picture is made.
  await page.evaluate(() => {
    window.requestAnimationFrame = () => 0
  })
  await page.mouse.move(...onPage([0, 5]))
  await page.keyboard.type('00\n1000\n')
  await expect.poll(() => field(page, 'X').inputValue()).toBe('-5500')
})

it('selects by a rectangle that ends outside the view, and moves by press, travel, press', async () => {
  const { page, click, hover } = await openPlan()
  await hover([5, 1])
  await page.mouse.down()
  await page.mouse.move(1240, 700, { steps: 2 })
  await overlay(page, 'contain-marquee').waitFor()
  await page.mouse.up()
  await page.getByText('Диффузор 1').waitFor()

  await page.keyboard.press('m')
  await click([7, 0])
  await hover([7, -2])
  await expect.poll(measured(page)).toBe('2000')
  await page.keyboard.press('ArrowUp')
  await page.getByText('Перемещение по оси Z').waitFor()
  await page.keyboard.type('400\n')
  await expect.poll(() => field(page, 'Z').inputValue()).toBe('2600')
})

it('pans with the right button, and opens the menu of an underlay with a right click only', async () => {
  const { page, rightClick, hover } = await openPlan({
    ...createDefaultProject(),
    underlays: [underlay('plan')],
  })
  await rightClick([5, 5])
  await page.getByRole('menuitem', { name: 'Задать высоту' }).click()
  await field(page, 'Отметка Z').fill('-')
  await page.keyboard.press('Enter')
  await page.getByText('Введите целую отметку в миллиметрах').waitFor()
  expect(await accessibilityFaults(page)).toEqual([])
  await page.keyboard.type('1a500\n')
  await page.getByRole('dialog').waitFor({ state: 'detached' })
  expect((await savedProject(page)).underlays[0]!.position.z).toBe(-1.5)

  await rightClick([5, 5])
  await page.getByRole('menuitem', { name: 'Заблокировать перемещение' }).click()
  await rightClick([5, 5])
  expect(await page.getByRole('menuitem', { name: 'Задать высоту' }).isDisabled()).toBe(true)
  await page.keyboard.press('Escape')
  await page.getByRole('menu').waitFor({ state: 'detached' })

  await hover([5, 5])
  await page.mouse.down({ button: 'right' })
  await hover([6, 6])
  await overlay(page, 'pan-cursor').waitFor({ state: 'attached' })
  await page.mouse.up({ button: 'right' })
  await overlay(page, 'select-cursor').waitFor({ state: 'attached' })
  expect(await page.getByRole('menu').count()).toBe(0)
})

it('paints the model, and anew when it changes or the graphics card comes back', async () => {
  const { page, onPage } = await openPlan()
  const [x, y] = onPage([3, 2])
  const duct = async () =>
    (await page.screenshot({ clip: { x: x - 8, y: y - 8, width: 16, height: 16 } })).toString('base64')
  const asLine = await duct()
  await button(page, '3D').click()
  await expect.poll(duct).not.toBe(asLine)
  await button(page, 'Схема').click()
  await expect.poll(duct).toBe(asLine)

  const card = await page.evaluateHandle(
    () => document.querySelector('canvas')!.getContext('webgl2')!.getExtension('WEBGL_lose_context')!,
  )
  await card.evaluate(card => card.loseContext())
  await page.getByRole('alert').getByText('Видеокарта перестала отвечать').waitFor()
  await card.evaluate(card => card.restoreContext())
  await expect.poll(duct).toBe(asLine)
})

it('says that the model cannot be shown without WebGL 2, and goes on calculating and saving', async () => {
  const blind = await openStudioPage({ webgl: false })
  onTestFinished(blind.close)
  const page = await blind.open()
  await page.getByRole('alert').getByText('нужен WebGL 2').waitFor()
  await button(page, 'Уместить всё').click()
  await calculate(page)
  expect((await savedProject(page)).result?.converged).toBe(true)
})
