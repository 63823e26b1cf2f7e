/*
 * Checks that constructions are put aside, restored and copied without loss. Each case starts from
 * the default input, whose kind is a wall with four layers.
 */
import { expect, test } from 'vitest'
import { defaultEnvelopeInput } from '../model/default-input.ts'
import { constructionOf, copyConstructionLayers, switchConstruction } from './construction-kinds.ts'

const wall = defaultEnvelopeInput()

test('a kind not visited yet is empty, and the kind left behind comes back whole', () => {
  const roof = switchConstruction(wall, 'roof')
  expect(roof).toMatchObject({ kind: 'roof', name: 'Утеплённая кровля', areaM2: 10, layers: [] })
  // The kind in use is not in the record, because its data sit in the input itself.
  expect(Object.keys(roof.constructions!)).toEqual(['wall'])
  const back = switchConstruction({ ...roof, areaM2: 80 }, 'wall')
  expect(back).toEqual({
    ...wall,
    constructions: { roof: { name: 'Утеплённая кровля', areaM2: 80, layers: [] } },
  })
  // toBe asks for the same object: choosing the current kind must not count as a change.
  expect(switchConstruction(wall, 'wall')).toBe(wall)
})

test('a copy takes layers and area, but not the name or the ids', () => {
  let id = 0
  const newId = () => `new-${++id}`
  const copied = copyConstructionLayers({ ...wall, areaM2: 25 }, 'wall', 'attic-floor', newId)
  const attic = constructionOf(copied, 'attic-floor')
  expect(attic).toMatchObject({ name: 'Чердачное перекрытие', areaM2: 25 })
  expect(attic.layers).toEqual(wall.layers.map((layer, index) => ({ ...layer, id: `new-${index + 1}` })))
  // Copying to a kind that is not in use leaves the current layers untouched.
  expect(copied.layers).toBe(wall.layers)

  // Here the target is the kind in use, so the copy lands in the input itself.
  const onto = copyConstructionLayers(
    { ...copied, name: 'Стена дома', layers: [] },
    'attic-floor',
    'wall',
    newId,
  )
  expect([onto.name, onto.layers.length, onto.kind]).toEqual(['Стена дома', 4, 'wall'])
})
