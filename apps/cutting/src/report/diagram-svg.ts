import { type CuttingBoard, expandPartCopies, partRunEnd } from '@marlox/cutting-core'
import { printable } from '@marlox/pdf/printable'
import { formatMmPlain } from '../language/number-formats.ts'
import { DIAGRAM_COLORS, partColor, remnantColors } from '../results/diagram/colors.ts'
import { kerfMarks } from '../results/diagram/kerf-marks.ts'
import { type MarkLabel, placeMarkLabels } from '../results/diagram/mark-labels.ts'
import { layoutMarkText, type MarkTextLayout } from '../results/diagram/mark-text.ts'
import { fitPartLabel, runLabel } from '../results/diagram/part-label.ts'
import { reportMm, reportTextWidth } from './report-text.ts'
import { type SvgAttributes, svgElement, svgText } from './svg-element.ts'

// All sizes are points.
export const BAR_HEIGHT = 13
const TEXT_SIZE = 7
const MARK_SIZE = 5.5
const LANE_HEIGHT = 7
const THIN_LINE = 0.45
const HATCH_PITCH = 5
const NARROWEST_CUT = 0.8
const NARROWEST_LABELLED_REMNANT = 36
const COUNT_END = 20
/** Bold digits are this much wider than those that are measured, at most. */
const BOLD_WIDENING = 1.02

const BOLD = { 'font-weight': 'bold' }

/** The board and the place of its bar in the drawing. */
interface Bar {
  board: CuttingBoard
  x: (mm: number) => number
  /** Points per millimetre. */
  scale: number
  top: number
  height: number
  /** Pieces and remnant carry labels, unless the list of marks lies over them. */
  labelled: boolean
}

/** The room that the count leaves to the boards, and the scale at which the longest of them fills it. */
function boardRoom(board: CuttingBoard, width: number, count: number | undefined, maxLengthMm: number) {
  const left = count === undefined ? 1 : 25
  const available = width - left - 1
  return { left, available, scale: available / Math.max(maxLengthMm, board.stock.lengthMm) }
}

export function reportTextLayout(
  board: CuttingBoard,
  width: number,
  count: number | undefined,
  maxLengthMm: number,
): MarkTextLayout {
  const { available, scale } = boardRoom(board, width, count, maxLengthMm)
  return layoutMarkText(
    board,
    board.stock.lengthMm * scale,
    available,
    text => reportTextWidth(text, TEXT_SIZE),
    {
      padding: 3,
      lineHeight: 9,
      baseHeight: BAR_HEIGHT,
      gap: 4,
    },
  )
}

/** Halfway to white: easy on ink, and black text stays clear on it. */
function lighten(color: string): string {
  return color.replace(/\w\w/g, byte => Math.round((Number.parseInt(byte, 16) + 255) / 2).toString(16))
}

function stretch({ top, height }: Bar, left: number, width: number, paint: SvgAttributes): string {
  return svgElement('rect', { x: left, y: top, width, height, ...paint })
}

function centredLabel({ top }: Bar, text: string, left: number, width: number): string {
  return svgText(text, { x: left + width / 2, y: top + 9, 'font-size': TEXT_SIZE, 'text-anchor': 'middle' })
}

function* stockElements(bar: Bar): Generator<string> {
  const { lengthMm, trimMm } = bar.board.stock
  yield stretch(bar, bar.x(0), lengthMm * bar.scale, {
    fill: '#e9ecee',
    stroke: '#9caeb5',
    'stroke-width': 0.5,
  })
  if (trimMm > 0) yield stretch(bar, bar.x(0), trimMm * bar.scale, { fill: DIAGRAM_COLORS.trim })
}

function* pieceElements(bar: Bar): Generator<string> {
  for (const part of bar.board.parts) {
    const left = bar.x(part.startMm)
    const width = (partRunEnd(bar.board, part) - part.startMm) * bar.scale
    yield stretch(bar, left, width, {
      fill: lighten(partColor(part.partId)),
      stroke: '#ffffff',
      'stroke-width': THIN_LINE,
    })
    const label = bar.labelled && fitPartLabel(runLabel(part), part.lengthMm, width, TEXT_SIZE)
    if (label) yield centredLabel(bar, printable(label), left, width)
  }
}

