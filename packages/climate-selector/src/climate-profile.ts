import type { ClimateProfile } from './types.ts'

/** Whether a record can be calculated with. */
export function validClimateProfile(value: unknown): value is ClimateProfile {
  if (typeof value !== 'object' || value === null) return false
  const profile = value as Partial<Record<keyof ClimateProfile, unknown>>
  const months = profile.monthlyMeanTemperatureC
  const pressures = profile.monthlyVaporPressureHpa
  const mayLackMonths = profile.sourceKind === 'sp'
  return (
    [profile.id, profile.locality, profile.region, profile.source].every(text => typeof text === 'string') &&
    profile.country === 'Россия' &&
    ['sp', 'era5', 'era5-corrected'].includes(profile.sourceKind as string) &&
    isWithin(profile.coldFiveDayC, -120, 60) &&
    isWithin(profile.heatingPeriodDays, 0, 366) &&
    profile.heatingPeriodDays > 0 &&
    isWithin(profile.heatingPeriodMeanC, -120, 8) &&
    isWithin(profile.coldMonthHumidityPct, 0, 100) &&
    profile.coldMonthHumidityPct > 0 &&
    ((months === undefined && mayLackMonths) ||
      (isYearWithin(months, -120, 60) && profile.coldFiveDayC <= Math.min(...months))) &&
    ((pressures === undefined && mayLackMonths) || isYearWithin(pressures, 0, 100)) &&
    (profile.qualityFlags === undefined ||
      (Array.isArray(profile.qualityFlags) && profile.qualityFlags.every(flag => typeof flag === 'string')))
  )
}

function isWithin(value: unknown, least: number, most: number): value is number {
  return typeof value === 'number' && value >= least && value <= most
}

function isYearWithin(months: unknown, least: number, most: number): months is number[] {
  // Spread, because `every` skips the holes of a sparse list.
  return (
    Array.isArray(months) && months.length === 12 && [...months].every(value => isWithin(value, least, most))
  )
}
