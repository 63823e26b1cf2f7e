import { expect, test } from 'vitest'
import { evaluateExpression } from './evaluate-expression.ts'

test.each([
  [' 35,5 ', 35.5],
  ['.5', 0.5],
  ['- 5', -5],
  ['−12,5', -12.5],
  ['50 + 20', 70],
  ['2+3×4', 14],
  ['10-4-3', 3],
  ['10-12/4*2', 4],
  ['2×-3', -6],
  ['3--2', 5],
  ['4,35×100', 435],
  ['0,1×3', 0.30000000000000004],
  ['3,0000000000000004', 3.0000000000000004],
  ['-3,0000000000000004', -3.0000000000000004],
])('%j reads as %f', (text, value) => {
  expect(evaluateExpression(text)).toBe(value)
})

test.each([
  '',
  '1 000',
  '1,000.5',
  '1.',
  '1e3',
  '--5',
  '+-2',
  '*2',
  '2+',
  '2---3',
  '(2)',
  '1/0',
  '1/-0',
  '0x10',
  'Math.PI',
])('%j is no number', text => {
  expect(evaluateExpression(text)).toBeUndefined()
})

test('what is too large or too long is no number', () => {
  const huge = '9'.repeat(308)
  const texts = [`1/${huge}99`, `${huge}*10/100`, `${huge}+${huge}-${huge}`, '1'.padEnd(1025)]
  expect(texts.map(evaluateExpression)).toEqual(texts.map(() => undefined))
})
