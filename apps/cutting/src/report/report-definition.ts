import type { PdfColumns, PdfDefinition, PdfDrawing, PdfTable, PdfText } from '@marlox/pdf/writer'
import { currentLocale } from '../language/current-language.ts'
import { translate } from '../language/translate.ts'

/** Lengths on the page are points; this is one centimetre. */
export const SIDE_MARGIN = 72 / 2.54
export const CONTENT_WIDTH = 595.28 - 2 * SIDE_MARGIN

/** A section does not begin in this much of a page's foot. */
const SECTION_ROOM = 80
const PAGE_NUMBER_WIDTH = 50

export const NOTE_COLOR = '#52646d'
export const FAINT_COLOR = '#687780'

export type ReportBlock = (PdfText | PdfTable | PdfDrawing) & {
  /** Of a drawing, so that every page that begins with one can name its material. */
  materialName?: string
  /** A heading or a note that announces the next block. */
  isCaption?: boolean
  /** A drawing that needs more room than a section's heading makes sure of. */
  isTall?: boolean
}

export interface ReportDefinition extends Omit<PdfDefinition, 'content'> {
  header: () => PdfColumns
  footer: (page: number, pageCount: number) => PdfColumns
}

export function pageNumberColumn(text: string) {
  return { text, width: PAGE_NUMBER_WIDTH, alignment: 'right' as const }
}

/** Everything of the report but its content. */
export function buildReportDefinition(orderName: string, updatedAt: string): ReportDefinition {
  const product = translate('Quenvar / Линейный раскрой')
  const date = new Date(updatedAt).toLocaleDateString(currentLocale())
  return {
    pageSize: 'A4',
    pageMargins: [SIDE_MARGIN, 51, SIDE_MARGIN, 43],
    defaultStyle: { font: 'Roboto', fontSize: 10, color: '#202a31' },
    styles: {
      title: { fontSize: 21, bold: true, color: '#205c42' },
      subtitle: { fontSize: 11, color: NOTE_COLOR, margin: [0, 6, 0, 7] },
      boardTitle: { fontSize: 12, bold: true, color: '#205c42', margin: [0, 8, 0, 0] },
      materialTitle: { fontSize: 10, bold: true, color: '#40594c', margin: [0, 9, 0, 4] },
    },
    pageBreakBefore: ({ style, startPosition: start }) =>
      style === 'boardTitle' &&
      start !== undefined &&
      start.pageInnerHeight * (1 - start.verticalRatio) < SECTION_ROOM,
    header: () => ({
      fontSize: 9,
      margin: [SIDE_MARGIN, 23, SIDE_MARGIN, 0],
      columns: [
        { text: product, bold: true, color: '#287553' },
        { text: date, alignment: 'right', color: FAINT_COLOR },
      ],
    }),
    footer: (page, pageCount) => ({
      fontSize: 8,
      margin: [SIDE_MARGIN, 16, SIDE_MARGIN, 0],
      columns: [
        { text: orderName, width: CONTENT_WIDTH - PAGE_NUMBER_WIDTH, color: FAINT_COLOR },
        pageNumberColumn(`${page} / ${pageCount}`),
      ],
    }),
  }
}
