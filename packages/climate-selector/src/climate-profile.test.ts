import { expect, test } from 'vitest'
import { validClimateProfile } from './climate-profile.ts'
import { NORMATIVE_PROFILES } from './normative-profiles.ts'

const irkutsk = NORMATIVE_PROFILES.find(profile => profile.id === 'sp131-0118-irkutsk')!
const computed = { ...irkutsk, sourceKind: 'era5' }

test('the embedded table holds 551 stations that can be calculated with', () => {
  expect(NORMATIVE_PROFILES).toHaveLength(551)
  expect(NORMATIVE_PROFILES.slice(0, 2).map(profile => profile.id)).toEqual([
    'sp131-0001-majkop',
    'sp131-0512-katanda',
  ])
  expect(Object.keys(irkutsk)).not.toContain('edition')
  expect(
    NORMATIVE_PROFILES.filter(profile => !validClimateProfile({ ...profile, sourceKind: 'sp' })),
  ).toEqual([])
})

test.each([
  ['a computed climate', {}, true],
  ['a station without months', { ...withoutMonths(), sourceKind: 'sp' }, true],
  ['a computed climate without months', withoutMonths(), false],
  ['a station with null months', { sourceKind: 'sp', monthlyMeanTemperatureC: null }, false],
  ['no kind of source', { sourceKind: undefined }, false],
  ['a heating period mean of 8', { heatingPeriodMeanC: 8 }, true],
  ['a heating period mean of 8.1', { heatingPeriodMeanC: 8.1 }, false],
  ['a humidity of 0', { coldMonthHumidityPct: 0 }, false],
  ['a humidity of 100', { coldMonthHumidityPct: 100 }, true],
  ['cold days warmer than the coldest month', { coldFiveDayC: -17 }, false],
  ['a heating period of no days', { heatingPeriodDays: 0 }, false],
  ['a humidity that is no number', { coldMonthHumidityPct: Number.NaN }, false],
  ['eleven months', { monthlyVaporPressureHpa: Array(11).fill(5) }, false],
  ['a list of months with holes', { monthlyVaporPressureHpa: Array(12) }, false],
  ['another country', { country: 'Russia' }, false],
  ['flags that are no texts', { qualityFlags: [1] }, false],
])('%s', (_, change, valid) => {
  expect(validClimateProfile({ ...computed, ...change })).toBe(valid)
})

function withoutMonths() {
  return { monthlyMeanTemperatureC: undefined, monthlyVaporPressureHpa: undefined }
}
