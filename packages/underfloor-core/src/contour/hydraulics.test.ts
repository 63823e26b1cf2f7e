/*
 * Checks the estimate of a contour's pressure loss from its geometry up to the total, against
 * worked figures and against known laws. The layouts are tested alone first, then the whole chain
 * from heat to flow, velocity, friction and bends. The rest covers the joints of the friction
 * curve, the inputs that give no estimate and the edges of the water table.
 */
import { expect, test } from 'vitest'
import { PLAIN_FLOOR } from '../testing/floors.ts'
import { contourLayout } from './contour-layout.ts'
import { contourHydraulics, frictionFactor } from './hydraulics.ts'
import { waterPropertiesAt } from './water.ts'

test.each([
  [16, 150, 'spiral', 103.905, 48, 0],
  [16, 150, 'serpentine', 102.09, 0, 25],
  [16, 200, 'spiral', 77.455, 36, 0],
  [16, 200, 'serpentine', 77.969, 0, 19],
] as const)(
  '%i m² at %i mm as a %s take %f m of pipe',
  (areaM2, spacingMm, layout, lengthM, bends90, bends180) => {
    expect(contourLayout(areaM2, spacingMm, layout)).toEqual({
      sideM: 4,
      lengthM: expect.closeTo(lengthM, 3),
      bends90,
      bends180,
    })
  },
)

// At 150 mm the limit is a side of 0.6 m: 0.3 m² has only 0.548 m, while 0.36 m² meets it exactly.
test('the smallest contour is four spacings wide', () => {
  expect(contourLayout(0.3, 150, 'spiral')).toBeUndefined()
  expect(contourLayout(0.36, 150, 'spiral')?.bends90).toBe(4)
})

// The serpentine has the shorter pipe but the larger loss: its 25 half circles at 2.2 make 55
// dynamic pressures, the spiral's 48 quarter circles at 0.6 only 28.8.
test('16 m² at 80 W/m² lose 13.4 kPa as a spiral and 14.2 kPa as a serpentine', () => {
  expect(contourHydraulics(16, 80, PLAIN_FLOOR)).toMatchObject({
    powerW: 1280,
    waterFlowLh: expect.closeTo(111.12, 2),
    velocityMs: expect.closeTo(0.2729, 4),
    reynolds: expect.closeTo(4978, 0),
    gradientPaM: expect.closeTo(118.97, 2),
    pipePressurePa: expect.closeTo(12_361, 0),
    bendPressurePa: expect.closeTo(1064, 0),
    pressurePa: expect.closeTo(13_426, 0),
  })
  expect(contourHydraulics(16, 80, PLAIN_FLOOR, 'serpentine')?.pressurePa).toBeCloseTo(14_178, 0)
})

test('a slow flow loses what Hagen and Poiseuille say', () => {
  const { reynolds, gradientPaM, velocityMs } = contourHydraulics(4, 40, PLAIN_FLOOR)!
  expect(reynolds).toBeLessThan(2000)
  // With a factor of 64/Re the density cancels out, which leaves 32·μ·v/d² for the 12 mm bore.
  expect(gradientPaM).toBeCloseTo((32 * waterPropertiesAt(40)!.viscosityPaS * velocityMs) / 0.012 ** 2, 9)
})

// Both ends of the cubic are tested, where it meets 64/Re and the turbulent formula; a step there
// would make the pressure loss jump.
test.each([2000, 4000])('the friction factor has no step at Re %i', reynolds => {
  expect(frictionFactor(reynolds + 0.001, 0.0006)).toBeCloseTo(frictionFactor(reynolds - 0.001, 0.0006), 6)
})

// The water case fails by its mean of 96 °C, which lies beyond the last row at 95.01 °C.
test.each([
  ['no area', undefined, 80, {}],
  ['a floor that takes heat', 16, -5, {}],
  ['water beyond the table', 16, 80, { supplyC: 101, returnC: 91 }],
  ['a supply no warmer than the return', 16, 80, { returnC: 45 }],
])('there is no estimate for %s', (_, areaM2, heatWm2, change) => {
  expect(contourHydraulics(areaM2, heatWm2, { ...PLAIN_FLOOR, ...change })).toBeUndefined()
})

test('water is interpolated between the rows of its table, both ends included', () => {
  const density = (temperatureC: number) => waterPropertiesAt(temperatureC)?.densityKgM3
  // 37.51 is halfway between the rows at 35.01 and 40.01, so the plain mean of their densities is
  // expected.
  expect([0, 0.01, 37.51, 95.01, 95.02, Number.NaN].map(density)).toEqual([
    undefined,
    999.843,
    expect.closeTo((994.029 + 992.212) / 2, 9),
    expect.closeTo(961.88, 9),
    undefined,
    undefined,
  ])
})
