import type { ToolPage } from '@marlox/testing'
import { createEditorStore } from '@marlox/ventilation-core'
import { afterAll, beforeAll, expect, it } from 'vitest'
import { showPlan } from '../testing/plan-view.ts'
import { button, calculate, openProject, openStudioPage, savedProject } from '../testing/studio-page.ts'

let painting: ToolPage
let blind: ToolPage
beforeAll(async () => {
  painting = await openStudioPage()
  await painting.page.setViewportSize({ width: 1250, height: 720 })
  blind = await openStudioPage('absent')
})
afterAll(() => Promise.all([painting.close(), blind.close()]))

it('paints the model, and anew when it changes or the graphics card comes back', async () => {
  const page = await painting.open()
  const { onPage } = await showPlan(page)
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

it('asks for hardly a frame while nothing happens', async () => {
  const page = await painting.open()
  const framesInASecond = () =>
    page.evaluate(async () => {
      const { requestAnimationFrame: request } = window
      let frames = 0
      window.requestAnimationFrame = frame => {
        frames++
        return request(frame)
      }
      await new Promise(done => setTimeout(done, 1000))
      window.requestAnimationFrame = request
      return frames
    })
  await expect.poll(framesInASecond).toBeLessThan(6)
})

it('shows in a plan what is chosen on a storey, although another lies over it', async () => {
  const page = await painting.open()
  const store = createEditorStore()
  const { addLinePoint, finishLine } = store.getState()
  for (const z of [0, 3]) {
    for (const x of [-4, 4]) addLinePoint({ x, y: -6, z })
    finishLine()
  }
  const { project } = store.getState()
  await openProject(page, { ...project, levelChosen: true })
  const { click, onPage } = await showPlan(page)
  const [x, y] = onPage([2, -6])
  const duct = () => page.screenshot({ clip: { x: x - 4, y: y - 4, width: 8, height: 8 } })
  const resting = await duct()
  await click([-2, -6])
  await expect.poll(async () => (await duct()).equals(resting)).toBe(false)
})

it('says that the model cannot be shown without WebGL 2, and goes on calculating and saving', async () => {
  const page = await blind.open()
  await page.getByRole('alert').getByText('нужен WebGL 2').waitFor()
  await button(page, 'Уместить всё').click()
  await calculate(page)
  expect((await savedProject(page)).result?.converged).toBe(true)
})
