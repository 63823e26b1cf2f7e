/*
 * Makes fixed settlements and climates for tests, with no service or database behind them.
 * `climateOf` takes a place that `settlement` made and carries over its id, code and names.
 */
import type { ClimateProfile, SettlementPlace } from '@marlox/climate-selector/types'

/** A place as the search offers it. */
export const settlement = (code: number, locality: string, available = true): SettlementPlace => ({
  id: `osm:n${code}`,
  code,
  locality,
  region: 'Рязанская область',
  datasetVersion: 'ru-1-v1',
  available,
})

/** A settlement's climate; the higher its code, the colder. */
export function climateOf({ id, code, locality, region }: SettlementPlace): ClimateProfile {
  // Only the cold five days depend on the code: 5 gives -25 °C. A place without a code would give
  // `NaN`.
  return {
    id,
    locality,
    region,
    country: 'Россия',
    source: 'ERA5-Land',
    sourceKind: 'era5',
    settlementCode: code,
    datasetVersion: 'ru-1-v1',
    latitude: 54,
    longitude: 40,
    coldFiveDayC: -20 - code!,
    heatingPeriodDays: 230,
    heatingPeriodMeanC: -7.1,
    coldMonthHumidityPct: 84,
    qualityFlags: ['mountain'],
    monthlyMeanTemperatureC: [-12, -11, -4, 6, 13, 17, 30, 17, 11, 4, -3, -9],
    monthlyVaporPressureHpa: [2, 2, 3, 6, 9, 12, 14, 13, 10, 6, 4, 3],
  }
}
