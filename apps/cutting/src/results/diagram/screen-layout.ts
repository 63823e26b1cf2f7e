import type { CuttingBoard } from '@marlox/cutting-core'
import { formatMmPlain } from '../../language/number-formats.ts'
import { type MarkLabel, placeMarkLabels } from './mark-labels.ts'
import { layoutMarkText, type MarkTextLayout } from './mark-text.ts'

export const BAR_HEIGHT = 30
/** Above the bar, for the two lanes of labels. */
export const MARK_BAND_HEIGHT = 30
/** Of a diagram whose place has not been measured yet. */
export const DEFAULT_DIAGRAM_WIDTH = 1100

const STOCK_LABEL_HEIGHT = 17
const LABEL_GAP = 5

/** Marks are set in a monospaced face of 11 px. */
const textWidth = (text: string) => text.length * 6.6

/** Millimetres to pixels, where the longest stock of the material spans the width. */
export function screenScale(board: CuttingBoard, width: number, maxLengthMm: number): (mm: number) => number {
  const spanMm = Math.max(maxLengthMm, board.stock.lengthMm)
  return mm => (mm / spanMm) * width
}

export function boardMarkLabels(board: CuttingBoard, width: number, maxLengthMm: number): MarkLabel[] {
  const scale = screenScale(board, width, maxLengthMm)
  return placeMarkLabels(board, scale, valueMm => textWidth(formatMmPlain(valueMm)), LABEL_GAP)
}

export function boardTextLayout(board: CuttingBoard, width: number, maxLengthMm: number): MarkTextLayout {
  const barWidth = screenScale(board, width, maxLengthMm)(board.stock.lengthMm)
  return layoutMarkText(board, barWidth, width, textWidth)
}

/** Of a diagram with a list of marks, or with labels above its bar, or with neither. */
export function diagramHeight(text: MarkTextLayout | undefined, labels: MarkLabel[] | undefined): number {
  if (text) return text.height
  if (!labels) return BAR_HEIGHT
  return MARK_BAND_HEIGHT + BAR_HEIGHT + (labels.at(-1)!.below ? STOCK_LABEL_HEIGHT : 0)
}
