import { expect, test } from 'vitest'
import { counted } from './count-words.ts'

test.each([
  [0, '0 стен'],
  [1, '1 стена'],
  [1.5, '1,5 стены'],
  [2, '2 стены'],
  [5, '5 стен'],
  [11, '11 стен'],
  [21, '21 стена'],
  [1112, '1\u00a0112 стен'],
])('%d walls are counted as "%s"', (count, text) => {
  expect(counted(count, 'стена', 'стены', 'стен')).toBe(text)
})
