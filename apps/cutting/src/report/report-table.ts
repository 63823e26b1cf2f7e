import { printable } from '@marlox/pdf/printable'
import type { PdfTable, PdfText } from '@marlox/pdf/writer'
import type { MessageKey } from '../language/catalogues.ts'
import { translate } from '../language/translate.ts'
import { CONTENT_WIDTH } from './report-definition.ts'
import { reportTextWidth } from './report-text.ts'

const RULE = 0.45
const PADDING = 4
const CELL_MARGIN = 3
const FONT_SIZE = 10
const ROWS_PER_BLOCK = 50

const LAYOUT: PdfTable['layout'] = {
  hLineWidth: () => RULE,
  vLineWidth: () => RULE,
  hLineColor: '#d3ded7',
  vLineColor: '#d3ded7',
  paddingLeft: () => PADDING,
  paddingRight: () => PADDING,
}

/** The writer's types know only a list of features, and an empty list switches none off. */
const NO_FONT_FEATURES = {
  kern: false,
  liga: false,
  calt: false,
  clig: false,
  ccmp: false,
  locl: false,
} as unknown as PdfText['fontFeatures']

/** The columns of figures, which follow the column of names. */
export type FigureColumns = [header: MessageKey, width: number][]

/** What the figures leave. Given as a number, it holds against a name of one endless word. */
function nameColumnWidth(figures: FigureColumns): number {
  const columns = figures.length + 1
  const taken = figures.reduce((sum, [, width]) => sum + width, 0)
  return CONTENT_WIDTH - taken - columns * 2 * PADDING - (columns + 1) * RULE
}

export function nameTextWidth(figures: FigureColumns): number {
  return nameColumnWidth(figures) - 2 * CELL_MARGIN
}

function reportCell(value: string | number): PdfText {
  return { text: printable(String(value)), margin: [CELL_MARGIN, 5, CELL_MARGIN, 5] }
}

export function reportTable(
  nameHeader: MessageKey,
  figures: FigureColumns,
  rows: (string | number | PdfText)[][],
): PdfTable {
  const headers = [nameHeader, ...figures.map(([header]) => header)]
  return {
    margin: [0, 8, 0, 12],
    layout: LAYOUT,
    table: {
      headerRows: 1,
      keepWithHeaderRows: Math.min(1, rows.length),
      dontBreakRows: true,
      widths: [nameColumnWidth(figures), ...figures.map(([, width]) => width)],
      body: [
        headers.map(header => ({ ...reportCell(translate(header)), bold: true, fillColor: '#edf3ef' })),
        ...rows.map(row => row.map(value => (typeof value === 'object' ? value : reportCell(value)))),
      ],
    },
  }
}

/** A long table as several, each with the header, so that a part of the report can end between them. */
export function* splitTable(block: PdfTable): Generator<PdfTable> {
  const [header, ...rows] = block.table.body
  for (let first = 0; first === 0 || first < rows.length; first += ROWS_PER_BLOCK) {
    yield {
      ...block,
      pageBreak: first === 0 ? block.pageBreak : undefined,
      table: { ...block.table, body: [header!, ...rows.slice(first, first + ROWS_PER_BLOCK)] },
    }
  }
}

function fitLabel(label: string, material: string, fits: (text: string) => boolean): string {
  if (label === '') return material
  if (fits(`${label} / ${material}`)) return `${label} / ${material}`
  const characters = [...label]
  const shortened = (count: number) => `${characters.slice(0, count).join('')}… / ${material}`
  let low = 0
  let high = characters.length
  while (low < high) {
    const middle = Math.ceil((low + high) / 2)
    if (fits(shortened(middle))) low = middle
    else high = middle - 1
  }
  return low > 0 ? shortened(low) : material
}

/** "label / material" in one line. The label is shortened to fit; the material never is, its size shrinks instead. */
export function fitBoardTitle(label: string, materialName: string, width: number): PdfText {
  const oneLine = (text: string) => printable(text).replace(/\s+/g, ' ').trim()
  const material = oneLine(materialName)
  const limit = width - 0.5
  const fontSize = Math.min(FONT_SIZE, limit / reportTextWidth(material, 1))
  const text = fitLabel(oneLine(label), material, candidate => reportTextWidth(candidate, fontSize) <= limit)
  return { ...reportCell(text), fontSize, noWrap: true, fontFeatures: NO_FONT_FEATURES }
}
