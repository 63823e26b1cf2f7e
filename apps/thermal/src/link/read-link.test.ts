/*
 * Checks how the query of an address becomes a construction, and how a construction gets into an
 * address. Older links with one parameter per value and codes under `c` both pass through
 * `readLinkInput`; damaged and unsupported ones must fail with different messages. The last group
 * checks `loadStartInput`, which chooses between the link, the stored draft and the initial input.
 * A failed link there yields a warning beside the chosen input instead of an error.
 */
import { climateOf, settlement } from '@marlox/testing'
import { type EnvelopeInput, serializeDraft } from '@marlox/thermal-core'
import { afterEach, describe, expect, test, vi } from 'vitest'
import { defaultEnvelopeInput } from '../model/default-input.ts'
import { LINK_WITHOUT_CLIMATE } from '../testing/constructions.ts'
import { isLinkKey, readLinkInput } from './read-link.ts'
import { buildShareUrl } from './share-url.ts'
import { loadStartInput } from './start-input.ts'

const damaged = 'Ссылка на расчёт повреждена или содержит неполные данные.'
const unsupported = 'Неподдерживаемая версия ссылки на расчёт.'

// Without this, a `fetch` stubbed by one test would answer the tests after it.
afterEach(() => vi.unstubAllGlobals())

describe('an older link', () => {
  const months = Array.from({ length: 12 }, (_, month) => month).join()
  const parameters: Record<string, string> = {
    calc: '2',
    layers: '2',
    type: 'wall',
    condition: 'A',
    ti: '1e1',
    hi: '.5',
    to: '-5.',
    ho: 'empty',
    name: 'Стена',
    climate: 'sp131-0001-majkop',
    'climate.t5': '-15',
    'climate.days': '143',
    'climate.tHeat': '2.7',
    'climate.hCold': '77',
    'climate.tMonths': months,
    'l0.uid': 'a',
    'l0.type': 'solid',
    'l0.d': '250',
    'l0.on': '1',
    'l0.m': 'brick-solid',
    'l1.uid': 'b',
    'l1.name': 'Каркас',
    'l1.type': 'cross-frame',
    'l1.d': '150',
    'l1.on': '0',
    'l1.execution': 'frame',
    'l1.studWidth': '50',
    'l1.studStep': '600',
    'l1.cross.m': 'wood-pine',
    'l1.cross.width': '50',
    'l1.cross.d': '50',
    'l1.cross.step': '600',
  }
  // A change of undefined removes the parameter altogether, which is how the cases for absent
  // values are made. The language in front belongs to the page and must not disturb the reading.
  const open = (changes: Record<string, string | undefined> = {}) => {
    const entries = Object.entries({ ...parameters, ...changes }).filter(([, value]) => value !== undefined)
    return readLinkInput(`?lang=en&${new URLSearchParams(entries as [string, string][])}`)
  }

  test('opens with the texts of the catalogue and its own numbers', async () => {
    const input = (await open()) as EnvelopeInput
    // The number forms are deliberately odd: '1e1' reads as 10, '.5' as 0.5, '-5.' as -5, and
    // 'empty' as NaN. The locality is a text from the catalogue, while the cold temperature of -15
    // comes from the link.
    expect(input).toMatchObject({
      kind: 'wall',
      operationCondition: 'A',
      insideTemperatureC: 10,
      insideHumidityPct: 0.5,
      outsideTemperatureC: -5,
      outsideHumidityPct: Number.NaN,
      climate: { locality: 'Майкоп', region: 'Республика Адыгея (Адыгея)', coldFiveDayC: -15 },
    })
    expect(input.climate).not.toHaveProperty('country')
    const [brick, frame] = input.layers
    // The first layer has no name parameter, so its name comes from the material.
    expect(brick).toMatchObject({ name: 'Кирпич керамический полнотелый', enabled: true })
    expect(brick!.material).not.toHaveProperty('densityKgM3')
    expect(frame).toMatchObject({
      enabled: false,
      execution: { mode: 'frame', cross: { memberDepthMm: 50, material: { name: 'Сосна поперёк волокон' } } },
    })
  })

  // A single change to the valid link above makes each case, so the refusal can be put down to
  // that change.
  test.each([
    ['a decimal comma', { ti: '1,5' }],
    ['an infinite number', { ti: 'Infinity' }],
    ['endless digits that are no number', { ti: `${'1'.repeat(500_000)}x` }],
    ['eleven months', { 'climate.tMonths': '0,1,2,3,4,5,6,7,8,9,10' }],
    ['a flag in words', { 'l0.on': 'true' }],
    ['no count of layers', { layers: undefined }],
    ['a count beyond the parameters', { layers: '99999' }],
    ['a layer without identity', { 'l0.uid': undefined }],
    ['a layer beyond the count', { 'l5.d': '1' }],
    ['cross members without material', { 'l1.cross.m': undefined }],
    ['an unknown climate value', { 'climate.snow': '1' }],
  ])('with %s is damaged', async (_, changes) => {
    await expect(open(changes)).rejects.toThrow(damaged)
  })

  // The limit itself still opens, and one layer more is refused.
  test.each([
    [1000, true],
    [1001, false],
  ])('of %s layers opens: %s', async (count, opens) => {
    const layers: Record<string, string> = { layers: String(count) }
    for (let index = 0; index < count; index++)
      for (const [key, value] of Object.entries({
        uid: String(index),
        name: '',
        type: 'solid',
        d: '1',
        on: '1',
      }))
        layers[`l${index}.${key}`] = value
    // The pattern takes 'l0.uid' but not 'layers'. These keys have to go first, or the cross
    // members of the frame would remain on the plain layer 1 that is built here.
    const ownLayers = Object.keys(parameters).filter(key => /^l\d/.test(key))
    const opened = open({ ...Object.fromEntries(ownLayers.map(key => [key, undefined])), ...layers })
    if (opens) expect((await opened)?.layers).toHaveLength(count)
    else await expect(opened).rejects.toThrow(damaged)
  })

  test('of another version is not known', async () => {
    // Version 1 gets the message about versions, though its other parameters would open under
    // version 2.
    await expect(open({ calc: '1' })).rejects.toThrow(unsupported)
  })
})

