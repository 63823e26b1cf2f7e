/*
 * Pins down how frames, older layers and log walls are read when their geometry is partly missing
 * or out of range.
 */
import { expect, test } from 'vitest'
import { findCatalogueMaterial } from '../../materials/catalogue.ts'
import { layer } from '../../testing/construction.ts'
import type { ThermalMaterial } from '../../types.ts'
import { defaultLogExecution } from './execution-defaults.ts'
import { profileFlangeWidth, secondaryFractionOf } from './execution-geometry.ts'

const steel = findCatalogueMaterial('sp50-m-245')
const aluminium = findCatalogueMaterial('sp50-m-247')
const pine = findCatalogueMaterial('wood-pine')

// The layer is 100 mm deep, so 49 mm of metal still leaves a web (98 < 100) and widens the default
// flange to 49, while 50 mm leaves none and counts as a solid bar. A flange given explicitly is
// kept even for pine.
test.each<[number, ThermalMaterial | undefined, number | undefined, number | undefined]>([
  [2, steel, undefined, 45],
  [3, aluminium, undefined, 45],
  [49, steel, undefined, 49],
  [50, steel, undefined, undefined],
  [3, pine, undefined, undefined],
  [3, undefined, undefined, undefined],
  [4, pine, 60, 60],
])('studs %s mm wide of %o with a flange of %s mm have one of %s mm', (width, studs, given, flange) => {
  const frame = layer('x', 100, {
    kind: 'frame',
    secondaryMaterial: studs,
    execution: { mode: 'frame', studWidthMm: width, studStepMm: 600, profileFlangeWidthMm: given },
  })
  expect(profileFlangeWidth(frame)).toBe(flange)
})

// A missing share reads as 0.1, and others are clamped to the range from 0 to 1.
test.each([
  [undefined, 0.1],
  [1.7, 1],
  [-0.2, 0],
])('a share of %s of an older layer is read as %s', (secondaryFraction, share) => {
  expect(secondaryFractionOf(layer('x', 100, { secondaryFraction }))).toBe(share)
})

// Zero and negative thicknesses start from the 200 mm fallback.
test.each([
  [0, 200, 100],
  [-5, 200, 100],
  [240, 240, 120],
])('a log wall of %s mm starts from logs of %s mm with grooves of %s mm', (thickness, diameterMm, groove) => {
  expect(defaultLogExecution(thickness)).toEqual({ mode: 'log', diameterMm, grooveWidthMm: groove })
})
