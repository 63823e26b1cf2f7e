/*
 * Checks both order functions on the default construction, so that the test for a permitted move
 * and the move itself agree.
 */
import { expect, test } from 'vitest'
import { defaultEnvelopeInput } from '../../model/default-input.ts'
import { canMoveLayer, moveLayer } from './layer-order.ts'

const { layers } = defaultEnvelopeInput()
const [first, second, third] = layers.map(layer => layer.id) as [string, string, string]

// Orders list the former indices. Undefined stands for a move that changes nothing: to its present
// place, onto itself or beside an unknown layer. The very same array must then come back.
test.each([
  [second, third, 'before', undefined],
  [second, first, 'after', undefined],
  [second, second, 'after', undefined],
  [first, 'gone', 'after', undefined],
  [first, third, 'after', [1, 2, 0, 3]],
  [third, first, 'before', [2, 0, 1, 3]],
] as const)('moves a layer only when the order changes (%#)', (moving, target, side, order) => {
  expect(canMoveLayer(layers, moving, target, side)).toBe(order !== undefined)
  const moved = moveLayer(layers, moving, target, side)
  if (order) expect(moved).toEqual(order.map(index => layers[index]))
  else expect(moved).toBe(layers)
})
