import { expect, test } from 'vitest'
import {
  formatFixed,
  formatGiven,
  formatGivenSigned,
  formatSigned,
  formatSignificant,
  formatUpTo,
  numberFieldText,
  parseNumberField,
} from './number-format.ts'

test.each([
  [formatFixed(2.5, 1), '2,5'],
  [formatFixed(2), '2,00'],
  [formatFixed(1234.5, 1), '1\u00a0234,5'],
  [formatFixed(-0.3, 0), '0'],
  [formatFixed(Number.NaN), '—'],
  [formatFixed(undefined), '—'],
  [formatSigned(0), '0,0'],
  [formatSigned(3), '+3,0'],
  [formatSigned(-3), '−3,0'],
  [formatGiven(-52.5), '−52,5'],
  [formatGiven(20, 1), '20,0'],
  [formatGiven(21.25, 1), '21,25'],
  [formatGiven(123_456.7, 1), '123\u00a0456,7'],
  [formatGiven(0.1 + 0.2), '0,3'],
  [formatGiven(undefined), '—'],
  [formatGivenSigned(21.5, 0), '+21,5'],
  [numberFieldText(-3.5), '-3,5'],
  [formatUpTo(1.2345, 3), '1,235'],
  [formatUpTo(1.2, 3), '1,2'],
  [formatSignificant(12.3456), '12,35'],
  [numberFieldText(12345.678), '12345,678'],
  [numberFieldText(Number.NaN), ''],
  [formatFixed(1234.5, 1, 'en-GB'), '1,234.5'],
  [numberFieldText(1234.5, 'en-GB'), '1234.5'],
  [numberFieldText(1234.5, 'de-DE'), '1234,5'],
])('%s is %s', (shown, expected) => {
  expect(shown).toBe(expected)
})

test.each([
  ['12,5', 12.5],
  ['1 200', 1200],
  ['15\u00a0420,5', 15_420.5],
  ['−24', -24],
  ['1 2', Number.NaN],
  ['1 2000', Number.NaN],
  ['1,2,3', Number.NaN],
  ['  ', Number.NaN],
  [' 1e-7 ', 1e-7],
  ['1e999', Number.NaN],
  ['0x10', Number.NaN],
])('"%s" is read as %d', (text, value) => {
  expect(parseNumberField(text)).toBe(value)
})
