/*
 * Checks adding, resizing, renaming and removing openings on one 12 m wall that bears three equal
 * windows sharing a name and a narrower one with its own. The cases share this fixture, so an edit
 * that changed it in place would disturb those after it. Outcomes are compared as the joined list
 * of names or as the refusal message.
 */
import { describe, expect, it } from 'vitest'
import { buildingOf, LEVELS, windowOn } from '../../testing/buildings.ts'
import {
  placeOpening,
  removeOpenings,
  renameOpenings,
  updateOpenings,
  validateOpeningRename,
} from './edit.ts'
import type { BuildingEdit } from './outcome.ts'

const NAME_TAKEN = 'Это имя уже используется для объектов с другими параметрами'

const building = buildingOf({ a: [0, 0, 12, 0] }, [
  windowOn('a', 'first', 0, { name: 'Окно 1', thermalResistance: 0.5 }),
  windowOn('a', 'second', 2, { name: 'Окно 1', thermalResistance: 0.5 }),
  windowOn('a', 'third', 4, { name: 'Окно 1', thermalResistance: 0.5 }),
  windowOn('a', 'narrow', 6, { name: 'Окно 2', widthMm: 900 }),
])

function namesOrRefusal(edit: BuildingEdit): string {
  // A refusal must hand back the very same object, not an equal copy.
  if (!edit.ok) expect(edit.building).toBe(building)
  return edit.ok ? edit.building.openings!.map(opening => opening.name).join(', ') : edit.message
}

// A nameless opening gets one above the highest number of its own label: windows reach 2, so the
// next is 3, while doorways start at 1. A name in use is accepted only with an equal type, hence
// the 900 mm width.
it.each([
  [{}, 'Окно 1, Окно 1, Окно 1, Окно 2, Окно 3'],
  [{ kind: 'opening' } as const, 'Окно 1, Окно 1, Окно 1, Окно 2, Проём 1'],
  [{ name: 'Окно 2', widthMm: 900 }, 'Окно 1, Окно 1, Окно 1, Окно 2, Окно 2'],
  [{ name: 'Окно 2' }, NAME_TAKEN],
  [{ startOffsetM: 6.5 }, 'Окно пересекает существующий проём'],
])('places an opening with %j', (fields, outcome) => {
  expect(namesOrRefusal(placeOpening(building, LEVELS, windowOn('a', 'new', 9, fields)))).toBe(outcome)
})

describe('changing openings', () => {
  // Openings widened together share one new name, but when all three bearers change alike none is
  // left of the old type and the name stays. At 2100 mm the first window would end at 2.1 m, past
  // the start of the second at 2 m.
  it.each([
    [['first'], 1200, 'Окно 3, Окно 1, Окно 1, Окно 2'],
    [['second', 'third'], 1200, 'Окно 1, Окно 3, Окно 3, Окно 2'],
    [['first', 'second', 'third'], 1200, 'Окно 1, Окно 1, Окно 1, Окно 2'],
    [['narrow'], 1200, 'Окно 1, Окно 1, Окно 1, Окно 2'],
    [['first', 'narrow'], 2100, 'Окно пересекает существующий проём'],
    [['gone'], 1200, 'Проём не найден'],
  ])('leaves a name with the type that bore it when %j become %i wide', (ids, widthMm, outcome) => {
    expect(namesOrRefusal(updateOpenings(building, LEVELS, ids, { widthMm }))).toBe(outcome)
  })

  it('removes a resistance that is given without a value', () => {
    expect(updateOpenings(building, LEVELS, ['second'], { thermalResistance: undefined })).toHaveProperty(
      'opening',
      expect.not.objectContaining({ thermalResistance: expect.anything() }),
    )
  })
})

describe('renaming', () => {
  it('offers a mixed selection the type listed most often, or first', () => {
    // The repeated and the unknown id drop out, which leaves three openings, two of them of one
    // type.
    expect(validateOpeningRename(building, ['narrow', 'first', 'second', 'first', 'gone'], 'ОК')).toEqual({
      ok: true,
      openingIds: ['first', 'second'],
      selectedCount: 3,
      confirmationRequired: true,
    })
    expect(validateOpeningRename(building, ['narrow', 'first'], 'ОК')).toMatchObject({
      openingIds: ['narrow'],
    })
  })

  it.each([
    [['first', 'third'], ' ОК-1 ', 'ОК-1, Окно 1, ОК-1, Окно 2'],
    [['first', 'narrow'], 'ОК-1', 'Имя можно применить только к объектам с одинаковыми параметрами'],
    [['first'], 'Окно 2', NAME_TAKEN],
    [['first'], ' ', 'Имя не может быть пустым'],
    [['gone'], 'ОК-1', 'Окна или проёмы не выбраны'],
  ])('%j to %j', (ids, name, outcome) => {
    expect(namesOrRefusal(renameOpenings(building, ids, name))).toBe(outcome)
  })
})

it('stores no empty list after the last opening is removed', () => {
  expect(removeOpenings(building, ['first'])?.openings).toHaveLength(3)
  expect(removeOpenings(building, ['first', 'second', 'third', 'narrow'])).not.toHaveProperty('openings')
})
