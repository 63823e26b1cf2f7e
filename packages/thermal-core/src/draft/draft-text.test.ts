import { expect, test } from 'vitest'
import { catalogueMaterial, defaultLayers } from '../materials/default-layers.ts'
import { layer, wall } from '../testing/construction.ts'
import { draftConstruction, parseDraft, serializeDraft } from './draft-text.ts'

const input = wall(defaultLayers())
input.layers[0]!.thicknessMm = Number.NaN
input.climate = {
  ...input.climate,
  monthlyMeanTemperatureC: input.climate.monthlyMeanTemperatureC!.with(3, Number.NaN),
}

const { climate, outsideTemperatureC, outsideHumidityPct } = input
const other = { climate, outsideTemperatureC, outsideHumidityPct }
input.otherClimates = [other]

test('emptied numbers come back empty', () => {
  const text = serializeDraft(input)
  expect(text).toContain('"thicknessMm":{"$thermalNumber":"empty"}')
  expect(draftConstruction(text)).toEqual(input)
})

test('plain JSON, which writes them as null, is read too', () => {
  expect(draftConstruction(JSON.stringify(input))).toEqual(input)
})

test('the only climate that earlier drafts kept beside the one in use is still there', () => {
  const { otherClimates: _, ...earlier } = input
  expect(draftConstruction(JSON.stringify({ ...earlier, otherClimate: other }))).toEqual(input)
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

const TABLE = 'СП 50.13330.2024, приложение М, таблица М.1'

test.each([
  ['aerated-d500', { source: TABLE }],
  ['osb', { source: `${TABLE}. Δw = 5% — расчётное значение по указанию пользователя от 09.10.2026.` }],
  ['reinforced-concrete', { source: TABLE }],
  [
    'bonolit-d500',
    {
      source:
        'Bonolit, официальная карточка D500: плотность, λ0 и μ; λA/λБ, теплоёмкость, теплоусвоение и Δw — по классу газобетона D500 из СП 50.13330.2024',
    },
  ],
  [
    'brick-unit-ceramic-facing-1150',
    { name: 'Кирпич керамического пустотелого лицевого, 1150 кг/м³ (2,24 кг/кирпич)' },
  ],
])('a stored copy of %s gets the texts of today and keeps its values', (id, formerTexts) => {
  const material = { ...catalogueMaterial(id)!, conductivityB: 0.123 }
  const text = serializeDraft(wall([layer('a', 100, { ...material, ...formerTexts })]))
  expect(draftConstruction(text)?.layers[0]?.material).toEqual(material)
})
