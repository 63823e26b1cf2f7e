import { expect, test } from 'vitest'
import { comparePlaces, normalizeSearch, searchScore } from './search-text.ts'

test.each([
  ['г. Орёл', 'орел'],
  ['пос.Лесной', 'лесной'],
  ['Санкт-Петербург', 'санкт петербург'],
  ['Ростов-на-Дону, обл.', 'ростов на дону обл'],
  ['г. д. Марьино', 'марьино'],
  ['Обь г.', 'обь г'],
  ['г.', 'г'],
  ['г. ', ''],
  ['рег. Марьино', 'рег марьино'],
  ['г.5', 'г 5'],
  ['  Ёлкино\t№ 2 ', 'елкино 2'],
])('"%s" is searched as "%s"', (text, words) => {
  expect(normalizeSearch(text)).toBe(words)
})

test('a whole name ranks above a beginning, a beginning above a part, a part above a region', () => {
  const place = { id: 'osm:n1', locality: 'Орёл' }
  expect(searchScore(place, 'г. Орел')).toBe(100)
  expect(searchScore({ ...place, locality: 'Орёл-Изумруд' }, 'орел')).toBe(50)
  expect(searchScore({ ...place, locality: 'Малый Орёл' }, 'орел')).toBe(25)
  expect(searchScore({ ...place, locality: 'Кромы', aliases: ['Новый Орёл'] }, 'орел')).toBe(25)
  expect(searchScore({ ...place, locality: 'Кромы' }, 'орел')).toBe(0)
})

test('a climate of the norm and the population raise the rank', () => {
  const place = { id: 'osm:n1', locality: 'Тула' }
  expect(searchScore({ ...place, spId: 'sp131-0400-tula' }, 'тула')).toBe(110)
  expect(searchScore({ ...place, id: 'sp131-0400-tula' }, 'тула')).toBe(110)
  expect(searchScore({ ...place, population: 999_999 }, 'тула')).toBeCloseTo(106)
})

test('equal ranks stand in alphabetical order, then by id', () => {
  const places = ['Яр', 'Ёлкино', 'Елань', 'Жарки'].map((locality, at) => ({ id: `osm:n${at}`, locality }))
  const twin = { id: 'osm:n9', locality: 'Яр' }
  expect([twin, ...places].sort(comparePlaces).map(place => place.locality + place.id.slice(-1))).toEqual([
    'Елань2',
    'Ёлкино1',
    'Жарки3',
    'Яр0',
    'Яр9',
  ])
})
