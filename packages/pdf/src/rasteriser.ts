import type { PDFDocumentProxy, PDFPageProxy } from 'pdfjs-dist'

export type { PDFDocumentProxy as PdfDocument, PDFPageProxy as PdfPage }

interface Opening {
  /** Abandons the opening, or closes the document once it is open. */
  signal?: AbortSignal
  /** Replaces `rasteriserWorkerAddress()`. */
  workerAddress?: string
  /** Address of the folder that `pdfResources()` fills; documents of other people's making may need it. */
  resources?: string
}

export function rasteriserWorkerAddress(): string {
  return new URL('pdfjs-dist/build/pdf.worker.min.mjs', import.meta.url).href
}

/**
 * A worker that has said that it is ready. The library would start one itself, but after a single failure it gives
 * workers up for the life of the page.
 */
async function startWorker(address: string): Promise<Worker> {
  const worker = new Worker(address, { type: 'module' })
  try {
    await new Promise((resolve, reject) => {
      worker.addEventListener('message', resolve, { once: true })
      worker.addEventListener('error', () => reject(new Error('The rasteriser did not start')), {
        once: true,
      })
    })
    return worker
  } catch (error) {
    worker.terminate()
    throw error
  }
}

/** Opens a document from its address or its bytes; the rasteriser is loaded on first use. */
export async function openPdf(
  source: { url: string } | { data: ArrayBuffer | Uint8Array },
  { signal, workerAddress = rasteriserWorkerAddress(), resources }: Opening = {},
): Promise<PDFDocumentProxy> {
  const { getDocument, PDFWorker } = await import('pdfjs-dist')
  signal?.throwIfAborted()
  const port = await startWorker(workerAddress)
  const task = getDocument({
    ...source,
    worker: PDFWorker.create({ port }),
    ...(resources && {
      cMapUrl: `${resources}cmaps/`,
      iccUrl: `${resources}iccs/`,
      standardFontDataUrl: `${resources}standard_fonts/`,
      wasmUrl: `${resources}wasm/`,
    }),
  })
  const close = () => task.destroy().finally(() => port.terminate())
  if (signal?.aborted) void close()
  signal?.addEventListener('abort', close)
  try {
    return await task.promise
  } catch (error) {
    void close()
    throw error
  }
}

/** Whether an opening failed because the document asks for a password. */
export function needsPassword(error: unknown): boolean {
  return error instanceof Error && error.name === 'PasswordException'
}

/** Sizes the surface's bitmap to the page at this scale, rounded up to whole pixels, and draws the page on it. */
export async function drawPdfPage(
  page: PDFPageProxy,
  surface: CanvasRenderingContext2D,
  scale: number,
  signal?: AbortSignal,
): Promise<void> {
  signal?.throwIfAborted()
  const viewport = page.getViewport({ scale })
  surface.canvas.width = Math.ceil(viewport.width)
  surface.canvas.height = Math.ceil(viewport.height)
  const task = page.render({ canvas: null, canvasContext: surface, viewport })
  signal?.addEventListener('abort', () => task.cancel())
  await task.promise
}
