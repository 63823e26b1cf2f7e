import { expect, test } from 'vitest'
import { formatReferenceValue, sourceLink } from './section-texts.ts'

test.each([
  [null, '—'],
  [0, '0'],
  [1234.567, '1\u00a0234,57'],
  [-1.005, '-1,01'],
  ['II', 'II'],
])('%s is written "%s"', (value, text) => {
  expect(formatReferenceValue(value)).toBe(text)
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
