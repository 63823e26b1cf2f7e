import { expect, test } from 'vitest'
import { switchConstruction } from '../editor/construction-kinds.ts'
import { defaultEnvelopeInput } from './default-input.ts'
import { hasValuesOf } from './has-values-of.ts'

const input = defaultEnvelopeInput()
const reordered = Object.fromEntries(Object.entries(input.climate).reverse()) as typeof input.climate

test.each([
  ['the same town chosen again', { ...input, climate: { ...reordered, otherClimates: [] } }, true],
  ['another construction looked at', switchConstruction(input, 'roof'), true],
  ['another town', { ...input, climate: { ...input.climate, coldFiveDayC: -40 } }, false],
  ['a layer less', { ...input, layers: input.layers.slice(1) }, false],
])('%s', (_, other, same) => {
  expect(hasValuesOf(other, input)).toBe(same)
})
