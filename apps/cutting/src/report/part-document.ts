import type { PdfContent, PdfDefinition, PdfText, PdfWriter } from '@marlox/pdf/writer'
import {
  CONTENT_WIDTH,
  pageNumberColumn,
  type ReportBlock,
  type ReportDefinition,
  SIDE_MARGIN,
} from './report-definition.ts'
import { fitBoardTitle } from './report-table.ts'

/** The writer changes what it is given, and a block may be laid out several times. A table's layout holds functions. */
function deepCopy<Value>(value: Value): Value {
  if (typeof value !== 'object' || value === null) return value
  if (Array.isArray(value)) return value.map(deepCopy) as Value
  return Object.fromEntries(Object.entries(value).map(([key, member]) => [key, deepCopy(member)])) as Value
}

/** An empty drawing takes the room of the full one, and spares the writer reading it. */
function outline(svg: string): string {
  return `${svg.slice(0, svg.indexOf('>'))}></svg>`
}

/**
 * To measure a drawing the writer parses it twice and stores a rewritten one of the same size, in hundreds of
 * scraps that triple the memory of a part. So it measures the outline, and finds the drawing itself afterwards.
 */
function measuredByOutline(block: ReportBlock): ReportBlock {
  const { svg } = block
  if (typeof svg !== 'string') return block
  let shown = outline(svg)
  return Object.defineProperty(block, 'svg', {
    get: () => shown,
    set() {
      shown = svg
    },
  })
}

/**
 * A caption goes to the next page with the drawing that it announces. The section's heading joins them only before
 * a tall one: inside a stack it loses its own rule for page breaks.
 */
function keepCaptionsWithDrawings(blocks: ReportBlock[]): PdfContent[] {
  const content: PdfContent[] = []
  for (const [index, block] of blocks.entries()) {
    let captions = 0
    if (block.svg && blocks[index - 1]?.isCaption)
      captions = block.isTall && blocks[index - 2]?.isCaption ? 2 : 1
    content.push(captions > 0 ? { stack: [...content.splice(-captions), block], unbreakable: true } : block)
  }
  return content
}

/** The writer notes on each block where it stands, before it asks for the headers. */
type PlacedBlock = ReportBlock & { positions?: { pageNumber: number }[] }

/** The material of every page that begins among its drawings. */
function continuedMaterials(content: PlacedBlock[]): Map<number, string | undefined> {
  const materials = new Map<number, string | undefined>()
  for (const { positions, materialName } of content) {
    const page = positions?.[0]?.pageNumber
    if (page !== undefined && !materials.has(page)) materials.set(page, materialName)
  }
  return materials
}

/** One line, which fits between the header and the page's content. */
function continuedHeading(material: string): PdfText {
  return {
    ...fitBoardTitle('', material, CONTENT_WIDTH),
    style: 'materialTitle',
    margin: [SIDE_MARGIN, 3, SIDE_MARGIN, 0],
  }
}

/** Where the room below a page's last block did not fit, the writer would begin an empty page for it. */
function leaveNoRoomBelowLast(content: ReportBlock[]): void {
  for (const [index, { margin }] of content.entries()) {
    const next = content[index + 1]
    if (Array.isArray(margin) && (!next || next.pageBreak)) margin[3] = 0
  }
}

/** The blocks as a document of its own, whose page numbers run on from those of the parts before it. */
export function partDocument(
  report: ReportDefinition,
  blocks: ReportBlock[],
  firstPage: number,
): PdfDefinition {
  const content = deepCopy(blocks).map(measuredByOutline)
  delete content[0]!.pageBreak
  leaveNoRoomBelowLast(content)
  let materials = new Map<number, string | undefined>()
  return {
    ...report,
    content: keepCaptionsWithDrawings(content),
    header(page) {
      // Of several attempts the last one counts.
      if (page === 1) materials = continuedMaterials(content)
      const material = materials.get(page)
      return material === undefined ? report.header() : [report.header(), continuedHeading(material)]
    },
    footer(number, pageCount) {
      const footer = report.footer(number, pageCount)
      // How many pages the whole report will have is not known yet.
      return { ...footer, columns: footer.columns.with(-1, pageNumberColumn(String(firstPage + number - 1))) }
    },
  }
}

/** Lays the blocks out but draws only their first page: drawing takes nearly all of the writer's time and memory. */
export async function countPages(
  writer: PdfWriter,
  report: ReportDefinition,
  blocks: ReportBlock[],
): Promise<number> {
  const outlines = blocks.map(block =>
    typeof block.svg === 'string' ? { ...block, svg: outline(block.svg) } : block,
  )
  let pages = 0
  const definition = {
    ...partDocument(report, outlines, 1),
    maxPagesNumber: 1,
    footer(_: number, pageCount: number) {
      pages = pageCount
      return null
    },
  }
  await writer.createPdf(definition).getStream()
  return pages
}

/** `onRendering` hears which fraction of the document is drawn. */
export async function writeDocument(
  writer: PdfWriter,
  definition: PdfDefinition,
  onRendering: (fraction: number) => void,
): Promise<Blob> {
  // A document takes the callback that the writer has when it is created.
  writer.setProgressCallback(onRendering)
  const document = writer.createPdf(definition)
  writer.setProgressCallback(() => {})
  return document.getBlob()
}
