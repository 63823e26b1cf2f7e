import { accessibilityFaults, type ToolPage } from '@marlox/testing'
import { createDefaultProject, type ProjectFile, wholeMm } from '@marlox/ventilation-core'
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, it } from 'vitest'
import { showPlan } from '../testing/plan-view.ts'
import { underlay } from '../testing/projects.ts'
import { field, openProject, openStudioPage, savedProject } from '../testing/studio-page.ts'

let studio: ToolPage
beforeAll(async () => {
  studio = await openStudioPage('unpainted')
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

it('leads a typed length to where the hand was, not to where it went on while the browser was busy', async () => {
  const { page, click, onPage } = await openPlan()
  await page.keyboard.press('l')
  await click([-8, 5])
  // What a busy browser makes of a move, a typed length and another move.
  await page.locator('[data-viewport] [role=img]').evaluate(
    async (view, places) => {
      const move = ([clientX, clientY]: readonly [number, number], coalescedEvents: PointerEvent[] = []) =>
        new PointerEvent('pointermove', { clientX, clientY, isPrimary: true, bubbles: true, coalescedEvents })
      const later = () => new Promise(done => setTimeout(done, 5))
      const aimed = move(places[0]!)
      await later()
      const keys = ['1', '0', '0', '0', 'Enter'].map(
        key => new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true }),
      )
      await later()
      const left = move(places[1]!)
      view.dispatchEvent(move(places[1]!, [aimed, left]))
      for (const key of keys) document.body.dispatchEvent(key)
    },
    [onPage([-4, 5]), onPage([-8, 0])],
  )
  await expect.poll(() => field(page, 'X').inputValue()).toBe('-7000')
})

it('scales a plan, takes a rectangle of walls from the keys, and ends a branch at its height in a terminal', async () => {
  // A sheet that is 84.1 m wide in truth.
  const { page, click, hover, rightClick, onPage } = await openPlan({
    ...createDefaultProject(),
    underlays: [underlay('plan', { position: { x: -5, y: -2, z: 0 } })],
  })
  const { keyboard } = page
  const enter = (text: string) => keyboard.type(`${text}\n`)
  await rightClick([4, 2])
  // The menu is gone at the second click, which must not be an end of the scale.
  await page.getByRole('menuitem', { name: 'Задать масштаб' }).dblclick()
  await page.getByRole('menu').waitFor({ state: 'detached' })
  // A hand hits whole pixels.
  for (const xM of [-4.37, -4.37 + 72 / 8.41]) {
    const [x, y] = onPage([xM, 2.23])
    await page.mouse.click(Math.round(x), Math.round(y))
  }
  await enter('72000')
  await page.getByText('Подложка откалибрована по 72000 мм').waitFor()

  await keyboard.press('w')
  await click([-8, -8])
  await hover([-7, -8])
  for (const text of ['6000', '3000;90', '6000;90', '3000;90']) await enter(text)
  await keyboard.press('Escape')

  await keyboard.press('l')
  await click([1, 0])
  await hover([1, -2])
  await enter('3000')
  await keyboard.press('p')
  await click([1.1, -3.1])

  const { underlays, building, nodes, segments } = await savedProject(page)
  expect(Math.abs(underlays[0]!.widthM / 84.1 - 1)).toBeLessThan(0.005)
  expect(building!.walls.map(({ thicknessMm }) => thicknessMm)).toEqual([250, 250, 250, 250])
  expect(building!.vertices.map(({ position }) => [position.x, position.y].map(wholeMm))).toEqual([
    [-8000, -8000],
    [-2000, -8000],
    [-2000, -5000],
    [-8000, -5000],
  ])
  const [end] = nodes.filter(({ position }) => wholeMm(position.y) === -3000)
  expect(end).toMatchObject({ kind: 'supply', airflowLps: 100, position: { z: 3 } })
  expect(segments.filter(({ endNodeId }) => endNodeId === end!.id)).toHaveLength(1)
  expect(nodes).toHaveLength(8)
})

it('selects by a rectangle that ends outside the view, and moves by press, travel, press', async () => {
  const { page, click, hover } = await openPlan()
  await page.keyboard.press('Control+a')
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
  for (const text of ['-', '-1,5']) {
    await field(page, 'Отметка Z').fill(text)
    await page.keyboard.press('Enter')
    await page.getByText('Введите целую отметку в миллиметрах').waitFor()
  }
  expect(await accessibilityFaults(page)).toEqual([])
  await field(page, 'Отметка Z').fill('-1 500')
  await page.keyboard.press('Enter')
  await page.getByRole('dialog').waitFor({ state: 'detached' })
  expect((await savedProject(page)).underlays[0]!.position.z).toBe(-1.5)

  await rightClick([5, 5])
  await page.getByRole('menuitem', { name: 'Заблокировать перемещение' }).click()
  await page.getByRole('menu').waitFor({ state: 'detached' })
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
