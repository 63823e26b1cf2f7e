import { needsPassword, openPdf, type PdfDocument } from '@marlox/pdf/rasteriser'
import { clamp } from '@marlox/ventilation-core'
import { readAsDataUrl } from '../storage/data-url.ts'

const NO_SURFACE = 'Браузер не смог подготовить страницу PDF'

export interface RenderedPage {
  dataUrl: string
  pageNumber: number
  pageCount: number
  aspectRatio: number
}

/** The document and its worker stay until `signal` closes them. */
export async function openPdfDocument(file: File, signal: AbortSignal): Promise<PdfDocument> {
  const resources = new URL('pdf/', document.baseURI).href
  try {
    return await openPdf({ data: await file.arrayBuffer() }, { signal, resources })
  } catch (failure) {
    throw needsPassword(failure) ? new Error('PDF защищён паролем. Сохраните его копию без пароля') : failure
  }
}

/** One page as a PNG picture on white. */
export async function renderPdfPage(
  pdf: PdfDocument,
  wanted: number,
  longSidePx: number,
): Promise<RenderedPage> {
  const pageNumber = clamp(wanted, 1, pdf.numPages)
  const page = await pdf.getPage(pageNumber)
  const size = page.getViewport({ scale: 1 })
  const viewport = page.getViewport({ scale: longSidePx / Math.max(size.width, size.height) })
  const canvas = document.createElement('canvas')
  canvas.width = Math.max(1, Math.round(viewport.width))
  canvas.height = Math.max(1, Math.round(viewport.height))
  const surface = canvas.getContext('2d', { alpha: false })
  if (!surface) throw new Error(NO_SURFACE)
  await page.render({ canvas: null, canvasContext: surface, viewport, background: '#ffffff' }).promise
  const picture = await new Promise<Blob | null>(resolve => canvas.toBlob(resolve, 'image/png'))
  if (!picture) throw new Error(NO_SURFACE)
  return {
    dataUrl: await readAsDataUrl(picture),
    pageNumber,
    pageCount: pdf.numPages,
    aspectRatio: canvas.width / canvas.height,
  }
}
