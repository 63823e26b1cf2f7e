import { findLevel, type Underlay } from '@marlox/ventilation-core'
import { readAsDataUrl } from '../storage/data-url.ts'
import type { Studio } from '../studio.ts'
import type { RenderedPage } from './pdf-page.ts'

/** A plan starts at this size; its calibration gives it the true one. */
const WIDTH_M = 10
const HEIGHT_WITHOUT_RATIO_M = 7

type Picture = Pick<Underlay, 'name' | 'mimeType' | 'dataUrl' | 'pdfPage' | 'pdfPageCount'>

export async function addImageUnderlay(studio: Studio, file: File): Promise<void> {
  const dataUrl = await readAsDataUrl(file).catch(() => undefined)
  if (!dataUrl) return studio.notify('Не удалось прочитать изображение')
  const image = await decodeImage(file)
  // The browser decodes a picture under any media type, but a project holds only what calls itself one.
  if (!image || !file.type.startsWith('image/')) return studio.notify('Браузер не смог прочитать изображение')
  await addUnderlay(
    studio,
    { name: file.name, mimeType: file.type, dataUrl },
    image.naturalWidth / image.naturalHeight,
  )
  studio.notify('Подложка добавлена')
}

export async function addPdfUnderlay(studio: Studio, fileName: string, page: RenderedPage): Promise<void> {
  const { dataUrl, pageNumber: pdfPage, pageCount: pdfPageCount } = page
  const name = `${fileName} · стр. ${pdfPage}`
  await addUnderlay(studio, { name, mimeType: 'image/png', dataUrl, pdfPage, pdfPageCount }, page.aspectRatio)
  studio.notify(`Страница ${pdfPage} из ${pdfPageCount} добавлена`)
}

async function addUnderlay({ editor, drafts }: Studio, picture: Picture, aspectRatio: number): Promise<void> {
  const id = crypto.randomUUID()
  const plans = editor.getState().project.underlays
  // Once the plan is seen, no reload may lose it. The draft tells what can't be stored.
  await drafts.storePictures([...plans, { id, ...picture }]).catch(() => {})
  const { project, addUnderlay, setSelected } = editor.getState()
  addUnderlay({
    id,
    ...picture,
    floorId: project.activeFloorId,
    position: { x: 0, y: 0, z: findLevel(project, project.activeFloorId)?.elevationM ?? 0 },
    positionAnchor: 'lower-left',
    rotationDeg: 0,
    widthM: WIDTH_M,
    heightM: aspectRatio > 0 && Number.isFinite(aspectRatio) ? WIDTH_M / aspectRatio : HEIGHT_WITHOUT_RATIO_M,
    opacity: 0.45,
    locked: false,
  })
  setSelected(id)
}

/** Of a picture that was cut short the browser shows a part, but it lends none of it to a drawing. */
async function decodeImage(file: File): Promise<HTMLImageElement | undefined> {
  const image = new Image()
  // The text of a large scan would take seconds to be read as an address.
  const address = URL.createObjectURL(file)
  try {
    await new Promise((resolve, reject) => {
      Object.assign(image, { onload: resolve, onerror: reject, src: address })
    })
    const corner = await createImageBitmap(image, 0, 0, 1, 1)
    corner.close()
    return image
  } catch {
    return undefined
  } finally {
    URL.revokeObjectURL(address)
  }
}
