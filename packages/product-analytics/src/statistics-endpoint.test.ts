/*
 * Checks the pure helpers behind an event: the collector address a page may use, the canonical
 * language tag and the merging of visible stretches.
 */
import { expect, test } from 'vitest'
import { canonicalLanguage } from './language.ts'
import { statisticsEndpoint } from './statistics-endpoint.ts'
import { mergeIntervals } from './visible-time.ts'

const desktop = 'marlox://app/calculators/cutting-app/'
const site = 'https://marlox.example/tool/'
const local = 'http://127.0.0.1:4000/tool/'

// A slash at the end is dropped on the site, but on the desktop the path must be exactly `/stat`.
test.each([
  [desktop, '/stat', 'marlox://app/stat'],
  [desktop, '/stat/', null],
  [desktop, '/stat?x=1', null],
  [site, '/stat', 'https://marlox.example/stat'],
  [site, '/stat/', 'https://marlox.example/stat'],
  [site, 'https://other.example/stat/', 'https://other.example/stat'],
  [site, 'http://other.example/stat', null],
  [site, 'http://localhost/stat', null],
  [site, 'https://[::1]/stat', null],
  [site, 'https://user@other.example/stat', null],
  [site, '/stat#part', null],
  [site, 'marlox://app/stat', null],
  [site, 'https://', null],
  [site, '', null],
  [local, '/stat', 'http://127.0.0.1:4000/stat'],
])('a page at %s with the collector "%s" may use %s', (page, endpoint, accepted) => {
  expect(statisticsEndpoint(endpoint, page)).toBe(accepted)
})

test('languages are canonical tags of at most 63 characters', () => {
  // `ru` with seven parts of nine characters has 65, two over the limit; `en-a` ends in a single
  // letter that must introduce another subtag.
  const tags = ['en-us', 'русский', 'r', 'x'.repeat(9), `ru${'-abcdefgh'.repeat(7)}`, 'en-a']
  expect(tags.map(canonicalLanguage)).toEqual(['en-US', ...Array(5).fill(undefined)])
})

test('stretches that touch or overlap are one', () => {
  // `[5, 3]` ends before it starts and is dropped; `[10, 12]` extends `[0, 10]`.
  expect(
    mergeIntervals([
      [20, 30],
      [5, 3],
      [0, 10],
      [10, 12],
      [25, 26],
    ]),
  ).toEqual([
    [0, 12],
    [20, 30],
  ])
})
