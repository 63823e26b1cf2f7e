/*
 * Checks how the moisture allowance of a layer follows from its components: which one governs,
 * when equal materials are merged and how missing data is reported. The frames are 200 mm deep
 * with a stud share of 50 / 600, one twelfth.
 */
import { expect, test } from 'vitest'
import { conducting, layer, material } from '../../testing/construction.ts'
import { layerMoistureCapacity } from './moisture-capacity.ts'

const fill = conducting(0.04, { name: 'Вата', densityKgM3: 40, allowableMoistureIncreasePct: 3 })
const stud = conducting(0.18, { name: 'Сосна', densityKgM3: 500, allowableMoistureIncreasePct: 8 })
const execution = { mode: 'frame', studWidthMm: 50, studStepMm: 600 } as const
const cross = { material: stud, memberWidthMm: 50, memberDepthMm: 50, memberStepMm: 600 }

test('the component of a frame with the least room governs', () => {
  const frame = layer('x', 200, { kind: 'frame', material: fill, secondaryMaterial: stud, execution })
  // Wool: 0.2 · 40 · 11/12 = 7.33 kg at 3 % takes 0.22 kg. Pine: 8.33 kg at 8 % takes 0.67 kg, so
  // the wool governs.
  expect(layerMoistureCapacity(frame, undefined)).toMatchObject({ materialName: 'Вата', complete: true })
  // Zero is a valid limit, not a missing one.
  const wet = { ...stud, allowableMoistureIncreasePct: 0 }
  const limited = layerMoistureCapacity({ ...frame, secondaryMaterial: wet }, undefined)
  expect(limited).toMatchObject({ materialName: 'Сосна', capacityKgM2: 0, complete: true })
  expect(limited.massKgM2).toBeCloseTo((0.2 * 500) / 12, 9)
})

test('studs and cross members of one material are one component, whatever else was retyped in it', () => {
  const frame = layer('x', 200, {
    kind: 'cross-frame',
    material: { ...fill, densityKgM3: 4000 },
    secondaryMaterial: stud,
    execution: { ...execution, cross: { ...cross, material: { ...stud, conductivityB: 0.2, custom: true } } },
  })
  // The 6.25 kg of studs and 2.08 kg of cross members add up. Kept apart, the cross members alone
  // would govern with their smaller mass. The dense fill keeps the wool from governing.
  expect(layerMoistureCapacity(frame, undefined).massKgM2).toBeCloseTo((0.2 * 500) / 12, 9)
})

test('what is unknown is said, and the known part still counts', () => {
  const noLimit = material('Сосна', { densityKgM3: 500 })
  const frame = layer('x', 200, { kind: 'frame', material: fill, secondaryMaterial: noLimit, execution })
  const partly = layerMoistureCapacity(frame, undefined)
  expect(partly).toMatchObject({ materialName: 'Вата', complete: false })
  expect(partly.reasons).toEqual(['«Сосна»: не задан корректный допустимый прирост влажности Δw'])

  const empty = layerMoistureCapacity(layer('Пусто', 200), undefined)
  expect(empty.capacityKgM2).toBeUndefined()
  // Mass and limit are each reported, under the layer's name because there is no material.
  expect(empty.reasons).toHaveLength(2)
  expect(empty.reasons[0]).toContain('«Пусто»')

  const tooMuch = { ...fill, allowableMoistureIncreasePct: 100.5 }
  expect(layerMoistureCapacity(layer('x', 100, tooMuch), 4).complete).toBe(false)
})
