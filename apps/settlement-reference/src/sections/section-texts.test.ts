/*
 * Pins down how the reference writes values, keeps phrases on one line and picks the address of a
 * source.
 */
import { expect, test } from 'vitest'
import { formatReferenceValue, sourceLink, unbroken } from './section-texts.ts'

// The figures are cut to two decimals, with a no-break space between thousands and a true minus
// sign; -1.005 rounds away from zero to −1,01.
test.each([
  [null, '—'],
  [0, '0'],
  [1234.567, '1\u00a0234,57'],
  [-1.005, '−1,01'],
  ['II', 'II'],
])('%s is written "%s"', (value, text) => {
  expect(formatReferenceValue(value)).toBe(text)
})

test.each([
  'Нет в таблицах СП_131.13330.2025 и СНиП_23-05-95*.',
  'Отопительный период ≤_+8_°C',
  'Рязань (18_км), 3 места по таблице_К.1 и карте_2',
  'Толщина стенки гололёда_b',
  'Холодная пятидневка_·_0,92',
])('"%s" does not break where it has a low line', text => {
  // The input has plain spaces where the low lines stand, so a space tied by mistake fails the
  // test as well as one left loose.
  expect(unbroken(text.replaceAll('_', ' '))).toBe(text.replaceAll('_', '\u00a0'))
})

test('a source leads to the document that ships with the reference, else to the web and nowhere else', () => {
  const source = { id: 'x', title: '', edition: '', method: 'map' } as const
  const links = [
    { id: 'sp22', url: 'https://norms.example/' },
    { url: 'https://norms.example/a' },
    { url: 'javascript:alert(1)' },
    { url: '' },
  ].map(change => sourceLink({ ...source, ...change }))
  expect(links).toEqual([
    '/reference/settlements/documents/sp22.pdf',
    'https://norms.example/a',
    undefined,
    undefined,
  ])
})