test.each([
  ['?lang=ru&page=2', undefined],
  ['?c=FAgCAAB38w&lang=en', 'Майкоп'],
])('%s carries %s', async (query, locality) => {
  expect((await readLinkInput(query))?.climate.locality).toBe(locality)
})

// A code must be the sole link parameter, which the first two queries break. In the third, `c` is
// present but empty: that is not the same as an absent `c`, so it goes to the decoder and fails
// there.
test.each([['?c=FAgCAAB38w&c=FAgCAAB38w'], ['?c=FAgCAAB38w&name=a'], ['?c=']])(
  '%s is damaged',
  async query => {
    await expect(readLinkInput(query)).rejects.toThrow(damaged)
  },
)

test('only the parameters of links are taken for them', () => {
  const own = ['c', 'calc', 'layers', 'ho', 'climate', 'climate.x', 'l0.d', 'l12.m.rho']
  // The names after the spread are near misses: 'l.d' has no digits, 'l1' has no dot, and
  // 'climates' continues without one.
  expect([...own, 'lang', 'climates', 'l.d', 'level', 'l1'].filter(isLinkKey)).toEqual(own)
})

describe('the address', () => {
  const input = defaultEnvelopeInput()

  // The first address loses its older parameters and the link parameter in its hash. The second
  // keeps its page parameters and '#mass', and the old `c` gives way to a new one at the end.
  test.each([
    ['marlox://app/a?lang=ru&calc=2&l0.d=5#calc=1', /^marlox:\/\/app\/a\?c=[\w-]+$/],
    [
      'https://site.test/a?lang=en&c=old&tab=2#mass',
      /^https:\/\/site\.test\/a\?lang=en&tab=2&c=[\w-]+#mass$/,
    ],
  ])('%s gets the link', async (address, expected) => {
    const url = buildShareUrl(input, address)
    expect(url).toMatch(expected)
    // The written address is read back too, since the pattern alone would accept any code of the
    // right characters.
    expect((await readLinkInput(new URL(url).search))?.layers).toHaveLength(4)
  })

  test('drops the thousands of parameters of a long older link', async () => {
    const older = Array.from({ length: 50_000 }, (_, index) => `l${index}.d=100`).join('&')
    expect(buildShareUrl(input, `marlox://app/a?${older}`)).toMatch(/^marlox:\/\/app\/a\?c=[\w-]+$/)
  })

  test('carries the climate of a settlement itself, and few signs more than its code', async () => {
    const climate = {
      ...input.climate,
      sourceKind: 'sp',
      settlementCode: 7,
      datasetVersion: 'ru-1',
      latitude: 55,
      longitude: 37,
    } as const
    const url = buildShareUrl({ ...input, climate }, 'marlox://app/')
    expect(url.length).toBeLessThan(150)
    // The climate returns whole with no `fetch` stubbed, so its values must come out of the link.
    expect((await readLinkInput(new URL(url).search))?.climate).toEqual(climate)
  })
})

