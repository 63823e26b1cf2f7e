import type { Page } from 'playwright-core'
import { CameraRig } from '../viewport/stage/camera-rig.ts'

type SpacePoint = [xM: number, yM: number, zM: number]

/** Shows the isometry of a studio whose camera has not been moved yet, and points there in metres. */
export async function showIsometry(page: Page) {
  await page.keyboard.press('b')
  await page.getByText('Перспектива', { exact: true }).waitFor()
  const box = (await page.locator('[data-viewport]').boundingBox())!
  // A twin of the page's cameras tells where a point of the model is seen.
  const rig = new CameraRig()
  rig.resize(box.width, box.height)
  rig.showView('iso')

  function hover([x, y, z]: SpacePoint) {
    const seen = rig.projector()({ x, y, z })
    return page.mouse.move(box.x + seen.x, box.y + seen.y)
  }

  async function click(at: SpacePoint) {
    await hover(at)
    await page.mouse.down()
    await page.mouse.up()
  }

  return { hover, click }
}
