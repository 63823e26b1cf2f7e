/*
 * Exercises the resistance of closed air gaps: one that settles on a temperature, one that never
 * settles, and one whose thickness has no tabulated value.
 */
import { expect, test } from 'vitest'
import { conducting, layer, wall } from '../../testing/construction.ts'
import { calculateEnvelope } from '../calculate-envelope.ts'
import { layerResistances } from './layer-resistances.ts'

const gap = (thicknessMm: number) => ({ layer: layer('gap', thicknessMm, { kind: 'air-gap' }) })
const solid = (thermalResistance: number) => ({ layer: layer('solid', 100), thermalResistance })

test('a closed gap has the resistance of the air temperature that it settles on', () => {
  const result = calculateEnvelope(
    wall([
      layer('a', 200, conducting(0.5)),
      layer('b', 100, conducting(0.045)),
      layer('gap', 50, { kind: 'air-gap' }),
      layer('c', 120, conducting(0.7)),
    ]),
  )
  // The layers give 0.4 + 2.2222 + 0.17 + 0.1714, and both surfaces, 1/8.7 + 1/23, add 0.1584.
  expect(result.thermalResistance).toBeCloseTo(3.1221, 4)
  expect(result.layers[2]!.thermalResistance).toBeCloseTo(0.17, 12)
})

test('a gap that settles on neither side of 0 °C has the value of air at 0 °C', () => {
  // With 0.14 the middle of the gap is at about -0.04 °C, and with 0.17 at about +0.04 °C, so each
  // value calls for the other.
  const entries = [solid(1.05), gap(50), solid(0.5)]
  expect(layerResistances(entries, 'wall', 20, -10, 1 / 8.7, 1 / 23)!.values).toEqual([1.05, 0.14, 0.5])
})

test('a gap that the norm does not cover needs a given resistance', () => {
  const thick = gap(350)
  expect(layerResistances([thick], 'wall', 20, -25, 0.1, 0.05)).toBeUndefined()
  // The fixed value only takes the gap out of the table lookup; the number used is the entry's
  // thermalResistance, so both are set.
  const given = { layer: { ...thick.layer, fixedThermalResistance: 0.2 }, thermalResistance: 0.2 }
  expect(layerResistances([given], 'wall', 20, -25, 0.1, 0.05)).toMatchObject({
    before: [0.1],
    values: [0.2],
  })
})
