import type { ReferenceSection, SectionStatus, SectionValue } from './reference-types.ts'
import type { ClimateProfile } from './types.ts'

/** d₀ of the soil groups, m (SP 22.13330.2016, 5.5.3). */
const SOIL_GROUPS = [
  ['Суглинки и глины', 0.23],
  ['Супеси, мелкие и пылеватые пески', 0.28],
  ['Гравелистые, крупные и средней крупности пески', 0.3],
  ['Крупнообломочные грунты', 0.34],
] as const

/** The simplified formula holds down to here, m. */
export const DEEPEST_FREEZING_M = 2.5

/** Seasonal freezing depth of the soil, dfn = d₀ · √Mt (SP 22.13330.2016, 5.5.3). */
export function freezingSection(profile: ClimateProfile | undefined, terrain = 'unknown'): ReferenceSection {
  const section: ReferenceSection = {
    id: 'freezing',
    status: 'missing',
    values: [],
    sources: ['sp22', profile?.sourceKind === 'sp' ? 'climate-sp' : 'climate'],
    climate: profile,
    notes: [],
  }
  const monthly = profile?.monthlyMeanTemperatureC
  if (!profile || !isYear(monthly)) {
    return { ...section, notes: ['Для определения Mt необходимы все 12 среднемесячных температур.'] }
  }
  const frost = monthly.reduce((sum, temperature) => sum + Math.max(0, -temperature), 0)
  const applicable: SectionStatus = terrain === 'unknown' ? 'ambiguous' : 'available'
  const values = SOIL_GROUPS.map(([label, d0]): SectionValue => {
    const depth = d0 * Math.sqrt(frost)
    return terrain !== 'mountain' && depth <= DEEPEST_FREEZING_M
      ? { label, value: depth, unit: 'м', status: applicable, note: `d₀ = ${d0} м` }
      : {
          label,
          value: null,
          unit: 'м',
          status: 'not-applicable',
          note: 'Требуется теплотехнический расчёт по СП 25.13330.',
        }
  })
  return {
    ...section,
    status: values.some(({ value }) => value !== null) ? applicable : 'not-applicable',
    values,
    notes: [
      `Mt = ${frost.toFixed(2)} °C; dfn = d₀ · √Mt.`,
      'Открытая горизонтальная площадка без снега; подземные воды ниже глубины промерзания. Это не глубина заложения фундамента.',
      ...(profile.sourceKind.startsWith('era5')
        ? ['Оценка по расчётным температурам ERA5-Land; происхождение исходных температур сохранено.']
        : []),
      ...terrainNotes(terrain),
      profile.source ?? '',
    ],
  }
}

function terrainNotes(terrain: string): string[] {
  if (terrain === 'mountain') return ['Горная местность: упрощённая формула неприменима.']
  if (terrain === 'unknown') {
    return [
      'Рельеф не классифицирован: значения условные, для равнинной местности. В горных районах формула неприменима.',
    ]
  }
  return []
}

function isYear(monthly: number[] | undefined): monthly is number[] {
  return (
    monthly?.length === 12 && monthly.every(value => Number.isFinite(value) && value >= -120 && value <= 60)
  )
}
