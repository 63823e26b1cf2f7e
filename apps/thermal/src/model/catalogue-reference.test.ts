import { findCatalogueMaterial } from '@marlox/thermal-core'
import { expect, test } from 'vitest'
import { differsFromCatalogue } from './catalogue-reference.ts'

test('marks values that depart from the catalogue', () => {
  const plaster = findCatalogueMaterial('lightweight-insulating-plaster')!
  expect(differsFromCatalogue({ ...plaster, conductivityA: 0.065 + 1e-12 }, 'conductivityA')).toBe(false)
  expect(differsFromCatalogue({ ...plaster, conductivityA: 0.06 }, 'conductivityA')).toBe(true)
  expect(differsFromCatalogue({ ...plaster, conductivityA: Number.NaN }, 'conductivityA')).toBe(true)
  expect(differsFromCatalogue({ ...plaster, densityKgM3: Number.NaN }, 'densityKgM3')).toBe(false)
  expect(differsFromCatalogue({ ...plaster, densityKgM3: 300 }, 'densityKgM3')).toBe(true)
  expect(differsFromCatalogue({ ...plaster, id: 'custom-1', conductivityA: 1 }, 'conductivityA')).toBe(false)
})
