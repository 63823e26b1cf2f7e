import { beforeEach, expect, test, vi } from 'vitest'
import { alekanovo, manifest, sochi, station, TestService } from '../testing/test-service.ts'
import { ReferenceDataClient } from './reference-data-client.ts'

const client = new ReferenceDataClient()
const service = new TestService()
let release = 0

// Answers are kept by their address, so each test reads a release of its own.
beforeEach(() => {
  release++
  service.asked.length = 0
  service.broken.clear()
  service.manifest = { ...manifest, version: `ru-reference-${release}`, climateVersion: `ru-${release}-v1` }
  vi.stubGlobal('fetch', async (path: string) => {
    const url = new URL(path, 'marlox://app')
    const name = url.pathname.split('/').at(-1)!
    service.asked.push(name)
    const answer = { ...(service.broken.get(name) ?? service.answer(name, url.searchParams)) }
    return 'json' in answer ? Response.json(answer.json) : new Response('', answer)
  })
})

const notes = async (place = alekanovo) => {
  const { wind, climate, freezing } = await client.sections(place, ['wind', 'climate', 'freezing'])
  return [wind, climate, freezing].map(section => section?.notes[0])
}

test('a settlement has its record’s sections and those made from its climate', async () => {
  const { referenceVersion, settlement, sections } = await client.getSections(162525, [
    'snow',
    'climate',
    'freezing',
  ])
  expect([referenceVersion, settlement]).toEqual([service.manifest.version, alekanovo])
  expect(Object.keys(sections)).toEqual(['snow', 'climate', 'freezing'])
  expect(sections.climate).toMatchObject({ sources: ['climate'], notes: ['ERA5-Land', 'mountain'] })
  expect(sections.freezing?.status).toBe('ambiguous')
  await client.sections(alekanovo, ['climate'], service.manifest.version)
  expect(service.asked.filter(name => name === 'record')).toHaveLength(1)
})

test('a station of the norm has the norm’s climate, bound to a settlement or not', async () => {
  const { climate } = await client.sections(sochi, ['climate'])
  expect(climate).toMatchObject({ sources: ['climate-sp'], climate: { settlementCode: 7, sourceKind: 'sp' } })
  expect(service.asked).toEqual(['manifest', 'normative'])
  expect(await notes(station)).toEqual([
    'Нет однозначной привязки данных к выбранному населённому пункту.',
    'СП 131.13330.2025, таблицы 5.1, 7.1 и 11.1',
    expect.stringContaining('Mt = '),
  ])
})

test('what can’t be loaded says why and leaves the rest standing', async () => {
  service.broken.set('record', { status: 503 })
  expect(await notes()).toEqual([
    'Не удалось загрузить справочник. Повторите попытку.',
    'ERA5-Land',
    expect.stringContaining('Mt = '),
  ])
  service.broken.clear()
  service.broken.set('profile', { json: { id: 'other' } })
  service.manifest = { ...service.manifest, climateVersion: 'ru-broken-v1' }
  const damaged = 'Данные справочника повреждены. Повторите попытку.'
  expect(await notes()).toEqual(['Ветровые районы даёт только карта.', damaged, damaged])
  service.broken.set('manifest', { json: { ...manifest, shardSize: 512 } })
  await expect(notes()).rejects.toThrow(damaged)
})

test('a place that a new release has moved and renamed is the same place', async () => {
  const moved = { ...alekanovo, locality: 'Алеканово-2', latitude: 54.63 }
  service.settlements.set('162525', moved)
  expect((await client.sections(alekanovo, ['snow'])).snow?.status).toBe('available')
  expect(await client.refreshedPlace(alekanovo, service.manifest.version)).toEqual(moved)
  service.settlements.set('162525', alekanovo)

  const other = { ...alekanovo, id: 'osm:n1' }
  service.manifest = { ...service.manifest, version: 'ru-reference-other' }
  expect((await client.sections(other, ['snow'])).snow?.status).toBe('missing')
  expect(await client.refreshedPlace(other, 'ru-reference-other')).toBe(other)
})

test.each([
  ['Некорректная редакция справочника.', () => client.manifest('ru.1')],
  ['Некорректная редакция справочника.', () => client.sections(alekanovo, ['snow'], 'r'.repeat(81))],
  ['Некорректный код населённого пункта.', () => client.record({ ...alekanovo, code: 1.5 }, 'ru-1')],
  ['Некорректный код населённого пункта.', () => client.getSections(4_294_967_296, ['snow'])],
  ['Некорректная версия климатических данных.', () => client.climate(alekanovo, 'ru 1')],
  ['Неизвестный раздел справочника.', () => client.sections(alekanovo, ['climat' as 'climate'])],
])('"%s" before anything is asked for', async (message, ask) => {
  await expect(ask()).rejects.toThrow(message)
  expect(service.asked).toEqual([])
})
