import type { CuttingMaterial } from '@marlox/cutting-core'
import { loadPdfWriter } from '@marlox/pdf/writer'
import { loadOnce } from '../controls/load-once.ts'
import type { CuttingOrder } from '../model/order.ts'
import type { PdfBundle, PdfBundlePart, PdfExportProgress } from './export-messages.ts'
import { countPages, partDocument, writeDocument } from './part-document.ts'
import type { ReportBlock } from './report-definition.ts'
import type { ReportOptions } from './report-options.ts'
import { pdfFilename, reportSource } from './report-source.ts'

const PAGES_PER_PART = 200
/** Bounds the memory, whatever the length of the report. */
const MAX_PENDING_BLOCKS = 12_000
/** Blocks differ in height, so a cut in proportion alone would often miss. */
const SHRINK_FACTOR = 0.98
const PROGRESS_INTERVAL_MS = 250
/** From this many boards or blocks on, the user is told that the report is long. */
const LARGE_REPORT = 4000

export const preloadPdfRuntime = loadOnce(() => loadPdfWriter())

/** Passes on the first value, and later ones no oftener than the interval allows. */
function throttled(report: (fraction: number) => void): (fraction: number) => void {
  let reportedAt = Number.NEGATIVE_INFINITY
  return fraction => {
    const now = performance.now()
    if (now - reportedAt < PROGRESS_INTERVAL_MS) return
    reportedAt = now
    report(fraction)
  }
}

/** Moves a cut back until the part does not end with a heading; one block stays in any case. */
function beforeCaptions(blocks: ReportBlock[], count: number): number {
  return (
    1 +
    Math.max(
      0,
      blocks.slice(0, count).findLastIndex(block => !block.isCaption),
    )
  )
}

async function bundle(baseName: string, parts: PdfBundlePart[]): Promise<PdfBundle> {
  if (parts.length === 1) {
    const only = { ...parts[0]!, name: `${baseName}.pdf` }
    return { blob: only.blob, name: only.name, parts: [only] }
  }
  const { zipPdfs } = await import('./zip-pdfs.ts')
  return { blob: await zipPdfs(parts), name: `${baseName}.zip`, parts }
}

/** The report as one PDF or, when it is longer than the page limit, as several in a ZIP archive. */
export async function renderReportParts(
  order: CuttingOrder,
  materials: CuttingMaterial[],
  options: ReportOptions,
  onProgress: (progress: PdfExportProgress) => void = () => {},
  pageLimit = PAGES_PER_PART,
): Promise<PdfBundle> {
  const writer = await preloadPdfRuntime()
  const { definition, blocks } = reportSource(order, materials, options)
  const baseName = pdfFilename(order).replace(/\.pdf$/i, '')
  const parts: PdfBundlePart[] = []
  const pending: ReportBlock[] = []
  let exhausted = false
  let pagesDone = 0
  const progress = (large: boolean) => ({ pages: pagesDone, parts: parts.length, large })

  function gatherBlocks(): void {
    while (!exhausted && pending.length < MAX_PENDING_BLOCKS) {
      const next = blocks.next()
      if (next.done) exhausted = true
      else pending.push(next.value)
    }
  }

  /** How many of the pending blocks make the next part, and how many pages they fill. */
  async function measurePart(): Promise<{ count: number; pages: number }> {
    let count = beforeCaptions(pending, pending.length)
    let pages = await countPages(writer, definition, pending.slice(0, count))
    if (pages > pageLimit) onProgress(progress(true))
    while (pages > pageLimit) {
      if (count === 1)
        throw new Error('Один элемент отчёта превышает предел страниц. Сократите слишком длинное описание.')
      count = beforeCaptions(pending, Math.floor(((count * pageLimit) / pages) * SHRINK_FACTOR))
      pages = await countPages(writer, definition, pending.slice(0, count))
    }
    return { count, pages }
  }

  onProgress(progress(options.schemeMode === 'full' && order.result!.summary.boardCount > LARGE_REPORT))
  for (gatherBlocks(); pending.length > 0; gatherBlocks()) {
    const { count, pages } = await measurePart()
    const large = parts.length > 0 || count < pending.length || pending.length > LARGE_REPORT
    const firstPage = pagesDone + 1
    const blob = await writeDocument(
      writer,
      partDocument(definition, pending.splice(0, count), firstPage),
      throttled(fraction => onProgress({ ...progress(large), renderingPercent: Math.round(fraction * 100) })),
    )
    parts.push({
      blob,
      pages,
      firstPage,
      name: `${baseName}-${String(parts.length + 1).padStart(3, '0')}.pdf`,
    })
    pagesDone += pages
    onProgress(progress(parts.length > 1 || !exhausted || pending.length > 0))
    await new Promise(resolve => setTimeout(resolve))
  }
  return bundle(baseName, parts)
}
