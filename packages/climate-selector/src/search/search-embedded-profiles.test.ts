import { expect, test } from 'vitest'
import { NORMATIVE_PROFILES } from '../normative-profiles.ts'
import { placeLabel } from '../place-label.ts'
import { searchEmbeddedProfiles } from './search-embedded-profiles.ts'

const list = NORMATIVE_PROFILES.map(profile => ({ ...profile, available: true }))
const found = (query: string, recent: string[] = []) =>
  searchEmbeddedProfiles(list, query, recent).map(place => place.locality)

test('a name comes before the places of its region, and those in alphabetical order', () => {
  const [first, ...others] = found('иркутск')
  expect(first).toBe('Иркутск')
  expect(others).toHaveLength(11)
  expect(others).toEqual(others.toSorted(new Intl.Collator('ru').compare))
  expect(found('пос. Зима')).toEqual(['Зима'])
  expect(found('зима московская')).toEqual([])
})

test('an empty query gives the recent places in their order', () => {
  expect(found(' ', ['sp131-0533-soci', 'osm:n1', 'sp131-0118-irkutsk'])).toEqual(['Сочи', 'Иркутск'])
})

test('a namesake in the same district adds the coordinates', () => {
  const place = { id: 'osm:n1', locality: 'Гжель', region: 'Московская область', available: true }
  const here = { ...place, district: 'Раменский', latitude: 55.6, longitude: 38.4 }
  const there = { ...here, id: 'osm:n2', longitude: 38.123456 }
  expect(placeLabel(here, [here, place])).toBe('Московская область · Раменский')
  expect(placeLabel(there, [here, there])).toBe('Московская область · Раменский · 55.60000°, 38.12346°')
  expect(placeLabel({ ...place, region: '' }, [place])).toBe('Регион не указан в источнике')
})
