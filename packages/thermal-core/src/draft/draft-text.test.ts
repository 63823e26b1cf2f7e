import { expect, test } from 'vitest'
import { defaultLayers } from '../materials/default-layers.ts'
import { wall } from '../testing/construction.ts'
import { draftConstruction, parseDraft, serializeDraft } from './draft-text.ts'

const input = wall(defaultLayers())
input.layers[0]!.thicknessMm = Number.NaN
input.climate = {
  ...input.climate,
  monthlyMeanTemperatureC: input.climate.monthlyMeanTemperatureC!.with(3, Number.NaN),
}

test('emptied numbers come back empty', () => {
  const text = serializeDraft(input)
  expect(text).toContain('"thicknessMm":{"$thermalNumber":"empty"}')
  expect(draftConstruction(text)).toEqual(input)
})

test('plain JSON, which writes them as null, is read too', () => {
  expect(draftConstruction(JSON.stringify(input))).toEqual(input)
})

test.each([
  ['no draft', null],
  ['an empty text', ''],
  ['no JSON', '{'],
  [
    'null where nothing may be empty',
    JSON.stringify({ ...input, climate: { ...input.climate, latitude: null } }),
  ],
  ['a marker with a second member', JSON.stringify({ ...input, areaM2: { $thermalNumber: 'empty', a: 1 } })],
])('%s gives no construction', (_, text) => {
  expect(draftConstruction(text)).toBeUndefined()
})

test('a text over the limit is not even parsed', () => {
  expect(parseDraft('1'.padEnd(8_388_608))).toBe(1)
  expect(() => parseDraft('1'.padEnd(8_388_609))).toThrow('Расчёт слишком большой для загрузки.')
})
