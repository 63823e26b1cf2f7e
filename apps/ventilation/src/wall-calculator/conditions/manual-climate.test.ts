import { OWN_CLIMATE_SOURCE } from '@marlox/climate-selector'
import type { EnvelopeInput } from '@marlox/thermal-core'
import { expect, test } from 'vitest'
import { WALL_CLIMATES } from '../reference/climates.ts'
import { defaultWallInput } from '../reference/default-input.ts'
import { placeConditions, withOtherClimate, withOwnClimateApart } from './manual-climate.ts'

const place = placeConditions(WALL_CLIMATES[0]!)
/** As older records have it, with the id of the place that it came from. */
const own = {
  ...place,
  climate: { ...place.climate, heatingPeriodDays: 301, manual: true, source: OWN_CLIMATE_SOURCE },
}

const periodOfPlace = place.climate.heatingPeriodDays

test.each<[string, Partial<EnvelopeInput>, number[]]>([
  ['alone', own, [periodOfPlace, 301]],
  ['beside its place', { ...own, otherClimates: [place] }, [periodOfPlace, 301]],
  ['behind its place', { ...place, otherClimates: [own] }, [301, periodOfPlace]],
])("an older own climate %s stays one's own, and its place a place", (_, conditions, periods) => {
  let input = withOwnClimateApart({ ...defaultWallInput(), ...conditions })
  const seen = periods.map(() => {
    input = withOtherClimate(input)
    return input.climate.heatingPeriodDays
  })
  expect(seen).toEqual(periods)
})
