/*
 * Checks the lines that explain an offer, and the clock text of durations, against small hand-made
 * layouts. `layout` builds only the board fields needed here and lets `summarizeBoards` work out
 * the totals, so the expected lines follow from remnants and copies alone.
 */
import { type CuttingBoard, type CuttingResult, summarizeBoards } from '@marlox/cutting-core'
import { expect, test } from 'vitest'
import { describeImprovement } from './describe-improvement.ts'
import { formatDuration } from './format-duration.ts'
import { emptyResult } from './run-records.ts'

/** Boards of 900 mm with one piece each, given by their remnant and copies; a remnant from 300 mm is kept. */
function layout(...boards: [remnantMm: number, copies: number, origin?: 'offcut'][]): CuttingResult {
  // `[200, 2]` gives two boards with a 700 mm piece and 200 mm of waste each; `[400, 1]` gives one
  // 500 mm piece and no waste, since 400 mm is kept.
  const cut = boards.map(([remnantMm, copies, origin = 'new']) => {
    const reusable = remnantMm >= 300
    const parts = [{ lengthMm: 900 - remnantMm }]
    return {
      stock: { lengthMm: 900, origin },
      parts,
      remnantMm,
      copies,
      reusable,
      wasteMm: reusable ? 0 : remnantMm,
    }
  }) as CuttingBoard[]
  return { ...emptyResult(), boards: cut, summary: summarizeBoards(cut) }
}

// In the third case the remnants are 600, 600, 300, 300 against 600, 600, 500, so the third place
// differs, and the 100 mm board adds waste.
test.each([
  [layout([400, 2]), layout([400, 1], [400, 1]), ['лучший найденный раскрой совпадает с быстрым вариантом']],
  [
    layout([200, 2]),
    layout([0, 1], [400, 1]),
    ['самый длинный пригодный остаток: 0 → 400 мм', 'отходов меньше на 400 мм'],
  ],
  [
    layout([600, 2], [300, 2]),
    layout([600, 1], [500, 1], [600, 1], [100, 1]),
    ['пригодный остаток № 3 по длине: 300 → 500 мм', 'нерабочий отход больше на 100 мм'],
  ],
  [
    layout([500, 1]),
    layout([400, 2]),
    ['выполнена ещё 1 деталь', 'досок больше на 1', 'общая длина заготовок больше на 900 мм'],
  ],
  [layout([0, 1]), layout([0, 1, 'offcut']), ['Новые доски: 1 → 0', 'Расход новых досок: 900 → 0 мм']],
])('an offer says how it differs from the quick layout (%#)', (current, result, lines) => {
  expect(describeImprovement({ current, result })).toEqual(lines)
})

// The first case shows that part of a second is cut off, not rounded up.
test.each([
  [59_999, '00:59'],
  [75_000, '01:15'],
  [3_600_000, '1:00:00'],
  [3_723_000, '1:02:03'],
])('%i ms read %s', (ms, text) => {
  expect(formatDuration(ms)).toBe(text)
})
