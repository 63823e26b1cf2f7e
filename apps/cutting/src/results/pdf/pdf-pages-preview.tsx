import { drawPdfPage, openPdf, type PdfDocument, rasteriserWorkerAddress } from '@marlox/pdf/rasteriser'
import { classNames } from '@marlox/ui'
import { useEffect, useRef, useState } from 'react'
import { translate } from '../../language/translate.ts'
import styles from './pdf-pages-preview.module.css'
import { PreviewMessage } from './preview-message.tsx'

const WORKER_ADDRESS = `${rasteriserWorkerAddress()}?v=20260910-mjs`

/** Makes an A4 page 804 pixels wide, as its box is. */
const PAGE_SCALE = 1.35
const NEAR_MARGIN = '700px'

/** Brings the rasteriser's worker into the cache, so that the first preview does not wait for it. */
export async function preloadPdfRenderer(): Promise<void> {
  const response = await fetch(WORKER_ADDRESS, { cache: 'force-cache' })
  if (!response.ok) throw new Error('PDF worker download failed')
  await response.arrayBuffer()
}

async function drawPage(
  document: PdfDocument,
  number: number,
  canvas: HTMLCanvasElement,
  signal: AbortSignal,
) {
  const page = await document.getPage(number)
  try {
    await drawPdfPage(page, canvas.getContext('2d')!, PAGE_SCALE, signal)
  } finally {
    page.cleanup()
  }
}

/** Holds a picture only while it is near the visible area: two hundred pictures would take 700 MB. */
function PdfPreviewPage({ document, number }: { document: PdfDocument; number: number }) {
  const canvas = useRef<HTMLCanvasElement>(null)
  const [near, setNear] = useState(false)

  useEffect(() => {
    // The list clips its pages before the window does, so it needs the margin too.
    const margins = { rootMargin: NEAR_MARGIN, scrollMargin: NEAR_MARGIN }
    const observer = new IntersectionObserver(entries => setNear(entries.at(-1)!.isIntersecting), margins)
    observer.observe(canvas.current!)
    return () => observer.disconnect()
  }, [])

  useEffect(() => {
    if (!near) return
    const element = canvas.current!
    const drawing = new AbortController()
    // A page that cannot be drawn stays blank; the file can be saved all the same.
    drawPage(document, number, element, drawing.signal).catch(() => {})
    return () => {
      drawing.abort()
      element.width = 1
      element.height = 1
    }
  }, [near, document, number])

  return (
    <div className={styles.page}>
      <canvas
        ref={canvas}
        role="img"
        aria-label={translate('Страница {0} из {1}', number, document.numPages)}
        width={1}
        height={1}
      />
    </div>
  )
}

export function PdfPagesPreview({ blob }: { blob: Blob }) {
  const [opened, setOpened] = useState<{ blob: Blob; document?: PdfDocument }>()
  const outcome = opened?.blob === blob ? opened : undefined
  const document = outcome?.document

  useEffect(() => {
    const opening = new AbortController()
    const { signal } = opening
    async function open() {
      try {
        const document = await openPdf(
          { data: await blob.arrayBuffer() },
          { signal, workerAddress: WORKER_ADDRESS },
        )
        if (!signal.aborted) setOpened({ blob, document })
      } catch (error) {
        if (signal.aborted) return
        console.error('PDF preview failed', error)
        setOpened({ blob })
      }
    }
    void open()
    return () => opening.abort()
  }, [blob])

  return (
    // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard scrolls it
    <div aria-live="polite" tabIndex={0} className={classNames('pdf-preview-pages', styles.list)}>
      {document ? (
        Array.from({ length: document.numPages }, (_, index) => index + 1).map(number => (
          <PdfPreviewPage key={`${document.fingerprints[0]}:${number}`} document={document} number={number} />
        ))
      ) : (
        <PreviewMessage failed={outcome !== undefined} />
      )}
    </div>
  )
}
