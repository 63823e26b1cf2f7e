import { climateSource } from '@marlox/climate-selector/climate-source'
import { NORMATIVE_PROFILES } from '@marlox/climate-selector/normative-profiles'
import type { EnvelopeInput } from '@marlox/thermal-core'
import { expect, test } from 'vitest'
import { defaultEnvelopeInput } from '../../model/default-input.ts'
import { applyClimate, fixSavedClimate } from '../../model/outside-conditions.ts'
import { withMonthlyValue, withOwnClimate } from './climate-edits.ts'

const [first, second] = NORMATIVE_PROFILES.filter(({ locality }) => locality !== 'Москва')

function withYear(input: EnvelopeInput): EnvelopeInput {
  let { climate } = input
  for (let month = 0; month < 12; month++) {
    climate = withMonthlyValue(climate, 'monthlyMeanTemperatureC', month, month - 5)
    climate = withMonthlyValue(climate, 'monthlyVaporPressureHpa', month, 4 + month / 10)
  }
  return { ...input, climate }
}

const withJanuary = (input: EnvelopeInput): EnvelopeInput => ({
  ...input,
  climate: withMonthlyValue(input.climate, 'monthlyMeanTemperatureC', 0, -1),
})

const own = { ...withYear(withOwnClimate(defaultEnvelopeInput())), outsideTemperatureC: -37 }

test.each<[string, EnvelopeInput]>([
  ['the button is pressed again', withOwnClimate(own)],
  ['one looks at a place', withOwnClimate(applyClimate(own, first!))],
  ['one looks at two places', withOwnClimate(applyClimate(applyClimate(own, first!), second!))],
  ['one corrects a place', withOwnClimate(withJanuary(applyClimate(own, first!)))],
  [
    'one corrects a place and looks at another',
    withOwnClimate(applyClimate(withJanuary(applyClimate(own, first!)), second!)),
  ],
])('24 typed months and their winter stay when %s', (_, { climate, outsideTemperatureC }) => {
  expect({ climate, outsideTemperatureC }).toEqual({ climate: own.climate, outsideTemperatureC: -37 })
})

test('months typed over those of a place become part of the own climate', () => {
  const typed = withYear(defaultEnvelopeInput())
  const taken = withOwnClimate(typed)
  expect(taken.climate).not.toHaveProperty('id')
  expect(taken.climate.monthlyVaporPressureHpa).toEqual(typed.climate.monthlyVaporPressureHpa)
  const afterLook = withOwnClimate(applyClimate(applyClimate(typed, first!), second!))
  expect({ ...afterLook, otherClimate: undefined }).toEqual({ ...taken, otherClimate: undefined })
})

test('an own climate in which nothing was typed stands in the way of no other', () => {
  const looked = withOwnClimate(defaultEnvelopeInput())
  const inPlace = applyClimate(looked, first!)
  expect(withOwnClimate(inPlace).climate.coldFiveDayC).toBe(first!.coldFiveDayC)
  const typed = withYear(inPlace)
  for (const input of [typed, applyClimate(typed, second!)])
    expect(withOwnClimate(input).climate).toMatchObject({
      coldFiveDayC: first!.coldFiveDayC,
      monthlyMeanTemperatureC: typed.climate.monthlyMeanTemperatureC,
    })
})

test('an own climate takes no value of the place before that no field shows', () => {
  const { climate } = withOwnClimate(defaultEnvelopeInput())
  expect(climate.monthlyMeanTemperatureC).toBeUndefined()
  expect(climateSource(climate)).not.toContain('влажность')
  // Earlier ones were saved with the humidity of the place.
  expect(fixSavedClimate({ ...climate, coldMonthHumidityPct: 82 })).toEqual(climate)
})
