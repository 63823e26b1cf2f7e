import {
  draftConstruction,
  type EnvelopeClimate,
  type EnvelopeInput,
  serializeDraft,
} from '@marlox/thermal-core'
import { wall } from '@marlox/thermal-core/testing'
import * as fc from 'fast-check'
import { expect, test } from 'vitest'
import { climateSource } from './climate-source.ts'
import { withClimateConditions, withMonth, withOwnClimate } from './kept-climates.ts'
import { NORMATIVE_PROFILES } from './normative-profiles.ts'

const PLACES = NORMATIVE_PROFILES.slice(0, 3).map(climate => ({
  climate,
  outsideTemperatureC: climate.coldFiveDayC,
  outsideHumidityPct: climate.coldMonthHumidityPct,
}))
const START: EnvelopeInput = { ...wall([]), ...PLACES[0]! }

type Entry = (input: EnvelopeInput, value: number) => EnvelopeInput

const inClimate =
  (enter: (climate: EnvelopeClimate, value: number) => EnvelopeClimate): Entry =>
  (input, value) => ({ ...input, climate: enter(input.climate, value) })

const ENTRIES: Entry[] = [
  inClimate((climate, heatingPeriodDays) => ({ ...climate, heatingPeriodDays, manual: true })),
  inClimate((climate, value) => withMonth(climate, 'monthlyMeanTemperatureC', value % 12, value)),
  inClimate((climate, value) => withMonth(climate, 'monthlyVaporPressureHpa', value % 12, value)),
  (input, value) => ({ ...input, outsideTemperatureC: -value }),
  (input, value) => ({ ...input, outsideHumidityPct: value }),
]

const reloaded = (input: EnvelopeInput) => draftConstruction(serializeDraft(input))!
const conditionsOf = ({ climate, outsideTemperatureC, outsideHumidityPct }: EnvelopeInput) => ({
  climate,
  outsideTemperatureC,
  outsideHumidityPct,
})

test('whatever one typed into a climate is there when one comes back to it', async () => {
  // A place, one's own climate, or an entry into the one in use.
  const steps = fc.array(fc.nat(PLACES.length + ENTRIES.length), { maxLength: 30 })
  await fc.assert(
    fc.property(steps, way => {
      const typed = new Map<string | undefined, object>()
      let input = START
      for (const [index, step] of way.entries()) {
        const { id } = input.climate
        const place = PLACES[step]
        const entry = ENTRIES[step - PLACES.length - 1]
        if (entry) {
          // No value is typed twice, so that none can stand in for another.
          input = reloaded(entry(input, 400 + index))
          typed.set(id, conditionsOf(input))
          continue
        }
        // Chosen while it is in use, a place has the values of its source again.
        if (place && place.climate.id === id) typed.delete(id)
        input = reloaded(place ? withClimateConditions(input, place) : withOwnClimate(input))
        const expected = typed.get(place?.climate.id) ?? place
        if (expected) expect(conditionsOf(input)).toEqual(expected)
        // A new climate of one's own that took up typed values.
        else if (input.climate.manual) typed.set(undefined, conditionsOf(input))
      }
    }),
    { numRuns: 1000 },
  )
})

test("one's own climate starts from the values in sight, and only looked at it gives way to a new one", () => {
  const { climate } = withOwnClimate(withClimateConditions(withOwnClimate(START), PLACES[1]!))
  expect(climate.heatingPeriodDays).toBe(PLACES[1]!.climate.heatingPeriodDays)
  // What no field shows would pass for the user's.
  expect(climate.monthlyMeanTemperatureC).toBeUndefined()
  expect(climateSource(climate)).not.toContain('влажность')
})

test("months typed over those of a place become part of one's own climate", () => {
  const typed = { ...START, climate: withMonth(START.climate, 'monthlyMeanTemperatureC', 0, -31) }
  const { climate } = withOwnClimate(typed)
  expect(climate.id).toBeUndefined()
  expect(climate.monthlyMeanTemperatureC).toEqual(typed.climate.monthlyMeanTemperatureC)
})

test('a place that the user gave another name becomes their own climate, and the place is had again by its name', () => {
  const stairs = { ...START.climate, locality: 'Лестничная клетка', coldFiveDayC: 5, manual: true }
  const inStairs = { ...START, climate: stairs, outsideTemperatureC: 5 }
  for (const left of [inStairs, withClimateConditions(inStairs, PLACES[1]!)]) {
    const back = reloaded(withClimateConditions(left, PLACES[0]!))
    expect(conditionsOf(back)).toEqual(PLACES[0])
    const own = withOwnClimate(back)
    expect(own).toMatchObject({
      climate: { locality: 'Лестничная клетка', coldFiveDayC: 5 },
      outsideTemperatureC: 5,
    })
    expect(withOwnClimate(own)).toBe(own)
  }
})
