/*
 * Feeds the same wall to the shared calculator and to this application's own, and expects both to
 * accept or refuse it alike. Each row changes some of the room or climate values, from slips of
 * typing to rare but real conditions at the edge of the range.
 */
import { calculateEnvelope, type EnvelopeInput } from '@marlox/thermal-core'
import { climate, conducting, layer, wall } from '@marlox/thermal-core/testing'
import { expect, test } from 'vitest'
import { calculateWallEnvelope } from './calculate-wall-envelope.ts'

/**
 * The rest of the climate has to be filled in again, since a row's `climate` stands for the whole
 * object.
 */
const inClimate = (values: Partial<EnvelopeInput['climate']>) => ({ climate: { ...climate, ...values } })

// A row without a code is one that both calculators must accept.
test.each<[string, Partial<EnvelopeInput>, code?: string]>([
  ['a freezer', { insideTemperatureC: -20 }, 'TEMPERATURE'],
  ['an oven', { insideTemperatureC: 120 }, 'TEMPERATURE'],
  ['an inside left empty', { insideTemperatureC: Number.NaN }, 'TEMPERATURE'],
  ['a minus typed twice', { outsideTemperatureC: -250 }, 'TEMPERATURE'],
  [
    'a room no warmer than its winter',
    { insideTemperatureC: 5, ...inClimate({ coldFiveDayC: 5 }) },
    'TEMPERATURE',
  ],
  ['no vapour inside', { insideHumidityPct: 0 }, 'HUMIDITY'],
  ['a heating period in summer', inClimate({ heatingPeriodMeanC: 15 }), 'CLIMATE_TEMPERATURE_INPUT'],
  ['a winter of summer days', inClimate({ coldFiveDayC: 25 }), 'CLIMATE_TEMPERATURE_INPUT'],
  ['a negative heating period', inClimate({ heatingPeriodDays: -205 }), 'CLIMATE_DAYS_INPUT'],
  ['a heating period longer than the year', inClimate({ heatingPeriodDays: 2050 }), 'CLIMATE_DAYS_INPUT'],
  ['a store that is only just heated', { insideTemperatureC: 5 }],
  ['a sauna', { insideTemperatureC: 90 }],
  ['a hot day', { outsideTemperatureC: 35 }],
  [
    'the mildest and the coldest climate of the norm',
    inClimate({ coldFiveDayC: -58, heatingPeriodDays: 365, heatingPeriodMeanC: 6.6 }),
  ],
])('both calculators judge %s alike', (_, values, code) => {
  const input = wall([layer('concrete', 300, conducting(1))], values)
  for (const { valid, diagnostics } of [calculateEnvelope(input), calculateWallEnvelope(input)]) {
    expect(valid).toBe(!code)
    // Other diagnostics may stand beside the expected one; it only has to be there, as an error.
    if (code) expect(diagnostics).toContainEqual(expect.objectContaining({ code, level: 'error' }))
  }
})
