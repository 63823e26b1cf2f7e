import { expect, test } from 'vitest'
import type { EnvelopeLayer } from '../types.ts'
import {
  editMembraneField,
  membraneFieldValues,
  tableVaporResistance,
  withMembraneResistance,
} from './membrane-resistance.ts'

test.each([
  [12, { sd: '8.64', resistance: '12', value: 12 }],
  [18, { sd: '12.96', resistance: '18', value: 18 }],
  [0, { sd: '', resistance: '' }],
  [Number.NaN, { sd: '', resistance: '' }],
  [undefined, { sd: '', resistance: '' }],
])('fields of Rп %s', (resistance, fields) => {
  expect(membraneFieldValues(resistance)).toEqual(fields)
})

test.each([
  ['sd', '2,16', { sd: '2,16', resistance: '3', value: 2.16 / 0.72 }],
  ['sd', ' 8.64 ', { sd: ' 8.64 ', resistance: '12', value: 8.64 / 0.72 }],
  ['resistance', '12', { sd: '8.64', resistance: '12', value: 12 }],
  ['sd', '1,2,3', { sd: '1,2,3', resistance: '' }],
  ['resistance', '-4', { sd: '', resistance: '-4' }],
  ['resistance', 'много', { sd: '', resistance: 'много' }],
  ['sd', ' ', { sd: ' ', resistance: '' }],
] as const)('typing into %s "%s"', (field, text, fields) => {
  expect(editMembraneField(field, text)).toEqual(fields)
})

const layer = (fields: Partial<EnvelopeLayer>): EnvelopeLayer => ({
  id: 'a',
  name: '',
  kind: 'membrane',
  thicknessMm: 100,
  enabled: true,
  ...fields,
})
const material = { id: 'm', name: '', category: '', source: '' }

test('the table shows the fixed resistance, else thickness over μ', () => {
  expect(tableVaporResistance(layer({ fixedVaporResistance: 0 }))).toBe(0)
  expect(tableVaporResistance(layer({ material: { ...material, vaporPermeability: 0.05 } }))).toBe(2)
  expect(tableVaporResistance(layer({ material }))).toBeUndefined()
})

test('only membranes take a resistance', () => {
  const solid = layer({ kind: 'solid' })
  expect(withMembraneResistance(solid, 5)).toBe(solid)
  expect(withMembraneResistance(layer({}), 5).fixedVaporResistance).toBe(5)
})
