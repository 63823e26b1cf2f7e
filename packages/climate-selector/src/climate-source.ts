import { formatGiven } from '@marlox/ui'
import { MONTH_LABELS } from './climate-bars.ts'
import { climateSourceLabel, isOwnClimate } from './climate-texts.ts'
import { NORMATIVE_PROFILES } from './normative-profiles.ts'
import type { GivenClimate } from './types.ts'

const DESIGN_VALUES = [
  ['coldFiveDayC', 'холодная пятидневка', '°C'],
  ['heatingPeriodDays', 'отопительный период', 'сут'],
  ['heatingPeriodMeanC', 'средняя за отопительный период', '°C'],
  ['coldMonthHumidityPct', 'влажность холодного месяца', '%'],
] as const

const MONTHLY_VALUES = [
  ['monthlyMeanTemperatureC', 'температура', '°C'],
  ['monthlyVaporPressureHpa', 'давление пара', 'гПа'],
] as const

/** Where the climate is from, with every value that the user gave in place of the source's. */
export function climateSource(climate: GivenClimate): string {
  const { manual, id, locality, source, sourceKind } = climate
  const isOwn = isOwnClimate(climate)
  if (!manual && !isOwn) return source
  // The computed climate of a settlement is not at hand to compare with: all its values are told, and not as changed.
  const original = NORMATIVE_PROFILES.find(profile => profile.id === id)
  const designValues = DESIGN_VALUES.filter(
    ([field]) => Number.isFinite(climate[field]) && climate[field] !== original?.[field],
  ).map(([field, name, unit]) => `${name} ${formatGiven(climate[field])}\u00a0${unit}`)
  const monthlyValues = MONTHLY_VALUES.flatMap(([field, name, unit]) => {
    const months = (climate[field] ?? []).flatMap((value, month) =>
      value === original?.[field]?.[month]
        ? []
        : [{ value: formatGiven(value), month: MONTH_LABELS[month]! }],
    )
    if (months.length === 0) return []
    const isYear = months.length === 12
    const values = months.map(({ value, month }) => (isYear ? value : `${month.toLowerCase()}\u00a0${value}`))
    return [`${name}${isYear ? ' января–декабря' : ''}, ${unit}: ${values.join(' · ')}`]
  })
  const given = [...designValues, ...monthlyValues].join('; ')
  if (!original) {
    if (isOwn && !sourceKind) return `${source}: ${given}`
    // A corrected month leaves of the source only its kind.
    const from = isOwn ? climateSourceLabel({ sourceKind }) : source
    return `С изменениями пользователя: ${given}${from && `. Исходные данные: ${from}`}`
  }
  const from = `${original.source}${original.locality === locality ? '' : ` (${original.locality})`}`
  return given ? `Изменено пользователем: ${given}. Исходные данные: ${from}` : from
}
