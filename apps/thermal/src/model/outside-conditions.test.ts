import { withOwnClimate } from '@marlox/climate-selector'
import { expect, test } from 'vitest'
import { defaultEnvelopeInput } from './default-input.ts'
import {
  applyChosenClimate,
  applyClimate,
  coldestMonth,
  fixSavedClimate,
  outsideConditionsFor,
  outsideTemperatureSource,
  withOperationCondition,
} from './outside-conditions.ts'

const input = defaultEnvelopeInput()
const months = [-9, -9, -2, 6, 13, 17, 19, 17, 11, 5, -1, -5]
const climate = {
  ...input.climate,
  coldFiveDayC: -25,
  coldMonthHumidityPct: 83,
  monthlyMeanTemperatureC: months,
}

test('starts in Moscow with four layers of its own', () => {
  const other = defaultEnvelopeInput()
  expect(input.layers.map(layer => [layer.thicknessMm, layer.material?.id])).toEqual([
    [15, 'gypsum-plaster'],
    [300, 'aerated-d500'],
    [100, 'mineral-wool-80'],
    [10, 'cement-plaster'],
  ])
  expect(input).toMatchObject({ climate: { locality: 'Москва' }, insideHumidityPct: 40, areaM2: 10 })
  expect(input.outsideTemperatureC).toBe(input.climate.coldFiveDayC)
  expect(new Set([...input.layers, ...other.layers].map(layer => layer.id)).size).toBe(8)
})

test('the coldest month needs twelve known values', () => {
  expect(coldestMonth(climate)).toEqual({ temperatureC: -9, humidityPct: 83, monthIndex: 0 })
  expect(coldestMonth({ ...climate, monthlyMeanTemperatureC: months.slice(1) })).toBeUndefined()
  expect(coldestMonth({ ...climate, monthlyMeanTemperatureC: months.with(4, Number.NaN) })).toBeUndefined()
})

test.each([
  [-25, climate, 'five-day'],
  [-9, climate, 'cold-month'],
  [-9, { ...climate, coldFiveDayC: -9 }, 'five-day'],
  [-9, { ...climate, monthlyMeanTemperatureC: undefined }, 'manual'],
  [-24, climate, 'manual'],
])('outside %s °C comes from the source that has it', (outsideTemperatureC, ofClimate, source) => {
  expect(outsideTemperatureSource({ climate: ofClimate, outsideTemperatureC })).toBe(source)
})

test('a climate without its cold temperature changes nothing outside', () => {
  const cold = { ...climate, coldFiveDayC: Number.NaN }
  expect(outsideConditionsFor({ ...input, climate: cold }, 'five-day')).toBeUndefined()
  expect(outsideConditionsFor({ ...input, climate: cold }, 'cold-month')).toEqual({
    outsideTemperatureC: -9,
    outsideHumidityPct: 83,
  })
  const applied = applyClimate({ ...input, insideHumidityPct: 55, outsideTemperatureC: -30 }, cold)
  expect(applied).toMatchObject({ insideHumidityPct: 55, outsideTemperatureC: -30, outsideHumidityPct: 83 })
})

test('air of the coldest month stays so in another place, where that has its months', () => {
  const chosen = { ...input, ...outsideConditionsFor(input, 'cold-month') }
  expect(applyClimate(chosen, climate).outsideTemperatureC).toBe(-9)
  expect(applyClimate(chosen, { ...climate, monthlyMeanTemperatureC: undefined }).outsideTemperatureC).toBe(
    -25,
  )
})

test('air given after one began to look for a place is that of the place', () => {
  for (const [before, given, temperatureC, humidityPct] of [
    [{}, {}, -25, 83],
    [{}, { outsideTemperatureC: -40 }, -40, 83],
    [{}, { outsideHumidityPct: 70 }, -25, 70],
    [{}, outsideConditionsFor(input, 'cold-month'), -9, 83],
    [{ outsideTemperatureC: -40, outsideHumidityPct: 70 }, outsideConditionsFor(input, 'five-day'), -25, 83],
  ] as const)
    expect(
      applyChosenClimate({ ...input, ...given }, { ...climate, id: 'another' }, { ...input, ...before }),
    ).toMatchObject({ outsideTemperatureC: temperatureC, outsideHumidityPct: humidityPct })
})

test.each([
  ['B', 40, 'A', 30],
  ['A', 30, 'B', 40],
  ['B', 55, 'A', 55],
  ['B', 30, 'A', 30],
  ['A', 40, 'A', 40],
] as const)('under %s inside air of %s %% has under %s %s %%', (before, humidity, after, expected) => {
  const room = { ...input, operationCondition: before, insideHumidityPct: humidity }
  expect(withOperationCondition(room, after).insideHumidityPct).toBe(expected)
})

test('an older region name gives way to the one of the climate table', () => {
  const saved = { ...input.climate, region: 'Прежнее название' }
  expect(fixSavedClimate(saved)).toEqual(input.climate)
  for (const kept of [
    { ...saved, manual: true },
    { ...saved, locality: 'Химки' },
    { ...saved, id: 'own' },
  ])
    expect(fixSavedClimate(kept)).toBe(kept)
})

test("one's own climate gives up the humidity that it once took from the place before, unseen", () => {
  const { climate: own } = withOwnClimate(input)
  expect(fixSavedClimate({ ...own, coldMonthHumidityPct: 82 })).toEqual(own)
})
