/*
 * Checks that spreadLabels moves only a text that overlaps an earlier one.
 */
import { expect, it } from 'vitest'
import { spreadLabels } from './spread-labels.ts'

it('lifts a figure off an earlier one, and leaves a distant one where it is', () => {
  const end = { x: 0, y: 0, depth: 0 }
  const figure = (x: number, y: number) => ({
    start: end,
    end,
    first: end,
    second: end,
    label: { x, y },
    value: '1200 мм',
  })
  const [first, crowded, distant] = spreadLabels([figure(100, 100), figure(120, 104), figure(200, 100)]).map(
    ({ label }) => label,
  )
  expect([first, distant]).toEqual([
    { x: 100, y: 100 },
    { x: 200, y: 100 },
  ])
  // Texts of seven characters collide within 52.5 px sideways, so the second climbs in steps of 4
  // from 104 to 84.
  expect(Math.abs(crowded!.y - 100)).toBeGreaterThanOrEqual(16)
})
