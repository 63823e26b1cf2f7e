/*
 * Tests translation, plural forms, number formats and language switching against the real
 * catalogue files, with fetch replaced by a reader from disk. Each test of the service loads its
 * modules anew, because the current language and the loaded catalogues live in module variables. A
 * test then switches the language, which loads the catalogue, and compares the texts that come
 * out.
 */
import { readFile } from 'node:fs/promises'
import { DEFAULT_MATERIAL_ID, materialIdOf } from '@marlox/cutting-core'
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { MESSAGE_KEYS } from './catalogues.ts'

/**
 * Wrapping the bytes in a Response lets the loader's check of ok and its call of json run as they
 * would on a real fetch.
 */
const catalogueFile = (address: URL) => readFile(address).then(bytes => new Response(bytes))

/** The service as a page finds it at its start. */
async function freshService() {
  // One reset before the four imports gives them a common new set of modules, so switchLanguage
  // and translate see the same current language.
  vi.resetModules()
  return {
    ...(await import('./current-language.ts')),
    ...(await import('./switch-language.ts')),
    ...(await import('./translate.ts')),
    ...(await import('./number-formats.ts')),
  }
}

const fetchCatalogue = vi.fn(catalogueFile)
// The reset drops recorded calls and unused one-time answers. Tests that queue no answer rely on
// catalogueFile being back in place.
beforeEach(() => void vi.stubGlobal('fetch', fetchCatalogue.mockReset()))
afterEach(() => void vi.unstubAllGlobals())

test.each(['en', 'de', 'es', 'fr'])(
  'the catalogue %s translates every key and keeps its values',
  async language => {
    const response = await catalogueFile(new URL(`./messages.${language}.json`, import.meta.url))
    const catalogue: Record<string, string> = await response.json()
    // The order of the keys is compared, too, since the earlier key counts where a message fits
    // two.
    expect(Object.keys(catalogue)).toEqual(MESSAGE_KEYS)
    expect(materialIdOf(catalogue['По умолчанию']!)).toBe(DEFAULT_MATERIAL_ID)
    // Sorted, because a translation may put its values in another order. Plural groups such as
    // {0|…} do not match this pattern and are not compared, and a text without placeholders gives
    // undefined on both sides.
    const placeholders = (text: string) => text.match(/\{\d+\}/g)?.sort()
    for (const [key, text] of Object.entries(catalogue)) {
      expect(placeholders(text), key).toEqual(placeholders(key))
      // The help names the warehouse's buttons as they stand on the screen.
      expect(text.replace(/Со склада|Переместить остатки на склад/, ''), key).toMatch(/^[^а-яё]+$/i)
    }
  },
)

test('values are filled in once, and a missing one leaves its placeholder', async () => {
  const { switchLanguage, translate } = await freshService()
  expect(translate('Готово страниц: {0}. Частей: {1}.', 0)).toBe('Готово страниц: 0. Частей: {1}.')
  await switchLanguage('de')
  expect(translate`Длина заготовки ${3}`).toBe('Rohmateriallänge 3')
  expect(translate`Склад ${1} из ${2}`).toBe('Склад 1 из 2')
  // The first value looks like a placeholder and like a replacement pattern. It must come out as
  // it went in, not be filled with 5 or expanded.
  expect(translate('{0}: {1} мм', '{1} $&', 5)).toBe('{1} $&: 5 mm')
})

test.each([
  ['ru', ['1 доска', '3 доски', '12 досок', '21 доска']],
  ['en', ['1 board', '3 boards', '12 boards', '21 boards']],
  ['fr', ['1 planche', '3 planches', '12 planches', '21 planches']],
] as const)('a word follows its count in %s', async (language, texts) => {
  const { switchLanguage, translate } = await freshService()
  await switchLanguage(language)
  // The counts are picked for where the rules part: 12 ends in 2 but takes the Russian form for
  // many, and 21 is singular in Russian but plural in English and French.
  expect([1, 3, 12, 21].map(count => `${count} ${translate('{0|доска|доски|досок}', count)}`)).toEqual(texts)
})

// These messages have their values filled in already, so the key must be found from the finished
// text. A line without a key stays Russian between translated ones, an exclamation mark does not
// pass for the key's full stop, and the name of an inherited object property is no key.
test.each([
  ['Отсутствуют заготовки для материала «По умолчанию».', 'No stock is available for material “Default”.'],
  ['Отсутствуют заготовки для материала «Брус (1+1)».', 'No stock is available for material “Брус (1+1)”.'],
  [
    'Не удалось открыть локальные данные: На диске не хватает места. Освободите его и откройте калькулятор снова.',
    'Could not open local data: The disk is full. Free some space on it and open the calculator again.',
  ],
  ['Укажите длину.\nСклад пуст.\nУкажите количество.', 'Enter the length.\nСклад пуст.\nEnter the quantity.'],
  ['Готово страниц: 3! Частей: 1!', 'Готово страниц: 3! Частей: 1!'],
  ['constructor', 'constructor'],
])('the finished message %j reads %j', async (message, english) => {
  const { switchLanguage, translateMessage } = await freshService()
  expect(translateMessage(message)).toBe(message)
  await switchLanguage('en')
  expect(translateMessage(message)).toBe(english)
})

test.each([
  ['ru', ['1\u00a0234,5', '1234,5', '1,23']],
  ['en', ['1,234.5', '1234.5', '1.23']],
  ['de', ['1.234,5', '1234,5', '1,23']],
] as const)('numbers in %s', async (language, texts) => {
  const { switchLanguage, formatMm, formatMmPlain, formatMetres } = await freshService()
  await switchLanguage(language)
  // The same 1234.5 goes through three formats: grouped millimetres, millimetres without grouping,
  // and metres, where 1.2345 is rounded to two decimals.
  expect([formatMm, formatMmPlain, formatMetres].map(format => format(1234.5))).toEqual(texts)
})

describe('switching', () => {
  test.each([
    ['es', catalogueFile],
    ['ru', () => Promise.reject(new Error('offline'))],
  ])(
    'a slow catalogue does not overtake a later request, and the page ends in %s',
    async (language, spanish) => {
      const { switchLanguage, currentLanguage } = await freshService()
      const slow = Promise.withResolvers<void>()
      // The one-time answers are used in call order: German waits for slow, and the next request
      // gets the Spanish answer.
      fetchCatalogue.mockImplementationOnce(address => slow.promise.then(() => catalogueFile(address)))
      fetchCatalogue.mockImplementationOnce(spanish)
      const german = switchLanguage('de')
      // Spanish settles while German is still pending. If it loads, the late German must not
      // replace it; if it fails, the page stays in Russian, as German was already given up for it.
      await switchLanguage('es').catch(() => {})
      slow.resolve()
      await german
      expect(currentLanguage()).toBe(language)
    },
  )

  test('a failed load changes nothing and is tried again, once for all who ask', async () => {
    const { switchLanguage, subscribeLanguage, currentLanguage } = await freshService()
    const heard: string[] = []
    subscribeLanguage(() => heard.push(currentLanguage()))
    fetchCatalogue.mockResolvedValueOnce(new Response('{}', { status: 404 }))
    await expect(switchLanguage('fr')).rejects.toThrow()
    // Two requests at once share one fetch and one notification. With the failed attempt before,
    // that makes two fetches, and heard holds a single entry.
    await Promise.all([switchLanguage('fr'), switchLanguage('fr')])
    expect(heard).toEqual(['fr'])
    expect(fetchCatalogue).toHaveBeenCalledTimes(2)
  })
})
