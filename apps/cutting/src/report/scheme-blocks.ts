import { boardCopies, type CuttingBoard } from '@marlox/cutting-core'
import { printable } from '@marlox/pdf/printable'
import { translate } from '../language/translate.ts'
import type { MarkTextLayout } from '../results/diagram/mark-text.ts'
import type { MaterialSection } from '../results/material-groups.ts'
import { BAR_HEIGHT, diagramSvg, reportTextLayout } from './diagram-svg.ts'
import { CONTENT_WIDTH, NOTE_COLOR, type ReportBlock } from './report-definition.ts'
import type { ReportOptions } from './report-options.ts'

/** A drawing cannot run over a page break; with this many lines of marks it still fits a page. */
const LINES_PER_DRAWING = 64
/** So many fit into the least room that the heading of a section leaves on its page. */
const LINES_UNDER_HEADING = 3

function materialHeading(materialName: string): ReportBlock {
  return { text: printable(materialName), style: 'materialTitle', isCaption: true }
}

function* textChunks(layout: MarkTextLayout): Generator<MarkTextLayout> {
  for (let first = 0; first < layout.lines.length; first += LINES_PER_DRAWING) {
    const lines = layout.lines.slice(first, first + LINES_PER_DRAWING)
    const height = Math.max(BAR_HEIGHT, lines.length * layout.lineHeight + 2 * layout.padding)
    yield { ...layout, lines, height, boardHeight: layout.outside ? BAR_HEIGHT : height }
  }
}

function* boardBlocks(
  { materialName, maxLengthMm }: MaterialSection,
  { showMarks, textView }: ReportOptions,
  board: CuttingBoard,
  count?: number,
): Generator<ReportBlock> {
  const layouts = textView
    ? [...textChunks(reportTextLayout(board, CONTENT_WIDTH, count, maxLengthMm))]
    : [undefined]
  for (const [index, textLayout] of layouts.entries()) {
    const continuation = index > 0
    if (continuation)
      yield {
        text: translate('Продолжение схемы'),
        fontSize: 8,
        color: NOTE_COLOR,
        margin: [0, 4, 0, 2],
        materialName,
        isCaption: true,
      }
    const svg = diagramSvg(board, CONTENT_WIDTH, { showMarks, count, maxLengthMm, textLayout, continuation })
    const isTall = textLayout && textLayout.lines.length > LINES_UNDER_HEADING
    yield { svg, width: CONTENT_WIDTH, margin: [0, 1, 0, 3], materialName, isTall }
  }
}

/** Each material's heading, then a drawing of each of its patterns, or of each of its physical boards. */
export function* schemeBlocks(sections: MaterialSection[], options: ReportOptions): Generator<ReportBlock> {
  for (const section of sections) {
    yield materialHeading(section.materialName)
    if (options.schemeMode === 'compact') {
      for (const { exemplar, count } of section.patterns)
        yield* boardBlocks(section, options, exemplar, count)
    } else {
      for (const board of section.boards) {
        // The copies of a board look the same, and share one drawing.
        const blocks = [...boardBlocks(section, options, board)]
        for (let copy = 0; copy < boardCopies(board); copy++) yield* blocks
      }
    }
  }
}