function* remnantElements(bar: Bar): Generator<string> {
  const { stock, remnantMm, reusable } = bar.board
  if (remnantMm <= 0) return
  const { ground, hatch } = remnantColors(reusable)
  const left = bar.x(stock.lengthMm - remnantMm)
  const width = remnantMm * bar.scale
  yield stretch(bar, left, width, { fill: ground })
  // One path for all lines: the writer's time goes by the number of elements.
  const lines = Array.from({ length: Math.floor(width / HATCH_PITCH) }, (_, index) => {
    const from = left + index * HATCH_PITCH
    const to = Math.min(bar.x(stock.lengthMm), from + 8)
    return `M${from.toFixed(2)} ${bar.top + bar.height - 1}L${to.toFixed(2)} ${bar.top + 1}`
  })
  if (lines.length > 0)
    yield svgElement('path', { d: lines.join(''), fill: 'none', stroke: hatch, 'stroke-width': THIN_LINE })
  if (bar.labelled && width > NARROWEST_LABELLED_REMNANT)
    yield centredLabel(bar, reportMm(remnantMm), left, width)
}

function* cutElements(bar: Bar): Generator<string> {
  const { board, x, scale, top, height } = bar
  const fill = DIAGRAM_COLORS.cut
  for (const [index, { startMm, widthMm, copies, spacingMm, spanMm }] of kerfMarks(board).entries()) {
    const left = x(startMm)
    if (copies === 1) {
      const width = Math.min(x(board.stock.lengthMm) - left, Math.max(NARROWEST_CUT, widthMm * scale))
      yield stretch(bar, left, width, { fill })
    } else {
      const id = `cut-${index}`
      const tile = { id, patternUnits: 'userSpaceOnUse', x: left, y: top, width: spacingMm * scale, height }
      yield svgElement('pattern', tile, svgElement('rect', { width: widthMm * scale, height, fill }))
      yield stretch(bar, left, spanMm * scale, { fill: `url(#${id})` })
    }
  }
}

function markElements({ top, height }: Bar, labels: MarkLabel[]): string[] {
  return labels.map(({ valueMm, labelX, anchor, lane, below }) => {
    const y = below ? top + height + 7 : top - 2 - LANE_HEIGHT * lane
    return svgText(formatMmPlain(valueMm), {
      x: labelX,
      y,
      'font-size': MARK_SIZE,
      'text-anchor': anchor,
      ...BOLD,
    })
  })
}

/** Five digits and more are set smaller: the edge of the drawing would cut 12000× down to 2000×. */
function countElement({ top, height }: Bar, count: number): string {
  const text = `${count}×`
  return svgText(text, {
    x: COUNT_END,
    y: top + height / 2 + 2.5,
    'font-size': Math.min(TEXT_SIZE, COUNT_END / (reportTextWidth(text, 1) * BOLD_WIDENING)),
    'text-anchor': 'end',
    ...BOLD,
  })
}

function textElements({ x, top }: Bar, { lines, left, padding, lineHeight }: MarkTextLayout): string[] {
  return lines.map((line, index) =>
    svgText(line, {
      x: x(0) + left,
      y: top + padding + TEXT_SIZE + index * lineHeight,
      'font-size': TEXT_SIZE,
    }),
  )
}

interface DrawingOptions {
  showMarks: boolean
  /** How many boards are cut to this pattern; the drawing of a single board has none. */
  count?: number
  /** The length that spans the width. */
  maxLengthMm: number
  /** Lists the marks inside the bar; it wins over `showMarks`. */
  textLayout?: MarkTextLayout
  /** Goes on with the list of the drawing before, which has shown the count. */
  continuation: boolean
}

export function diagramSvg(
  packed: CuttingBoard,
  width: number,
  { showMarks, count, maxLengthMm, textLayout, continuation }: DrawingOptions,
): string {
  const board = expandPartCopies(packed)
  const { left, scale } = boardRoom(board, width, count, maxLengthMm)
  const x = (mm: number) => left + mm * scale
  const marked = showMarks && !textLayout
  const labels = marked
    ? placeMarkLabels(board, x, valueMm => reportTextWidth(formatMmPlain(valueMm), MARK_SIZE), 2)
    : []
  const top = marked ? (labels.some(label => label.lane === 1) ? 16 : 9) : 1
  const bar: Bar = {
    board,
    x,
    scale,
    top,
    height: textLayout?.boardHeight ?? BAR_HEIGHT,
    labelled: !textLayout,
  }
  const height = top + (textLayout?.height ?? BAR_HEIGHT) + (labels.at(-1)?.below ? 9 : 1)
  const elements = [
    ...stockElements(bar),
    ...pieceElements(bar),
    ...remnantElements(bar),
    ...(marked ? cutElements(bar) : []),
    ...markElements(bar, labels),
    ...(count === undefined || continuation ? [] : [countElement(bar, count)]),
    ...(textLayout ? textElements(bar, textLayout) : []),
  ]
  const frame = { xmlns: 'http://www.w3.org/2000/svg', width, height, viewBox: `0 0 ${width} ${height}` }
  return svgElement('svg', frame, elements.join(''))
}
