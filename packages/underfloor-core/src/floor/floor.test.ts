/*
 * Checks the floor model from its input guard to the figures that reach the reader. Sections are
 * made by spreading a small change over PLAIN_FLOOR, so a failing case points at the changed field
 * alone. The numeric cases pin the slab formulas, the boundary below the floor and the list of
 * offered coverings. The description cases tie the Russian texts to the same conductivities and
 * resistances.
 */
import { describe, expect, test } from 'vitest'
import { PLAIN_FLOOR } from '../testing/floors.ts'
import { coveringDescription, insulationDescription, slabDescription } from './descriptions.ts'
import { isFloorSection } from './floor-section.ts'
import { lowerBoundaryOf } from './lower-boundary.ts'
import { COVERING_OPTIONS } from './materials.ts'
import { airLayerResistance, slabLayer, slabResistance } from './slab.ts'

// Spreading replaces whole nested objects, so a changed slab or covering must be complete in
// itself. Names such as 'constructor' and 'toString' exist on every plain object, so a kind has to
// be looked up among a table's own keys. A timber floor must be thicker than its 40 mm of decks:
// 40 fails and 41 passes.
test.each<[object, boolean]>([
  [{}, true],
  [{ screedMm: 0 }, false],
  [{ airBelowC: Number.NaN, lowerBoundary: 'ground' }, false],
  [{ insulationDisabled: true, insulationMm: 0 }, false],
  [{ insulationDisabled: 1 }, false],
  [{ covering: null }, false],
  [{ covering: { kind: 'tile', thicknessMm: 0 } }, false],
  [{ covering: { kind: 'constructor', thicknessMm: 5 } }, false],
  [{ screedKind: 'toString' }, false],
  [{ slab: { kind: 'timber', thicknessMm: 40 } }, false],
  [{ slab: { kind: 'timber', thicknessMm: 41 } }, true],
  [{ slab: { kind: 'monolithic', thicknessMm: 0.5 } }, true],
  [{ insulationBelowSlab: { kind: 'eps', thicknessMm: 50 } }, true],
  [{ insulationBelowSlab: { thicknessMm: 50 } }, false],
  [{ lowerBoundary: 'water' }, false],
])('a floor with %j is valid: %s', (change, isValid) => {
  expect(isFloorSection({ ...PLAIN_FLOOR, ...change })).toBe(isValid)
})

describe('slabs', () => {
  // For timber, 40 mm of decks give 0.04 / 0.18 = 0.2222 and the 160 mm core gives 0.16 / 0.05533
  // = 2.8916, together 3.1138.
  test.each([
    ['monolithic', 200, 0.098039],
    ['hollowCore', 220, 0.198636],
    ['timber', 200, 3.11379],
  ] as const)('%s of %i mm resists with %f m²·K/W', (kind, thicknessMm, resistance) => {
    expect(slabResistance({ kind, thicknessMm })).toBeCloseTo(resistance, 5)
  })

  test('stand in the section as a uniform layer of the same resistance', () => {
    // The conductivity is worked back from the resistance: 0.22 / 0.198636 = 1.1076.
    expect(slabLayer({ kind: 'hollowCore', thicknessMm: 220 }).conductivity).toBeCloseTo(1.1076, 4)
    // With no slab the thickness is zero but the conductivity is not, so dividing one by the other
    // still gives 0.
    expect(slabLayer()).toEqual({ thicknessMm: 0, conductivity: 2.04 })
  })

  test('have voids that resist no more beyond the table', () => {
    // 5 mm lies halfway between the rows for 0 and 10 mm, hence half of 0.14. 500 mm is past the
    // last row and keeps its 0.19.
    expect([0, 0.005, 0.5].map(airLayerResistance)).toEqual([0, 0.07, 0.19])
  })
})

test('the ground needs the outdoor temperature, and the air does not look at it', () => {
  expect(lowerBoundaryOf({ ...PLAIN_FLOOR, outdoorC: -30 })).toEqual({ temperatureC: 20, resistance: 0 })
  const ground = { ...PLAIN_FLOOR, lowerBoundary: 'ground' } as const
  expect(lowerBoundaryOf({ ...ground, outdoorC: -30 })).toEqual({ temperatureC: -30, resistance: 2.1 })
  expect(lowerBoundaryOf(ground).issue).toBe('Для грунта нужна расчётная внешняя температура')
})

test('tile and laminate are offered in three thicknesses, the other coverings in their own', () => {
  // The order is that of the rows in COVERINGS, then of the thicknesses listed for a kind.
  expect(COVERING_OPTIONS.map(option => option.thicknessMm)).toEqual([14, 11, 7, 7, 9, 12, 15, 3, 2, 4])
})

test('descriptions give the figures of the chosen layer with a decimal comma', () => {
  expect(coveringDescription({ kind: 'laminate', thicknessMm: 9 })).toContain(
    'Ламинат 9 мм; λ = 0,1455 Вт/(м·К). Вспененный полиэтилен 2 мм; λ = 0,036 Вт/(м·К). Толщина',
  )
  expect(coveringDescription({ kind: 'linoleum', thicknessMm: 3 })).toContain('Прямо на стяжке. Толщина')
  // 0.05 m / 0.034 W/(m·K) = 1.4706, rounded to three decimals.
  expect(insulationDescription(50)).toContain('R слоя = толщина / λ = 1,471 м²·К/Вт')
  expect(slabDescription({ kind: 'hollowCore', thicknessMm: 220 })).toContain('R слоя = 0,199 м²·К/Вт')
})
