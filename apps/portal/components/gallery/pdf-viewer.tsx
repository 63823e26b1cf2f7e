'use client'

import { drawPdfPage, needsPassword, openPdf, type PdfDocument } from '@marlox/pdf/rasteriser'
import { NumberInput, parseNumberField } from '@marlox/ui'
import { ChevronLeft, ChevronRight } from 'lucide-react'
import { type RefObject, useEffect, useId, useRef, useState } from 'react'
import type { StageMaterial } from '../../content/disciplines.ts'
import { pdfPageSize } from './pdf-page-size.ts'
import { ZoomTools } from './zoom-tools.tsx'

const PROTECTED = 'Этот PDF защищён паролем. Откройте оригинал для просмотра.'
const NOT_OPENED = 'Не удалось открыть PDF. Попробуйте открыть оригинал или скачать файл.'
/**
 * Cleared when another drawing starts, so a different page can still succeed. The two messages
 * above stay, because without an open document no drawing begins.
 */
const NOT_SHOWN = 'Не удалось показать страницу PDF. Попробуйте другую страницу или откройте оригинал.'

/**
 * Subtracted from clientWidth, which includes the padding of the area: 1000 leaves 960 for the
 * page.
 */
const AREA_PADDING = 40
/**
 * Lower bound for narrow windows: an area of 200 would leave 160, so 240 is used and the page
 * scrolls sideways.
 */
const MIN_PAGE_WIDTH = 240
/**
 * Assumed until the observer reports the real width.
 */
const FIRST_PAGE_WIDTH = 800

/**
 * Two effects work in turn: the first opens the document, the second draws the current page
 * whenever the document, page, zoom or width changes. The canvas is hidden by visibility and not
 * removed, because the drawing effect needs the element while the loading note is still showing.
 */
export function PdfViewer({ material }: { material: StageMaterial }) {
  const area = useRef<HTMLElement>(null)
  const canvas = useRef<HTMLCanvasElement>(null)
  const pageField = useId()
  const [pdf, setPdf] = useState<PdfDocument>()
  const [message, setMessage] = useState<string>()
  const [page, setPage] = useState(1)
  const [zoom, setZoom] = useState(1)
  // Starts true, so the canvas stays hidden and a loading note is shown until the first drawing
  // has finished.
  const [rendering, setRendering] = useState(true)
  const availableWidth = useAvailableWidth(area)
  // Counts as 1 until the document is open, which gives the page field a valid upper bound
  // meanwhile.
  const pageCount = pdf?.numPages ?? 1

  // The signal is tested again in both callbacks, so an answer that arrives after unmounting or
  // for an earlier address does not touch the state.
  useEffect(() => {
    const opening = new AbortController()
    const { signal } = opening
    openPdf({ url: material.src }, { signal }).then(
      opened => signal.aborted || setPdf(opened),
      error => signal.aborted || setMessage(needsPassword(error) ? PROTECTED : NOT_OPENED),
    )
    return () => opening.abort()
  }, [material.src])

  useEffect(() => {
    if (!pdf || !canvas.current) return
    const drawing = new AbortController()
    const { signal } = drawing
    setRendering(true)
    // Removes the failure of an earlier page; otherwise the message would keep the canvas hidden
    // after a successful drawing.
    setMessage(undefined)
    // The catch comes before the last step, so rendering also ends after a failure. An aborted
    // drawing changes neither state, as its successor has already set rendering for itself.
    showPage(pdf, page, canvas.current, { availableWidth, zoom }, signal)
      .catch(() => signal.aborted || setMessage(NOT_SHOWN))
      .then(() => signal.aborted || setRendering(false))
    // React runs this before the next drawing starts, so an outdated one cannot report its result
    // over the new page.
    return () => drawing.abort()
  }, [pdf, page, zoom, availableWidth])

  return (
    <>
      <div className="qvr-viewer-tools">
        <div className="qvr-pages">
          <button
            type="button"
            className="qvr-tool"
            aria-label="Предыдущая страница PDF"
            disabled={!pdf || page === 1}
            onClick={() => setPage(page - 1)}
          >
            <ChevronLeft size={18} aria-hidden />
          </button>
          <label htmlFor={pageField}>Страница</label>
          <NumberInput
            id={pageField}
            label="Номер страницы PDF"
            min={1}
            max={pageCount}
            value={page}
            disabled={!pdf}
            read={text => Math.min(pageCount, Math.max(1, Math.trunc(parseNumberField(text))))}
            onChange={setPage}
          />
          <span>из {pdf ? pageCount : '…'}</span>
          <button
            type="button"
            className="qvr-tool"
            aria-label="Следующая страница PDF"
            disabled={!pdf || page === pageCount}
            onClick={() => setPage(page + 1)}
          >
            <ChevronRight size={18} aria-hidden />
          </button>
        </div>
        <ZoomTools zoom={zoom} onChange={setZoom} />
      </div>
      <section
        ref={area}
        className="qvr-viewer-area"
        // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard scrolls it
        tabIndex={0}
        aria-label={`PDF, страница ${page}, область прокрутки`}
      >
        {message && (
          <p className="qvr-viewer-state" role="alert">
            {message}
          </p>
        )}
        {!message && rendering && (
          <p className="qvr-viewer-state" role="status">
            {pdf ? 'Показываем страницу…' : 'Загружаем PDF…'}
          </p>
        )}
        <canvas
          ref={canvas}
          role="img"
          aria-label={`${material.title}, страница ${page}`}
          style={{ visibility: rendering || message ? 'hidden' : 'visible' }}
        />
      </section>
    </>
  )
}

/**
 * Measures the width left for a page and follows changes of the area's size. An unchanged width
 * causes no new drawing, because React ignores a state update to the same number.
 */
function useAvailableWidth(area: RefObject<HTMLElement | null>): number {
  const [width, setWidth] = useState(FIRST_PAGE_WIDTH)
  useEffect(() => {
    // The effect runs after mounting, and PdfViewer renders the section unconditionally, so the
    // ref is set by then.
    const element = area.current!
    const sizes = new ResizeObserver(() => {
      setWidth(Math.max(MIN_PAGE_WIDTH, element.clientWidth - AREA_PADDING))
    })
    sizes.observe(element)
    return () => sizes.disconnect()
  }, [area])
  return width
}

/**
 * Resolves once the page is drawn, and rejects on failure as well as on abort; the caller tells
 * the two apart by the signal.
 */
async function showPage(
  pdf: PdfDocument,
  number: number,
  canvas: HTMLCanvasElement,
  { availableWidth, zoom }: { availableWidth: number; zoom: number },
  signal: AbortSignal,
): Promise<void> {
  const page = await pdf.getPage(number)
  // The wait for the page may outlast a change of page or zoom. Stopping here keeps an outdated
  // call from resizing the canvas that its successor uses.
  signal.throwIfAborted()
  // At scale 1 the viewport has the page's own size. For a width of 595, 1000 available, zoom 1
  // and density 2, the page is 1000 CSS pixels wide and the drawing scale about 3.36.
  const size = pdfPageSize(page.getViewport({ scale: 1 }), availableWidth, zoom, devicePixelRatio)
  // The CSS size follows the zoom in full, while the number of drawn pixels is limited, so at high
  // zoom the browser stretches the picture.
  canvas.style.width = `${size.width}px`
  canvas.style.height = `${size.height}px`
  const surface = canvas.getContext('2d', { alpha: false })
  // The context may be null; throwing here leads to the NOT_SHOWN message in PdfViewer.
  if (!surface) throw new Error('No drawing context')
  await drawPdfPage(page, surface, size.drawingScale, signal)
}
