import { truncateText } from '../texts/numbers.ts'
import { element, rule, tableGround, text } from './svg.ts'

const MOST_ROWS = 9
const PADDING = 1.2

/** A table that fills its place; of a longer one only the beginning is shown. The first row is the header. */
export function sheetTable(
  rows: string[][],
  x: number,
  y: number,
  width: number,
  height: number,
  columnWidths: number[],
): string[] {
  const shown =
    rows.length > MOST_ROWS
      ? [...rows.slice(0, MOST_ROWS - 1), ['Продолжение — на дополнительных листах.']]
      : rows
  const pitch = height / Math.max(1, shown.length)
  const size = Math.max(1.55, Math.min(2.3, 0.42 * pitch))
  const columnStarts = columnWidths.map((_, column) =>
    columnWidths.slice(0, column).reduce((start, columnWidth) => start + columnWidth, x),
  )

  const cell = (content: string, row: number, column: number) => {
    const id = `cell-${x}-${y}-${row}-${column}`
    const start = columnStarts[column]! + PADDING
    const room = columnWidths[column]! - 2 * PADDING
    const letters = Math.max(4, Math.floor(room / (0.65 * size)))
    const clip = element('rect', { x: start, y: y + row * pitch, width: room, height: pitch })
    return [
      element('clipPath', { id }, clip),
      text(start, y + pitch * (row + 0.67), size, truncateText(content, letters), {
        style: row === 0 ? 'bold' : column > 0 ? 'mono' : undefined,
        room,
        clipPath: `url(#${id})`,
      }),
    ]
  }

  return [
    ...tableGround(x, y, width, height, pitch),
    ...columnStarts.slice(1).map(start => rule(start, y, start, y + height)),
    ...shown.slice(1).map((_, index) => rule(x, y + (index + 1) * pitch, x + width, y + (index + 1) * pitch)),
    ...shown.flatMap((cells, row) => cells.flatMap((content, column) => cell(content, row, column))),
  ]
}