describe('at the start', () => {
  const initial = defaultEnvelopeInput()
  // A second call, not a spread of `initial`: a spread would share the array of layers, and the
  // assignment below would then change `initial` as well.
  const draft = { ...defaultEnvelopeInput(), name: 'Моя стена' }
  draft.layers[1] = { ...draft.layers[1]!, enabled: false }
  const text = serializeDraft(draft)

  // A link that fails leaves a warning and gives way to the draft, or to the initial input if
  // there is none. A broken draft falls back without a warning.
  test.each([
    ['nothing', '', null, { input: initial, source: 'default' }],
    ['a draft', '', text, { input: draft, source: 'draft' }],
    ['a broken draft', '', '{}', { input: initial, source: 'default' }],
    ['a broken link and a draft', '?c=x', text, { input: draft, source: 'draft', warning: damaged }],
    ['a broken link', '?calc=1', '', { input: initial, source: 'default', warning: unsupported }],
  ])('%s', async (_, query, draftText, expected) => {
    expect(await loadStartInput(query, draftText, initial)).toEqual(expected)
  })

  test('a link wins over a draft, unless it is the draft’s own', async () => {
    // Another area is enough to make this a different calculation, so the link is opened.
    const other = new URL(buildShareUrl({ ...draft, areaM2: 12 }, 'marlox://app/')).search
    expect(await loadStartInput(other, text, initial)).toMatchObject({ source: 'url', input: { areaM2: 12 } })
    const own = new URL(buildShareUrl(draft, 'marlox://app/')).search
    // The link made from the draft itself yields the draft as it was kept, with 'draft' as its
    // source.
    expect(await loadStartInput(own, text, initial)).toEqual({ input: draft, source: 'draft' })
  })

  test('an earlier link waits while the service has no climate for it, and then opens', async () => {
    // An answer with an error status and a request that fails outright must end alike: the draft
    // opens, and `linkWaits` tells that the link can be tried again.
    for (const fail of [
      async () => new Response(null, { status: 503 }),
      () => Promise.reject(new TypeError('Failed to fetch')),
    ]) {
      vi.stubGlobal('fetch', fail)
      expect(await loadStartInput(LINK_WITHOUT_CLIMATE, text, initial)).toEqual({
        input: draft,
        source: 'draft',
        warning: 'Не удалось загрузить справочник. Повторите попытку.',
        linkWaits: true,
      })
    }
    const climate = climateOf(settlement(1, 'Аксень'))
    vi.stubGlobal('fetch', async () => Response.json(climate))
    const opened = await loadStartInput(LINK_WITHOUT_CLIMATE, text, initial)
    expect(opened).toMatchObject({ source: 'url', input: { climate } })
    // It is the draft's own, too, though the draft's link has another form by now.
    const own = { ...opened.input, name: 'Моя стена' }
    // A changed name does not make the link a foreign one: the draft comes back with its new name.
    expect((await loadStartInput(LINK_WITHOUT_CLIMATE, serializeDraft(own), initial)).input).toEqual(own)
  })

  // NaN does not equal itself under `===`, and -0 equals 0 there, so a plain comparison would
  // misjudge both. `toEqual` tells -0 from 0, so the sign has to survive as well.
  test.each([Number.NaN, -0])('a draft with %o degrees outside still knows its own link', async degrees => {
    const edited = { ...draft, outsideTemperatureC: degrees }
    const own = new URL(buildShareUrl(edited, 'marlox://app/')).search
    expect((await loadStartInput(own, serializeDraft(edited), initial)).input).toEqual(edited)
  })
})
