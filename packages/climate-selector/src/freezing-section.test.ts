import { expect, test } from 'vitest'
import { freezingSection } from './freezing-section.ts'
import type { ClimateProfile } from './types.ts'

/** A climate whose months of frost add up to Mt. */
function climate(frost: number, sourceKind: ClimateProfile['sourceKind'] = 'sp'): ClimateProfile {
  const monthlyMeanTemperatureC = [-frost / 2, -frost / 2, 0, 5, 10, 15, 20, 15, 10, 5, 0, 0]
  return { sourceKind, source: 'Источник', monthlyMeanTemperatureC } as ClimateProfile
}

test.each([
  [30, 'plain', ['1.26', '1.53', '1.64', '1.86'], 'available'],
  [30, undefined, ['1.26', '1.53', '1.64', '1.86'], 'ambiguous'],
  [0, 'plain', ['0.00', '0.00', '0.00', '0.00'], 'available'],
  [60, 'plain', ['1.78', '2.17', '2.32', undefined], 'available'],
  [120, 'plain', [undefined, undefined, undefined, undefined], 'not-applicable'],
  [30, 'mountain', [undefined, undefined, undefined, undefined], 'not-applicable'],
])('Mt %s on terrain "%s"', (frost, terrain, depths, status) => {
  const section = freezingSection(climate(frost), terrain)
  expect(section.values.map(({ value }) => (value as number | null)?.toFixed(2))).toEqual(depths)
  expect(section.status).toBe(status)
  expect(section.notes[0]).toBe(`Mt = ${frost.toFixed(2)} °C; dfn = d₀ · √Mt.`)
})

test('the notes tell where the temperatures come from and what the terrain means', () => {
  expect(freezingSection(climate(30, 'era5')).notes.slice(2)).toEqual([
    'Оценка по расчётным температурам ERA5-Land; происхождение исходных температур сохранено.',
    'Рельеф не классифицирован: значения условные, для равнинной местности. В горных районах формула неприменима.',
    'Источник',
  ])
  expect(freezingSection(climate(30)).values[2]!.note).toBe('d₀ = 0.3 м')
})

test('eleven months, a gap among twelve or none are not enough', () => {
  const short = climate(30)
  short.monthlyMeanTemperatureC!.pop()
  const gap = climate(30)
  gap.monthlyMeanTemperatureC![0] = null as never
  for (const profile of [short, gap, undefined]) {
    expect(freezingSection(profile)).toMatchObject({
      status: 'missing',
      values: [],
      notes: ['Для определения Mt необходимы все 12 среднемесячных температур.'],
    })
  }
})
