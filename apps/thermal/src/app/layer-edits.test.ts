/*
 * Checks the edits of the layer list as plain functions, from a list of layers to a new one. The
 * cases cover what follows a new thickness, the mark on a changed material, and the ends of the
 * list when a layer is moved.
 */
import { defaultLayers, defaultLogExecution } from '@marlox/thermal-core'
import { expect, test } from 'vitest'
import { entryLayers } from '../testing/constructions.ts'
import { moveLayerBy, withDuplicate, withLayerPatch, withMaterialValue } from './layer-edits.ts'

const layers = defaultLayers()
/**
 * The cast tells the compiler that both layers exist.
 */
const [first, second] = layers as [(typeof layers)[0], (typeof layers)[0]]

test('a log wall gets thicker logs with a new thickness', () => {
  const log = { ...first, kind: 'log' as const, execution: defaultLogExecution(200) }
  expect(withLayerPatch([log, second], log.id, { thicknessMm: 240 })).toEqual([
    {
      ...log,
      name: 'Штукатурка гипсовая (коэффициент чашки 41,7 %)',
      thicknessMm: 240,
      execution: { ...log.execution, diameterMm: 240 },
    },
    second,
  ])
})

test('masonry that is named by its thickness is named by the new one', () => {
  // The steps are those of retyping: an empty field, then 51 on the way to 510. NaN must leave the
  // name alone, or the pattern would find no size to replace at the next step.
  const retyped = [Number.NaN, 51, 510].reduce(
    (layers, thicknessMm) => withLayerPatch(layers, layers[0]!.id, { thicknessMm }),
    entryLayers('assembly:porous-ceramic-masonry-380'),
  )
  expect(retyped[0]!.name).toBe('Кладка из поризованной керамики плотностью 900 кг/м³, 510 мм')
})

test('an older gap has the resistance of its new thickness', () => {
  const gap = { ...first, kind: 'air-gap' as const, fixedThermalResistance: 0.16 }
  // A patch without a thickness leaves the resistance as it is.
  expect(withLayerPatch([gap], gap.id, { enabled: false })[0]).toHaveProperty('fixedThermalResistance')
  expect(withLayerPatch([gap], gap.id, { thicknessMm: 50 })[0]).not.toHaveProperty('fixedThermalResistance')
})

test('a changed material is the user’s own, and a value can be cleared', () => {
  const [changed] = withMaterialValue(layers, first.id, 'conductivityB', 0.5)
  expect(changed!.material).toEqual({ ...first.material, conductivityB: 0.5, custom: true })
  // The key itself has to go, not just its value.
  const [cleared] = withMaterialValue(layers, first.id, 'conductivityB', undefined)
  expect(cleared!.material).not.toHaveProperty('conductivityB')
  const { material: _, ...bare } = first
  expect(withMaterialValue([bare], first.id, 'conductivityB', 0.5)).toEqual([bare])
})

test('layers move by one place within the construction and are copied beside themselves', () => {
  expect(moveLayerBy(layers, 0, 1).map(({ id }) => id)).toEqual([1, 0, 2, 3].map(index => layers[index]!.id))
  // Both ends: there is no layer at -1 or at 4.
  expect([moveLayerBy(layers, 0, -1), moveLayerBy(layers, 3, 1)]).toEqual([layers, layers])
  const copied = withDuplicate(layers, second, 'copy')
  expect(copied[2]).toEqual({ ...second, id: 'copy' })
  // The copy has a material of its own.
  expect(copied[2]!.material).not.toBe(second.material)
})
