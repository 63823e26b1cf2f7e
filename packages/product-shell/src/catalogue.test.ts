/*
 * Checks which catalogues `validCatalogue` accepts, how `labelFor` falls back, and that the
 * built-in products give the expected list of served applications.
 */
import { expect, test } from 'vitest'
import { applications } from './applications.ts'
import { getProducts, labelFor, validCatalogue } from './catalogue.ts'
import './header/product-header.ts'

/**
 * The second label has 199 characters, the longest that passes; a row below shows 200 refused.
 */
const product = { id: 'a-1', path: '/calculators/A_b/', icon: 'new', label: { ru: 'А', xx: 'x'.repeat(199) } }

test.each([
  ['a product without a build and with an unknown icon', product, true],
  ['an address of another host', { ...product, path: '//host/page' }, false],
  ['a path with a full stop', { ...product, path: '/a.html' }, false],
  ['an id in capitals', { ...product, id: 'A' }, false],
  ['no Russian label', { ...product, label: { en: 'A' } }, false],
  ['a label of 200 characters', { ...product, label: { ru: 'А', xx: 'x'.repeat(200) } }, false],
  ['a label that is no text', { ...product, label: { ru: 'А', xx: null } }, false],
  ['nothing', null, false],
])('a catalogue with %s', (_, entry, valid) => {
  // Only the first row has a valid entry, so only there do the next two checks prove that a
  // textual version or a repeated product is enough to refuse a catalogue.
  expect(validCatalogue({ version: 1, products: [entry] })).toBe(valid)
  expect(validCatalogue({ version: '1', products: [entry] })).toBe(false)
  expect(validCatalogue({ version: 1, products: [entry, entry] })).toBe(false)
})

test('an empty list is no catalogue, and a missing label is Russian', () => {
  expect(validCatalogue({ version: 1, products: [] })).toBe(false)
  expect(validCatalogue({ version: 1, products: getProducts() })).toBe(true)
  // An empty label counts as missing, so German falls back to the Russian text.
  expect(labelFor({ ...product, label: { ru: 'А', de: '' } }, 'de')).toBe('А')
})

test('the site serves every tool under its mount', () => {
  // The comparison includes the order, so moving a product in the catalogue fails here too.
  expect(applications().map(({ id, output, mount }) => [id, output, mount])).toEqual([
    ['heat-loss', 'thermal', '/calculators/heat-loss-app/'],
    ['underfloor-heating', 'underfloor', '/calculators/Underfloor_heating/'],
    ['cutting', 'cutting', '/calculators/cutting-app/'],
    ['settlement-reference', 'reference', '/reference/settlements/'],
  ])
})
