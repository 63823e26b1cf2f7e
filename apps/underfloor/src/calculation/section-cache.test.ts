import type { SectionInput, SelectionRequest } from '@marlox/underfloor-core'
import { expect, test } from 'vitest'
import { defaultUnderfloorSettings, withSection } from '../state/underfloor-settings.ts'
import { ResultCache } from './result-cache.ts'
import { buildSectionInput, sectionCacheKey } from './section-input.ts'

const SETTINGS = defaultUnderfloorSettings()
const INPUT = buildSectionInput(SETTINGS, undefined)
const SELECTION: SelectionRequest = {
  auto: { pipe: true, spacing: false, supply: true, delta: true },
  layout: 'spiral',
  maxRippleC: 4,
}

test('the outdoor temperature belongs to a floor on ground only', () => {
  expect(buildSectionInput(SETTINGS, -30)).toEqual(INPUT)
  expect(buildSectionInput(withSection(SETTINGS, { lowerBoundary: 'ground' }), -30).outdoorC).toBe(-30)
})

test.each<[Partial<SectionInput>, Partial<SelectionRequest>, boolean]>([
  [{ supplyC: 52, returnC: 37 }, {}, true],
  [{ pipeDiameterMm: 20, pipeWallMm: 2.2 }, {}, true],
  [{ spacingMm: 200 }, {}, false],
  [{ screedMm: 71 }, {}, false],
  [{}, { loadWm2: 80 }, false],
  [{}, { layout: 'serpentine' }, false],
])('with the pipe free, %j and %j keep the key: %s', (input, selection, isSame) => {
  const key = sectionCacheKey({ ...INPUT, ...input }, { ...SELECTION, ...selection })
  expect(key === sectionCacheKey(INPUT, SELECTION)).toBe(isSame)
})

test('a fixed drop stands in the key without its rounding error', () => {
  const fixedDrop = { ...SELECTION, auto: { ...SELECTION.auto, delta: false } }
  expect(sectionCacheKey({ ...INPUT, returnC: 35.1 }, fixedDrop)).toContain('"deltaC":9.9,')
})

test('the thirteenth answer pushes out the first, though that was just read and stored again', () => {
  const cache = new ResultCache()
  for (let key = 1; key <= 12; key++) cache.set(`${key}`, { issue: `${key}` })
  cache.set('1', cache.get('1')!)
  cache.set('13', {})
  expect([cache.get('1'), cache.get('2')]).toEqual([undefined, { issue: '2' }])
})
