/*
 * Checks that the discipline list agrees with the tables kept apart from it: numbers, stage
 * badges, texts and the circle of the home page. Those tables are joined by plain string ids,
 * which the compiler does not compare, so a forgotten or misspelt entry shows up here. The
 * expected ids come from the list itself.
 */
import { SUPPORTED_LANGUAGES } from '@marlox/product-shell/language'
import { expect, test } from 'vitest'
import { homeOrbit } from '../components/home/home-orbit.ts'
import { disciplineCopy } from './discipline-copy.ts'
import { DISCIPLINE_NUMBER_ORDER, DISCIPLINES, disciplineById, resolveWorkPage } from './disciplines.ts'
import { homeCopy, stageBadges } from './home-copy/index.ts'

const ids = DISCIPLINES.map(discipline => discipline.id)

test('a discipline is found by its exact id', () => {
  expect(disciplineById('vent')?.label).toBe('Вентиляция')
  // Case matters and part of a label or a longer word is no match.
  expect(['Vent', '', 'ventilation'].map(disciplineById)).toEqual([undefined, undefined, undefined])
  expect(['vent', 'heat', 'work'].map(id => resolveWorkPage(id).kind)).toEqual([
    'editor',
    'development',
    'not-found',
  ])
})

test('every discipline has its number, its stage and its texts', () => {
  // Compared without sorting, so the list has to stand in the order of its numbers.
  expect(DISCIPLINE_NUMBER_ORDER).toEqual(ids)
  expect(Object.keys(stageBadges).sort()).toEqual([...ids].sort())
  for (const id of ids) {
    const { focus, stageDetails } = disciplineCopy[id]!
    for (const list of [focus, ...Object.values(stageDetails)]) {
      // A set drops repeats, so a size of 3 rules out a doubled text as well as a missing one.
      expect(new Set(list).size, `${id}: ${list}`).toBe(3)
    }
  }
})

test('the disciplines stand on a circle, clockwise from the top', () => {
  const place = (language: 'ru' | 'en', id: string) => {
    const { x, y } = homeOrbit(language).directions.find(({ discipline }) => discipline.id === id)!
    // Rounded to three digits, since sines and cosines seldom give exact values.
    return [Number(x.toFixed(3)), Number(y.toFixed(3))]
  }
  expect(place('ru', 'visualization')).toEqual([500, 140])
  // Third of ten, so 72 degrees from the top. Around the centre (500, 500) with radius 360, x is
  // 500 + 360 · sin 72° = 842.38 and y is 500 − 360 · cos 72° = 388.754.
  expect(place('ru', 'walls')).toEqual([842.38, 388.754])
  expect(place('ru', 'vent')).toEqual([288.397, 208.754])
  expect(place('en', 'foundation')).toEqual([500, 190])
  // English leaves out visualization, so nine places remain on a radius of 310. The slab is third,
  // at 80 degrees: 500 + 310 · sin 80° = 805.29.
  expect(place('en', 'slab')).toEqual([805.29, 446.169])
})

test.each(SUPPORTED_LANGUAGES)('the texts in %s name their own brand and disciplines', language => {
  const copy = homeCopy[language]
  const russian = language === 'ru'
  const texts = JSON.stringify(copy)
  // The Russian texts must name Marlox and not Quenvar, the others the reverse.
  expect([texts.includes('Marlox'), texts.includes('Quenvar')]).toEqual([russian, !russian])
  expect(Object.keys(copy.disciplines).sort()).toEqual(
    ids.filter(id => russian || id !== 'visualization').sort(),
  )
  expect(copy.principles).toHaveLength(russian ? 4 : 3)
  expect(homeOrbit(language).directions).toHaveLength(russian ? 10 : 9)
})
