import { expect, test } from 'vitest'
import { resistanceTone } from './resistance-tone.ts'

test.each([
  [3, 1.3, 3, 'pass'],
  [2, 1.3, 3, 'warning'],
  [1, 1.3, 3, 'risk'],
  [3, 3.2, 2.8, 'risk'],
  [3, 0, 3, 'muted'],
  [Number.NaN, 1.3, 3, 'muted'],
])('a resistance of %s against %s and %s is %s', (actual, sanitary, required, tone) => {
  expect(resistanceTone(actual, sanitary, required)).toBe(tone)
})
