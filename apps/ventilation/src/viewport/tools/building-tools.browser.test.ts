import { accessibilityFaults, type ToolPage } from '@marlox/testing'
import { buildBuildingGeometry, type Point3, wholeMm } from '@marlox/ventilation-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { openStudioPage, savedProject } from '../../testing/studio-page.ts'
import { CameraRig } from '../stage/camera-rig.ts'
import { at, near } from '../testing/desk.ts'

let studio: ToolPage
beforeAll(async () => {
  studio = await openStudioPage('unpainted')
})
afterAll(() => studio.close())

test('with pointer and keys a user draws walls by typed lengths, then places, drags and copies a window', async () => {
  const page = await studio.open()
  const { keyboard, mouse } = page
  const canvas = (await page.locator('canvas').boundingBox())!
  // A twin of the page's cameras tells where a point of the model is seen.
  const rig = new CameraRig()
  rig.resize(canvas.width, canvas.height)
  const field = page.locator('[data-measurement-field]')
  const reading = async () => `${await field.getAttribute('aria-label')}: ${await field.inputValue()}`

  async function hover(point: Point3, shown?: string) {
    const { x, y } = rig.projector()(point)
    await mouse.move(canvas.x + x, canvas.y + y)
    if (shown) await expect.poll(reading).toContain(shown)
  }
  async function click(point: Point3) {
    await hover(point)
    await mouse.down()
    await mouse.up()
  }
  const enter = (text: string) => keyboard.type(`${text}\n`)

  await keyboard.press('v')
  rig.setProjection('parallel')
  rig.showView('top')
  await keyboard.press('w')
  await expect.poll(reading).toBe('Толщина стены: 250')
  await enter('400')
  await click(at(-5, -2))
  await hover(at(0, -2), 'Длина стены')
  await enter('10000')
  await hover(at(4, 2), 'Длина стены')
  await enter('7000;90')
  await keyboard.press('ArrowRight')
  await hover(at(-5, -2), 'Длина стены: 10000')
  await click(at(-5, -2))
  await click(at(-5, -2))
  await keyboard.press('Escape')

  await keyboard.press('b')
  rig.setProjection('perspective')
  rig.showView('iso')
  await keyboard.press('d')
  await hover(at(0, -6), 'Размер окна')
  await enter('1500;1400')
  await hover(at(-2, -2.2, 1), 'Положение окна')
  expect(await accessibilityFaults(page)).toEqual([])
  await enter('1000;900')

  await keyboard.press('m')
  await click(at(-3.5, -2, 1.6))
  await keyboard.press('ArrowRight')
  await hover(at(-3, -2, 2), 'Положение окна X; Y: 1500; 900')
  await enter('1200')
  await click(at(-3.3, -2, 1.6))
  await keyboard.press('Control')
  await hover(at(0, -2.2, 0.93), 'Копия окна X; Y: 2500; 900')
  await keyboard.press('Tab')
  await enter('1200')
  await keyboard.press('Escape')

  const { building, floors } = await savedProject(page)
  const { centerlineByWallId, openings } = buildBuildingGeometry(building, floors)
  const corners = [...centerlineByWallId.values()].map(({ end }) => end)
  expect(corners).toEqual([near(5, -2), near(5, 5), near(-5, 5), near(-5, -2)])
  // Each stands 1200 mm from an outer corner, which lies 200 mm beyond its vertex.
  expect(
    openings.map(({ name, startOffsetM, sillHeightM }) => [
      name,
      wholeMm(startOffsetM),
      wholeMm(sillHeightM),
    ]),
  ).toEqual([
    ['Окно 1', 1000, 900],
    ['Окно 1', 7500, 900],
  ])
})
