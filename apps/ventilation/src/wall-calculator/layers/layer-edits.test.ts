import { layer } from '@marlox/thermal-core/testing'
import { expect, test } from 'vitest'
import { kindChoice, materialChoice } from './layer-edits.ts'

const film = layer('film', 0, { kind: 'membrane', surfaceMassKgM2: 0.15, fixedVaporResistance: 7 })

test.each([
  ['kind', kindChoice(film, 'solid')],
  ['material', materialChoice('aerated-d500')],
  ['material, now of the user’s own', materialChoice('custom')],
])("a film's mass and vapour resistance go with its %s", (_, choice) => {
  expect({ ...film, ...choice }).toMatchObject({
    surfaceMassKgM2: undefined,
    fixedVaporResistance: undefined,
  })
})
