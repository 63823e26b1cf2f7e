/*
 * Checks the drawing in a real browser, where hovering, print media and window size have their
 * effect. The tests change the form through `floor`, find bands by their data-build-up-layer mark
 * and compare screen positions, because the SVG's units are scaled to the window. Lines and labels
 * may settle a little after a change, hence the polling.
 */
import { expect, onTestFinished, test } from 'vitest'
import { underfloorPage } from '../testing/underfloor-page.ts'

const floor = underfloorPage()

const band = (layer: string) => floor.page.locator(`[data-build-up-layer=${layer}]`)
const readOut = () => floor.page.locator('svg [role=tooltip]')

/** The layers whose line joins the middle of their row to the middle of their band; "askew" for any other line. */
function joinedLayers(): Promise<string[]> {
  // The callback runs inside the page, so it can reach `document` but no variable of this module;
  // its helpers have to be declared within it.
  return floor.page.locator('[data-connection]').evaluateAll(lines =>
    (lines as SVGPolylineElement[]).map(line => {
      const kind = line.dataset.connection!
      const boxOf = (mark: string) => document.querySelector(`[${mark}=${kind}]`)?.getBoundingClientRect()
      const [row, band] = [boxOf('data-build-up-field')!, boxOf('data-build-up-layer')]
      // The points are in the SVG's own units; the screen matrix turns them into the pixels that
      // getBoundingClientRect reports.
      const [start, , , end] = [...line.points].map(point => point.matrixTransform(line.getScreenCTM()!))
      const meets = (y: number, box: DOMRect) => Math.abs(y - box.top - box.height / 2) < 1
      // Without a band this is undefined and the line counts as askew. The end may lie from 1 px
      // outside the band's left edge to 33 px inside it.
      const reaches = band && end!.x > band.left - 1 && end!.x < band.left + 33
      return reaches && meets(start!.y, row) && meets(end!.y, band) ? kind : 'askew'
    }),
  )
}

test('the pointer reads the surface in place of the labels, over the floor only and until the next result', async () => {
  const { page } = floor
  const temperatures = async () => (await floor.drawing()).filter(text => /^\d+,\d °C$/.test(text))
  expect(await temperatures()).toEqual(['30,6 °C', '28,1 °C', '30,6 °C', '28,1 °C', '28,1 °C'])

  const screed = (await band('screed').boundingBox())!
  // The fraction fits a 16 mm pipe at 150 mm spacing: the margin is 16 / 2 + 32 = 40, the axis
  // lies at 40 + 300 = 340, the whole width is 300 + 80 = 380.
  const secondSupplyX = screed.x + (screed.width * 340) / 380
  await page.mouse.move(secondSupplyX, screed.y + 10)
  await expect.poll(temperatures).toEqual(['30,6 °C'])
  expect(await readOut().getAttribute('aria-label')).toBe('Температура поверхности пола: 30,6 °C')

  // The second place is still in the screed but below the pipe tops, where reading stops. Each
  // round ends back over the floor, so that the next has a read-out to lose.
  for (const outsideY of [screed.y - 10, screed.y + screed.height - 5]) {
    await page.mouse.move(secondSupplyX, outsideY)
    await readOut().waitFor({ state: 'detached' })
    await page.mouse.move(screed.x + 2, screed.y + 10)
    await readOut().waitFor()
  }
  // The pointer is 2 px from the edge, where a centred box would stick out.
  expect((await readOut().locator('rect').boundingBox())!.x).toBeCloseTo(screed.x, 0)

  // The pointer stays where it is: only the new result may remove the read-out.
  await floor.enter('Подача', '50')
  await floor.calculated()
  expect(await readOut().count()).toBe(0)
  expect(await temperatures()).toHaveLength(5)
})

test('lines join the rows to the bands that are there, whatever the window does', async () => {
  await expect.poll(joinedLayers).toEqual(['upperAir', 'screed', 'insulation', 'lowerAir'])
  await floor.page.emulateMedia({ media: 'print' })
  expect(await floor.page.locator('[data-connection]').first().isVisible()).toBe(false)
  await floor.page.emulateMedia({ media: null })
  await floor.choice('Напольное покрытие').selectOption('tile:11')
  await floor.choice('Утеплитель').selectOption('')
  await floor.choice('Перекрытие').selectOption('timber')
  await floor.choice('Утеплитель под перекрытием').selectOption('eps')
  await floor.choice('Среда снизу').selectOption('ground')
  await floor.enter('Стяжка, всего', '200/3')
  await floor.enter('Толщина утеплителя под перекрытием', '100/3')
  const layers = ['upperAir', 'covering', 'screed', 'slab', 'bottomInsulation', 'lowerAir']
  await expect.poll(joinedLayers).toEqual(layers)
  expect(await floor.drawing()).toEqual(
    expect.arrayContaining([
      'Плитка 11 мм',
      'Стяжка 66,667 мм',
      'Деревянное утеплённое 200 мм',
      'Пенопласт 33,333 мм',
      'Грунт',
    ]),
  )

  // At 1350 px no line is drawn, and widening the window has to bring them all back.
  for (const [width, joined] of [
    [1350, []],
    [1900, layers],
    [1440, layers],
  ] as const) {
    await floor.page.setViewportSize({ width, height: 960 })
    await expect.poll(joinedLayers).toEqual(joined)
  }
})

test('a wide screen shows the whole floor', async () => {
  const { page } = floor
  // Registered before the resize, so that the size is put back even if the check fails.
  onTestFinished(() => page.setViewportSize({ width: 1440, height: 960 }))
  await page.setViewportSize({ width: 3440, height: 1330 })
  const { y, height } = (await band('lowerAir').boundingBox())!
  expect(y + height).toBeLessThan(1330)
})
