/*
 * Runs the real calculation on a single frame layer and checks what its row then says, so the
 * diagnostic codes and the texts made from them are tested together. Each case changes a few
 * fields of that layer and lists the expected refusals in order.
 */
import { calculateEnvelope, type EnvelopeLayer } from '@marlox/thermal-core'
import { expect, test } from 'vitest'
import { customMaterial } from '../../library/custom-material.ts'
import { dryFrame, entryLayers } from '../../testing/constructions.ts'
import { layerFault, rowRefusals } from './layer-fault.ts'

const frame = entryLayers('assembly:cross-frame-wool')[0]!
const material = frame.material!

// Stud λ has no cell in the row, so its refusal names no field. Of three negative values, the
// thickness comes from the diagnostic and the others from the row's own checks. NaN passes, since
// `NaN < 0` is false.
test.each<[string, Partial<EnvelopeLayer>, [field: string | undefined, reason: string][]]>([
  ['thinner than its cross members', { thicknessMm: 30 }, [['thickness', 'Высота поперечного бруска']]],
  [
    'whose filling has no λ',
    { material: { ...material, conductivityB: 0 } },
    [['conductivity', 'λ больше 0']],
  ],
  [
    'whose studs have no λ',
    { secondaryMaterial: customMaterial('Брус') },
    [[undefined, 'λ материала «Брус»']],
  ],
  [
    'with three negative values',
    { thicknessMm: -50, material: { ...material, vaporPermeability: -1, allowableMoistureIncreasePct: -1 } },
    [
      ['thickness', 'Толщина'],
      ['permeability', 'μ'],
      ['moistureIncrease', 'Δw'],
    ],
  ],
  ['whose μ is left empty', { material: { ...material, vaporPermeability: Number.NaN } }, []],
])('the row of a frame %s blames the fields at fault and no others', (_, change, expected) => {
  const layer = { ...frame, ...change }
  const result = calculateEnvelope({ ...dryFrame, layers: [layer] })
  // `toEqual` treats a missing `field` and an undefined one alike.
  expect(rowRefusals(layer, layerFault(result, layer.id), 'B')).toEqual(
    expected.map(([field, reason]) => ({ field, reason: expect.stringContaining(reason) })),
  )
})
