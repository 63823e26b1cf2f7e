import type { DimensionLabel } from '../../scene/screen/dimension-label.ts'

const LINE_HEIGHT_PX = 16
const LETTER_WIDTH_PX = 7.5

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
