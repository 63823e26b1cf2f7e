import { expect, test } from 'vitest'
import type { ConstructionKind } from '../types.ts'
import { requiredResistance } from './heat-loss.ts'
import { closedAirLayerResistance, degreeDays, surfaceCoefficients } from './norms.ts'

test.each<[number, ConstructionKind, number, number, number, number | undefined]>([
  [10, 'wall', 5, 20, -25, 0.13],
  [300, 'wall', -5, 20, -25, 0.19],
  [9.9, 'wall', 5, 20, -25, undefined],
  [300.1, 'wall', 5, 20, -25, undefined],
  [Number.NaN, 'wall', 5, 20, -25, undefined],
  [40, 'wall', -5, 20, -25, 0.165],
  [25, 'wall', 0, 20, -25, 0.14],
  [50, 'roof', 5, 20, 20, 0.14],
  [50, 'attic-floor', 5, 20, 30, 0.17],
  [50, 'floor-over-passage', 5, 20, 20, 0.17],
  [50, 'floor-over-passage', -5, 20, 30, 0.17],
])(
  '%s mm of air in a %s, air %s °C, inside %s °C, outside %s °C: %s',
  (mm, kind, air, inside, outside, r) => {
    const resistance = closedAirLayerResistance(mm, kind, air, inside, outside)
    if (r === undefined) expect(resistance).toBeUndefined()
    else expect(resistance).toBeCloseTo(r, 12)
  },
)

test('only a wall has another outer surface behind a ventilated gap', () => {
  expect(surfaceCoefficients('wall', true).outsideR).toBeCloseTo(1 / 12, 12)
  expect(surfaceCoefficients('wall').outsideR).toBeCloseTo(1 / 23, 12)
  expect(surfaceCoefficients('roof', true).outsideHeatTransferCoefficient).toBe(23)
  expect(() => surfaceCoefficients('constructor' as ConstructionKind)).toThrow()
})

test('degree-days are never negative and need a heating period', () => {
  expect(degreeDays(20, { heatingPeriodDays: 205, heatingPeriodMeanC: -2.2 })).toBeCloseTo(4551, 9)
  expect(degreeDays(-5, { heatingPeriodDays: 205, heatingPeriodMeanC: -2.2 })).toBe(0)
  expect(degreeDays(20, { heatingPeriodDays: Number.NaN, heatingPeriodMeanC: -2.2 })).toBeUndefined()
})

// n · (20 + 37) / (2 · 8.7)
test.each<[ConstructionKind, number, number]>([
  ['floor-over-passage', 3.276, 23],
  ['floor-over-ventilated-basement', 2.457, 17],
  ['floor-over-unheated-basement-openings', 2.457, 12],
  ['floor-over-unheated-basement-closed', 1.966, 6],
])('at −37 °C a %s has the sanitary minimum %s, and outside it α is %s', (kind, sanitary, outside) => {
  const surfaces = surfaceCoefficients(kind)
  expect(requiredResistance(kind, 20, -37, 6000, surfaces).sanitary).toBeCloseTo(sanitary, 3)
  expect([surfaces.insideR, surfaces.outsideR]).toEqual([1 / 8.7, 1 / outside])
})
