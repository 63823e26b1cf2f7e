/*
 * Checks the wording helpers at their edges: first and last months, text length at the limit, and
 * entries that take a special branch. The entries come from the real catalogue, so the ids used
 * here must stay in it.
 */
import { expect, test } from 'vitest'
import { catalogueEntries } from '../library/catalogue.ts'
import { entryFamily, entryQualityLabel, propertySourceText } from './catalogue.ts'
import { layerKindLabel } from './layer-kinds.ts'
import { historyMonthLabel } from './months.ts'
import { truncateText } from './numbers.ts'

const entry = (id: string) => catalogueEntries.find(found => found.id === id)!

// Month 13 gives (13 - 1) % 12 = 0, January, and 13 / 12 rounded up, year 2. Month 60 is still
// year 5.
test.each([
  [0, 'Начало расчёта'],
  [1, 'январь · 1-й год'],
  [13, 'январь · 2-й год'],
  [60, 'декабрь · 5-й год'],
])('month %i of the moisture history is "%s"', (month, label) => {
  expect(historyMonthLabel(month)).toBe(label)
})

test('a text is cut only beyond its limit, and the ellipsis counts', () => {
  expect(truncateText('а'.repeat(30))).toBe('а'.repeat(30))
  // With 31 letters, 29 stay and the ellipsis is the 30th character.
  expect(truncateText('а'.repeat(31))).toBe(`${'а'.repeat(29)}…`)
})

test('an uneven layer of an older construction is just a layer', () => {
  // Neither label list of layerKindLabel has this kind, so its last fallback answers.
  expect(layerKindLabel('heterogeneous')).toBe('Слой')
})

test.each([
  ['special:ventilated-gap', 'Наружная граница'],
  ['membrane:reference-glassine', 'Влажность учтена'],
])('%s is graded "%s"', (id, label) => {
  expect(entryQualityLabel(entry(id)).label).toBe(label)
})

test('a membrane is listed under its family', () => {
  expect(entryFamily(entry('membrane:reference-glassine'))).toBeDefined()
})

test('a property without a source says so', () => {
  expect(propertySourceText(entry('special:air-gap'), 'densityKgM3')).toBe(
    'Источник для этого свойства не указан',
  )
})
