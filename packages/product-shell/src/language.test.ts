/*
 * Checks how a language is put into an address and how one is chosen from query, storage, browser
 * and country.
 */
import { expect, test } from 'vitest'
import { browserLanguage, languageForCountry, resolveLanguage, urlWithLanguage } from './language.ts'

// `set` replaces the first `lang` in its place and drops repeats, so other parameters keep their
// order.
test.each([
  ['/', 'en', '/?lang=en'],
  ['/news?x=1#top', 'de', '/news?x=1&lang=de#top'],
  ['/?lang=ru&x=a b&lang=en', 'fr', '/?lang=fr&x=a+b'],
  ['?lang=de', 'es', '/?lang=es'],
  ['https://site.test/news', 'de', 'https://site.test/news?lang=de'],
  ['marlox://app/pricing?x=1#top', 'de', '/pricing?x=1&lang=de#top'],
] as const)('%s in %s is %s', (address, language, expected) => {
  expect(urlWithLanguage(address, language)).toBe(expected)
})

// A query code must match exactly: `EN` falls through to the stored `es`, while the browser's
// `en-GB` is cut to `en`.
test.each([
  ['?lang=fr', 'de', ['es'], 'fr'],
  ['lang=EN', 'es', ['de'], 'es'],
  ['?lang=en-US', null, ['pt-BR', 'en-GB'], 'en'],
  ['', 'xx', undefined, 'ru'],
] as const)('address %s, stored %s and browser %s give %s', (query, stored, tags, expected) => {
  expect(resolveLanguage(query, stored, tags)).toBe(expected)
})

test('a country decides only where it has a language of its own', () => {
  expect(['at', 'VE', 'CH', 'RUS', null].map(languageForCountry)).toEqual([
    'de',
    'es',
    undefined,
    undefined,
    undefined,
  ])
  expect(browserLanguage([])).toBeUndefined()
})
