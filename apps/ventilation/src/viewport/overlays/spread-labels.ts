import type { DimensionLabel } from '../../scene/screen/dimension-label.ts'
import type { ScreenPoint } from '../../scene/screen/projector.ts'

const LINE_HEIGHT_PX = 16
const LETTER_WIDTH_PX = 7.5

/** How far a drawn cursor with its badge reaches from its point: up and left, and down and right. */
const CURSOR_BEFORE_PX = 13
const CURSOR_AFTER_PX = 28

/** Moves a text sideways out from under a cursor, which stands right at the end of a window's dimensions. */
export function besideCursor<Label extends DimensionLabel>(dimension: Label, cursor?: ScreenPoint): Label {
  if (!cursor) return dimension
  const { x, y } = dimension.label
  const halfWidth = (dimension.value.length * LETTER_WIDTH_PX) / 2
  const left = cursor.x - CURSOR_BEFORE_PX - halfWidth
  const right = cursor.x + CURSOR_AFTER_PX + halfWidth
  const level = y > cursor.y - CURSOR_BEFORE_PX && y - LINE_HEIGHT_PX < cursor.y + CURSOR_AFTER_PX
  if (!level || x <= left || x >= right) return dimension
  return { ...dimension, label: { x: x < cursor.x ? left : right, y } }
}

function collide(a: DimensionLabel, b: DimensionLabel): boolean {
  const reach = ((a.value.length + b.value.length) * LETTER_WIDTH_PX) / 2
  return Math.abs(a.label.x - b.label.x) < reach && Math.abs(a.label.y - b.label.y) < LINE_HEIGHT_PX
}

/** Lifts each text that would lie on an earlier one until it stands clear. */
export function spreadLabels<Label extends DimensionLabel>(labels: readonly Label[]): Label[] {
  const placed: Label[] = []
  for (let next of labels) {
    while (placed.some(earlier => collide(earlier, next)))
      next = { ...next, label: { x: next.label.x, y: next.label.y - LINE_HEIGHT_PX / 4 } }
    placed.push(next)
  }
  return placed
}
