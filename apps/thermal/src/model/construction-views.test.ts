import { findCatalogueMaterial } from '@marlox/thermal-core'
import { expect, test } from 'vitest'
import { calculationState, emptyAnalysis } from './calculation-state.ts'
import { differsFromCatalogue } from './catalogue-reference.ts'
import { defaultEnvelopeInput } from './default-input.ts'
import { diagramDistanceAt, nearestProfilePoint } from './diagram-geometry.ts'
import { canMoveLayer, moveLayer } from './layer-order.ts'

const { layers } = defaultEnvelopeInput()
const [first, second, third] = layers.map(layer => layer.id) as [string, string, string]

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

test('marks values that depart from the catalogue', () => {
  const plaster = findCatalogueMaterial('lightweight-insulating-plaster')!
  expect(differsFromCatalogue({ ...plaster, conductivityA: 0.065 + 1e-12 }, 'conductivityA')).toBe(false)
  expect(differsFromCatalogue({ ...plaster, conductivityA: 0.06 }, 'conductivityA')).toBe(true)
  expect(differsFromCatalogue({ ...plaster, conductivityA: Number.NaN }, 'conductivityA')).toBe(true)
  expect(differsFromCatalogue({ ...plaster, densityKgM3: Number.NaN }, 'densityKgM3')).toBe(false)
  expect(differsFromCatalogue({ ...plaster, densityKgM3: 300 }, 'densityKgM3')).toBe(true)
  expect(differsFromCatalogue({ ...plaster, id: 'custom-1', conductivityA: 1 }, 'conductivityA')).toBe(false)
})

test('reads the profile under the pointer', () => {
  const points = [0, 10, 20, 40].map(distanceMm => ({ distanceMm, layerId: 'a', layerName: '' }))
  const profile = { ...emptyAnalysis.profile, points, totalThicknessMm: 40 }
  const nearest = (distance: number) => nearestProfilePoint(profile, distance)?.distanceMm
  expect([-5, 4, 5, 29.9, 30, 99].map(nearest)).toEqual([0, 0, 10, 20, 40, 40])
  expect(nearestProfilePoint(emptyAnalysis.profile, 0)).toBeUndefined()

  const at = (x: number, y: number, totalThicknessMm = 400) => diagramDistanceAt({ x, y, totalThicknessMm })
  expect([at(115, 72), at(400, 100), at(685, 260)]).toEqual([0, 200, 400])
  expect([at(114, 100), at(400, 261), at(400, 100, 0), at(Number.NaN, 100)]).toEqual(Array(4).fill(undefined))
})

test('keeps an older analysis until the new one is there', () => {
  const older = defaultEnvelopeInput()
  const input = { ...older }
  const data = { ...emptyAnalysis, moistureHistory: { available: true, layers: [], totalKgM2: [1] } }
  expect(calculationState(input, true, { input: older, data })).toMatchObject({
    input: older,
    hasData: true,
    pending: true,
    moistureHistory: data.moistureHistory,
  })
  const failed = calculationState(input, true, { input, error: 'нет данных' })
  expect(failed).toEqual({ ...emptyAnalysis, input, hasData: false, pending: false, error: 'нет данных' })
  expect(calculationState(input, true, { input: older, error: 'нет данных' })).toEqual({
    ...emptyAnalysis,
    input,
    hasData: false,
    pending: true,
  })
  expect(calculationState(input, false, { input, data })).toMatchObject({ hasData: false, pending: false })
})
