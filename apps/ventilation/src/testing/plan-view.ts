import type { Page } from 'playwright-core'

type PlanPoint = [xM: number, yM: number]

/** The parallel camera shows this much from top to bottom until it is zoomed. */
const VIEW_HEIGHT_M = 20

/** The viewport takes the pointer, and paints, once a frame. */
export async function passFrame(page: Page): Promise<void> {
  await page.evaluate(() => new Promise(done => requestAnimationFrame(() => requestAnimationFrame(done))))
}

/** Looks down on the origin of a studio whose camera has not been moved yet, and points there in metres. */
export async function showPlan(page: Page) {
  await page.keyboard.press('v')
  await page.getByText('Параллельная', { exact: true }).waitFor()
  await passFrame(page)
  const box = (await page.locator('[data-viewport]').boundingBox())!
  const pixelsPerM = box.height / VIEW_HEIGHT_M

  const onPage = ([xM, yM]: PlanPoint) =>
    [box.x + box.width / 2 + xM * pixelsPerM, box.y + box.height / 2 - yM * pixelsPerM] as const

  async function hover(at: PlanPoint) {
    await page.mouse.move(...onPage(at))
    await passFrame(page)
  }

  async function drag(from: PlanPoint, to?: PlanPoint) {
    await hover(from)
    await page.mouse.down()
    if (to) await hover(to)
    await page.mouse.up()
  }

  return {
    onPage,
    hover,
    drag,
    click: (at: PlanPoint) => drag(at),
    rightClick: (at: PlanPoint) => page.mouse.click(...onPage(at), { button: 'right' }),
  }
}
