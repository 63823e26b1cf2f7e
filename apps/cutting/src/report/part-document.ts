import type { PdfContent, PdfDefinition, PdfWriter } from '@marlox/pdf/writer'
import { pageNumberColumn, type ReportBlock, type ReportDefinition } from './report-definition.ts'
import { materialHeading } from './scheme-blocks.ts'

/** The writer changes what it is given, and a block may be laid out several times. A table's layout holds functions. */
function deepCopy<Value>(value: Value): Value {
  if (typeof value !== 'object' || value === null) return value
  if (Array.isArray(value)) return value.map(deepCopy) as Value
  return Object.fromEntries(Object.entries(value).map(([key, member]) => [key, deepCopy(member)])) as Value
}

/**
 * The writer replaces a drawing's text with a rewritten one at the same size, which it holds in hundreds of scraps
 * until the page is drawn. That triples the memory of a part, so the drawing keeps its own.
 */
function keepOwnText(block: ReportBlock): ReportBlock {
  const { svg } = block
  return svg ? Object.defineProperty(block, 'svg', { get: () => svg, set() {} }) : block
}

/** A heading or a note among the drawings goes to the next page with the drawing that it announces. */
function keepCaptionsWithDrawings(blocks: ReportBlock[]): PdfContent[] {
  const isCaption = (index: number) =>
    blocks[index]?.text !== undefined && blocks[index + 1]?.svg !== undefined
  return blocks.flatMap<PdfContent>((block, index) => {
    if (isCaption(index)) return []
    return isCaption(index - 1) ? { stack: [blocks[index - 1]!, block], unbreakable: true } : block
  })
}

/** The blocks as a document of its own, whose page numbers run on from those of the parts before it. */
export function partDocument(
  report: ReportDefinition,
  blocks: ReportBlock[],
  firstPage: number,
): PdfDefinition {
  const content = deepCopy(blocks).map(keepOwnText)
  const first = content[0]!
  delete first.pageBreak
  if (first.materialName !== undefined) content.unshift(materialHeading(first.materialName))
  return {
    ...report,
    content: keepCaptionsWithDrawings(content),
    footer(number, pageCount) {
      const footer = report.footer(number, pageCount)
      // How many pages the whole report will have is not known yet.
      return { ...footer, columns: footer.columns.with(-1, pageNumberColumn(String(firstPage + number - 1))) }
    },
  }
}

/** An empty drawing takes the room of the full one, and spares the writer reading it. */
function outline(block: ReportBlock): ReportBlock {
  if (typeof block.svg !== 'string') return block
  return { ...block, svg: `${block.svg.slice(0, block.svg.indexOf('>'))}/>` }
}

/** Lays the blocks out but draws only their first page: drawing takes nearly all of the writer's time and memory. */
export async function countPages(
  writer: PdfWriter,
  report: ReportDefinition,
  blocks: ReportBlock[],
): Promise<number> {
  let pages = 0
  const definition = {
    ...partDocument(report, blocks.map(outline), 1),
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
