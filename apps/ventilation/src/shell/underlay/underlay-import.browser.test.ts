import { accessibilityFaults, type ToolPage } from '@marlox/testing'
import { pdfDocument } from '@marlox/testing/pdf'
import { createDefaultProject } from '@marlox/ventilation-core'
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import { PIXEL_PNG } from '../../testing/projects.ts'
import {
  button,
  chooseFile,
  field,
  openProject,
  openStudioPage,
  savedProject,
  waitForToast,
} from '../../testing/studio-page.ts'

let studio: ToolPage
let page: Page
beforeAll(async () => {
  studio = await openStudioPage('absent')
})
afterAll(() => studio.close())
beforeEach(async () => {
  page = await studio.open()
})

function choose(name: string, mimeType: string, buffer: Buffer) {
  return chooseFile(page, { name, mimeType, buffer }, () => button(page, 'Подложка').click())
}

test('the chosen page of a PDF becomes a selected picture of 8000 pixels on the active level', async () => {
  await openProject(page, { ...createDefaultProject(), activeFloorId: 'layer-1' })
  await choose('План.pdf', 'application/pdf', pdfDocument(3))
  const dialog = page.getByRole('dialog', { name: 'Импорт страницы PDF' })
  await button(dialog, '2').click()
  await dialog.getByRole('img', { name: 'Страница 2' }).waitFor()
  expect(await accessibilityFaults(page)).toEqual([])

  // The import is held at its last step, while the dialog is asked to close.
  const goOn = await page.evaluateHandle(() => {
    const { promise, resolve } = Promise.withResolvers<void>()
    const { toBlob } = HTMLCanvasElement.prototype
    HTMLCanvasElement.prototype.toBlob = function (done, type) {
      toBlob.call(this, blob => promise.then(() => done(blob)), type)
    }
    return resolve
  })
  await button(dialog, 'Импортировать').click()
  await page.keyboard.press('Escape')
  await page.keyboard.press('Escape')
  expect(await button(dialog, 'Импортируем…').isDisabled()).toBe(true)
  await goOn.evaluate(resolve => resolve())
  await dialog.waitFor({ state: 'hidden' })
  await waitForToast(page, 'Страница 2 из 3 добавлена')

  expect(await field(page, 'Высота').inputValue()).toBe('14152')
  const [plan] = (await savedProject(page)).underlays
  expect(plan).toMatchObject({
    name: 'План.pdf · стр. 2',
    floorId: 'layer-1',
    position: { z: 3 },
    pdfPage: 2,
    pdfPageCount: 3,
  })
  const picture = await page.evaluate(async source => {
    const bitmap = await createImageBitmap(await (await fetch(source)).blob())
    const surface = new OffscreenCanvas(595, 842).getContext('2d')!
    surface.drawImage(bitmap, 0, 0, 595, 842)
    const red = (x: number, y: number) => surface.getImageData(x, y, 1, 1).data[0]
    return { size: [bitmap.width, bitmap.height], paper: red(500, 100), square: red(200, 642) }
  }, plan!.dataUrl!)
  expect(picture).toEqual({ size: [5653, 8000], paper: 255, square: 0 })
  await expect.poll(() => page.workers()).toEqual([])
})

test('an image is added each time it is chosen, and what cannot be read is not', async () => {
  await choose('plan.pdf', 'text/plain', pdfDocument(1))
  await waitForToast(page, 'Браузер не смог прочитать изображение')
  await choose('cut-short.png', 'image/png', PIXEL_PNG.subarray(0, -12))
  await waitForToast(page, 'Браузер не смог прочитать изображение')
  await choose('plan.pdf', 'application/pdf', PIXEL_PNG)
  await waitForToast(page, 'Не удалось открыть PDF: Invalid PDF structure')
  await choose('plan.pdf', 'application/pdf', pdfDocument(1, true))
  await waitForToast(page, 'PDF защищён паролем')

  await choose('plan.png', 'image/png', PIXEL_PNG)
  await waitForToast(page, 'Подложка добавлена')
  await field(page, 'Ширина').fill('2500')
  await field(page, 'Ширина').blur()
  await field(page, 'Ширина').fill('')
  await choose('plan.png', 'image/png', PIXEL_PNG)
  await expect.poll(() => field(page, 'Ширина').inputValue()).toBe('10000')
  expect((await savedProject(page)).underlays).toMatchObject([
    { name: 'plan.png', mimeType: 'image/png', widthM: 2.5, heightM: 10, opacity: 0.45 },
    { widthM: 10 },
  ])
})
