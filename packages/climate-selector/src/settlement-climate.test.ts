import { afterEach, describe, expect, test, vi } from 'vitest'
import { climateSourceLabel } from './climate-texts.ts'
import { NORMATIVE_PROFILES } from './normative-profiles.ts'
import { fetchOptionClimate, fetchSettlementProfile } from './settlement-climate.ts'

const { id: _, ...moscow } = NORMATIVE_PROFILES.find(profile => profile.locality === 'Москва')!
const profile = {
  ...moscow,
  id: 'osm:n1',
  sourceKind: 'era5',
  settlementCode: 7,
  datasetVersion: 'ru-1',
  latitude: 55,
  longitude: 37,
}
const damaged = 'Данные справочника повреждены. Повторите попытку.'
const invalid = 'Некорректный код населённого пункта.'

function answer(value: unknown) {
  const fetched = vi.fn(async (_path: string) => Response.json(value))
  vi.stubGlobal('fetch', fetched)
  return fetched
}

afterEach(() => vi.unstubAllGlobals())

describe('the climate of a settlement', () => {
  test.each([
    [0, 'ru-1'],
    [1.5, 'ru-1'],
    [2 ** 32, 'ru-1'],
    [7, 'v'.repeat(65)],
    [7, 'ru.1'],
  ])('is not asked for by %s in %s', async (code, version) => {
    const fetched = answer(profile)
    await expect(fetchSettlementProfile(code, version)).rejects.toThrow(invalid)
    expect(fetched).not.toHaveBeenCalled()
  })

  // Every case asks for a release of its own: answers are kept by their path.
  test.each([
    ['another settlement', { settlementCode: 8 }],
    ['another release', { datasetVersion: 'ru-2' }],
    ['a place off the globe', { latitude: 91 }],
    ['no place', { longitude: undefined }],
  ])('is refused for %s', async (name, fields) => {
    const datasetVersion = `ru-${Object.keys(fields)[0]}`
    answer({ ...profile, datasetVersion, ...fields })
    await expect(fetchSettlementProfile(7, datasetVersion), name).rejects.toThrow(damaged)
  })

  test('is taken when it belongs to the settlement', async () => {
    const fetched = answer(profile)
    await expect(fetchSettlementProfile(7, 'ru-1')).resolves.toEqual(profile)
    expect(fetched.mock.calls[0]![0]).toBe('/api/settlements/profile?version=ru-1&code=7')
  })
})

describe('the climate of a chosen place', () => {
  const station = NORMATIVE_PROFILES[0]!
  const place = { id: 'osm:n5', locality: '', region: '', available: true }

  test('is the one of the norm, bound to the settlement that stands there', async () => {
    const fetched = answer(station)
    await expect(fetchOptionClimate({ ...place, id: station.id })).resolves.toEqual(station)
    const bound = { code: 5, datasetVersion: 'ru-1', latitude: 44, longitude: 40, district: 'Район' }
    await expect(fetchOptionClimate({ ...place, spId: station.id, ...bound })).resolves.toEqual({
      ...station,
      sourceKind: 'sp',
      settlementCode: 5,
      datasetVersion: 'ru-1',
      latitude: 44,
      longitude: 40,
      district: 'Район',
    })
    expect(fetched).toHaveBeenCalledTimes(2)
  })

  test('must be whole', async () => {
    for (const broken of [{ id: station.id }, { ...station, heatingPeriodDays: 'много' }, null]) {
      answer(broken)
      await expect(fetchOptionClimate({ ...place, id: station.id })).rejects.toThrow(damaged)
    }
  })

  test('is none where the norm has no row', async () => {
    answer(profile)
    const noRow = 'У пункта нет своей строки в таблицах СП 131.13330.2025.'
    await expect(fetchOptionClimate({ ...place, code: 5 })).rejects.toThrow(noRow)
    await expect(
      fetchOptionClimate({ ...place, code: 7, datasetVersion: 'ru-1', available: false }),
    ).rejects.toThrow(noRow)
  })
})

test.each([
  [{ manual: true, sourceKind: 'era5' }, 'Параметры изменены вручную'],
  [{ sourceKind: 'era5-corrected' }, 'Расчётные данные ERA5-Land с поправками'],
  [{ sourceKind: 'era5' }, 'Расчётные данные ERA5-Land'],
  [{ id: 'sp131-0001-majkop' }, 'Данные СП'],
  [{}, 'Ручные параметры'],
] as const)('%j is labelled "%s"', (climate, label) => {
  expect(climateSourceLabel(climate)).toBe(label)
})
