/*
 * Plays sequences of choices on one layer and checks what the last one leaves: which values come
 * back, which start anew and which must not be carried over. Small builders turn a kind, a
 * material or typed fields into a step, and a helper applies the steps in order while it records
 * the history that the edits look into. A second test makes sure that choosing the present
 * material again changes nothing.
 */
import { type EnvelopeLayer, LAYER_KINDS, type LayerKind } from '@marlox/thermal-core'
import { layer } from '@marlox/thermal-core/testing'
import { expect, test } from 'vitest'
import { wallMaterialById, wallMaterials } from '../reference/materials.ts'
import { kindChoice, type LayerPatch, materialChoice, materialEdit, newLayer } from './layer-edits.ts'

type Choice = (layer: EnvelopeLayer, past: EnvelopeLayer[]) => LayerPatch

const kind =
  (value: LayerKind): Choice =>
  (chosen, past) =>
    kindChoice(chosen, value, past)
const material =
  (id: string): Choice =>
  (chosen, past) =>
    materialChoice(chosen, id, past)
/**
 * Stands for values typed by the user: the patch is applied as it is, whatever the layer or its
 * history.
 */
const fields =
  (patch: LayerPatch): Choice =>
  () =>
    patch

/** A layer of wool after these choices. */
function after(...choices: Choice[]): EnvelopeLayer {
  const past: EnvelopeLayer[] = []
  let chosen = newLayer()
  for (const choice of choices) {
    // The choice is made before the present layer joins the history, so `past` holds only earlier
    // states. Recording it first would let a choice find the layer it is changing.
    const patch = choice(chosen, past)
    past.push(chosen)
    chosen = { ...chosen, ...patch }
  }
  return chosen
}

// In the row with a film chosen by mistake, the last state without a film is the first layer,
// solid and 100 mm thick. Both values come back from there, in place of the film's thickness of 0.
test.each<[string, EnvelopeLayer, LayerPatch]>([
  [
    'masonry is laid on mortar, whatever studs there were',
    after(kind('frame'), kind('solid'), kind('masonry')),
    { secondaryMaterial: wallMaterialById('cement-mortar') },
  ],
  [
    'studs go from a plain frame to a crossed one',
    after(kind('frame'), fields({ secondaryMaterial: wallMaterialById('osb') }), kind('cross-frame')),
    { secondaryMaterial: wallMaterialById('osb') },
  ],
  [
    'studs come back with their frame',
    after(kind('frame'), fields({ secondaryFraction: 0.2 }), kind('masonry'), kind('frame')),
    { secondaryMaterial: wallMaterialById('wood-pine'), secondaryFraction: 0.2 },
  ],
  [
    'a film chosen by mistake leaves nothing behind',
    after(material('vapor-membrane'), fields({ fixedVaporResistance: 7 }), material('eps-20')),
    {
      kind: 'solid',
      thicknessMm: 100,
      material: wallMaterialById('eps-20'),
      surfaceMassKgM2: undefined,
      fixedVaporResistance: undefined,
    },
  ],
  [
    "a film's passport is no other kind's",
    after(material('vapor-membrane'), fields({ fixedVaporResistance: 7 }), kind('solid')),
    { thicknessMm: 100, surfaceMassKgM2: undefined, fixedVaporResistance: undefined },
  ],
  [
    "a film's passport is no other material's",
    after(
      material('vapor-membrane'),
      fields({ fixedVaporResistance: 7 }),
      material('eps-20'),
      kind('membrane'),
    ),
    { kind: 'membrane', surfaceMassKgM2: undefined, fixedVaporResistance: undefined },
  ],
  [
    'a material of one’s own has its own name',
    after(material('aerated-d500'), material('custom')),
    { name: 'Свой материал' },
  ],
])('%s', (_, changed, expected) => {
  // Compares only the fields that a row names; the layer's id and the rest are free.
  expect(changed).toMatchObject(expected)
})

test('choosing what a layer is made of changes nothing', () => {
  for (const row of wallMaterials)
    for (const kind of LAYER_KINDS) {
      const corrected = layer('corrected', 70, { kind, material: wallMaterialById(row.id)! })
      // A corrected material is marked as custom but keeps its id from the table. Choosing that id
      // again must not undo the correction.
      const own = { ...corrected, ...materialEdit(corrected, { conductivityB: 0.5 }) }
      expect(materialChoice(own, row.id, [])).toEqual({})
    }
  // A material of one's own has a random id, so it is known by its prefix; otherwise a repeated
  // choice would replace it with an empty one.
  expect(materialChoice(after(material('custom')), 'custom', [])).toEqual({})
})
