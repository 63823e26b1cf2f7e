import { draftConstruction, type EnvelopeInput, serializeDraft } from '@marlox/thermal-core'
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

const look = (input: EnvelopeInput, place: number) => withClimateConditions(input, PLACES[place]!)
const reload = (input: EnvelopeInput) => draftConstruction(serializeDraft(input))!
const conditionsOf = ({ climate, outsideTemperatureC, outsideHumidityPct }: EnvelopeInput) => ({
  climate,
  outsideTemperatureC,
  outsideHumidityPct,
})
const withPeriod = (input: EnvelopeInput, heatingPeriodDays: number): EnvelopeInput => ({
  ...input,
  climate: { ...input.climate, heatingPeriodDays, manual: true },
})

type Step = (input: EnvelopeInput, value: number) => EnvelopeInput
const CHOICES: Step[] = [
  ...PLACES.map(
    (_, place): Step =>
      input =>
        look(input, place),
  ),
  withOwnClimate,
]
const ENTRIES: Step[] = [
  withPeriod,
  (input, value) => ({
    ...input,
    climate: withMonth(input.climate, 'monthlyMeanTemperatureC', value % 12, value),
  }),
  (input, value) => ({
    ...input,
    climate: withMonth(input.climate, 'monthlyVaporPressureHpa', value % 12, value),
  }),
  (input, value) => ({ ...input, outsideTemperatureC: -value }),
  (input, value) => ({ ...input, outsideHumidityPct: value }),
]

test('whatever one typed into a climate is there when one comes back to it', async () => {
  const steps = fc.array(fc.nat(CHOICES.length + ENTRIES.length - 1), { maxLength: 30 })
  await fc.assert(
    fc.property(steps, way => {
      /** The climates that were typed into, as they were left. */
      const left = new Map<string | undefined, object>()
      let input = START
      way.forEach((step, index) => {
        const { id } = input.climate
        const entry = ENTRIES[step - CHOICES.length]
        if (entry) {
          // No value is typed twice, so that none can stand in for another.
          input = reload(entry(input, 400 + index))
          left.set(id, conditionsOf(input))
          return
        }
        input = reload(CHOICES[step]!(input, 0))
        const { climate } = input
        // A place that is chosen while it is in use has its table's values again.
        if (climate.id === id && id !== undefined) left.delete(id)
        const place = PLACES.find(({ climate }) => climate.id === input.climate.id)
        const expected = left.get(climate.id) ?? place
        if (expected) expect(conditionsOf(input)).toEqual(expected)
        else if (climate.manual) left.set(undefined, conditionsOf(input))
      })
    }),
    { numRuns: 2000 },
  )
})

test("one's own climate starts from the values in sight, and only looked at it gives way to a new one", () => {
  const looked = withOwnClimate(START)
  const { climate } = withOwnClimate(look(looked, 1))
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
