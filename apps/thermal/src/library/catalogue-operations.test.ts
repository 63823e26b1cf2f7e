/*
 * Checks the catalogue against its real data: searching it, placing an entry into a construction,
 * and going back from a layer to its entry, to a free name or to a hatch pattern. The placing
 * tests share one setup, in which a layer with the id "old" is replaced and new layers draw
 * predictable ids from a counter. Names, ids and result counts are those of the actual catalogue,
 * so adding or renaming an entry can call for new expectations here.
 */
import { catalogueScope, type EnvelopeLayer, findCatalogueMaterial } from '@marlox/thermal-core'
import { describe, expect, test } from 'vitest'
import { catalogueEntries } from './catalogue.ts'
import { nextCustomMaterialName } from './custom-material.ts'
import type { CatalogueEntry } from './entry.ts'
import { entryForLayer } from './entry-for-layer.ts'
import { hatchPatternOf } from './hatch-pattern.ts'
import { manufacturerMembraneEntries } from './membranes.ts'
import { entryToLayers, placeEntry } from './place-entry.ts'
import { searchCatalogue } from './search.ts'

/**
 * The given fields are spread last and so override any default, the material included. Without a
 * material id the layer has no material, as for air gaps.
 */
function layerOf(materialId: string | undefined, fields: Partial<EnvelopeLayer> = {}): EnvelopeLayer {
  const material = materialId === undefined ? undefined : findCatalogueMaterial(materialId)
  return { id: 'old', name: '', kind: 'solid', thicknessMm: 200, enabled: true, material, ...fields }
}

/**
 * Each call starts a counter of its own at new-1, so the ids show how many were drawn in that one
 * test.
 */
function ids(): () => string {
  let count = 0
  return () => `new-${++count}`
}

function entry(id: string): CatalogueEntry {
  // Manufacturer membranes are kept in a list of their own, so both lists are searched.
  return [...catalogueEntries, ...manufacturerMembraneEntries].find(candidate => candidate.id === id)!
}

describe('search', () => {
  test('puts names before words before aliases', () => {
    const found = searchCatalogue('вата').map(({ name }) => name)
    const positions = [
      'Минеральная вата, 40 кг/м³',
      'Минераловатные изделия из каменного волокна, 25 - 40 кг/м³',
      'Каркасная стена с минеральной ватой',
    ].map(name => found.indexOf(name))
    // The positions are compared with a sorted copy, because sort works in place and would
    // otherwise change both sides. The numeric comparison matters, since the default one would put
    // 10 before 9. A name not found gives -1 and breaks the order after the leading 0.
    expect(positions).toEqual([...positions].sort((a, b) => a - b))
    expect(positions[0]).toBe(0)
    expect(searchCatalogue('  ФАНЕРА ')[0]!.name).toMatch(/^Фанера/)
    expect(searchCatalogue('ёлка зелёная')).toEqual([])
  })

  // Each row holds the query, the first name expected and the exact number of results.
  test.each([
    ['силикатный кирпич', 'Кладка из кирпича силикатного полнотелого, 1875 кг/м³ (3,66 кг/кирпич)', 1],
    ['газобетон D500', 'Газобетонная кладка на клеевом шве, 500 кг/м³', 1],
    ['минвата 80', 'Минеральная вата, 80 кг/м³', 3],
    ['Блок газобетонный', 'Газобетонная кладка на клеевом шве, 300 кг/м³', 5],
    // Slag is another thing, and a density is a whole number.
    ['шлакоблок', undefined, 0],
    ['газобетон 50', undefined, 0],
  ])('%s stands nowhere as it is, and is found by its words', (query, first, count) => {
    const found = searchCatalogue(query)
    expect([found[0]?.name, found.length]).toEqual([first, count])
  })

  test.each([
    ['стяжка', 'Раствор цементно-песчаный'],
    ['ж/б', 'Железобетон'],
    ['экструдированный', 'Плиты из экструзионного пенополистирола, До 35 кг/м³'],
  ])('%s, as people say, is %s', (query, first) => {
    expect(searchCatalogue(query)[0]?.name).toBe(first)
  })

  test('lists a group only while there is no query', () => {
    expect(searchCatalogue('', 'PIR')).toHaveLength(3)
    // A query of only spaces and punctuation counts as empty, so the group still applies.
    expect(searchCatalogue(' ,.', 'PIR')).toHaveLength(3)
    // Once there is a real query the group argument is ignored, and results come from other
    // groups.
    expect(searchCatalogue('кирпич', 'PIR').every(({ group }) => group !== 'PIR')).toBe(true)
    expect(searchCatalogue('')).toEqual(catalogueEntries)
  })

  test('heads the list with the entry in use where its group is shown', () => {
    const current = entry('membrane:isospan-b')
    // The entry in use moves to the top of its own group only; under another group, as below, it
    // must not appear.
    expect(searchCatalogue('', 'Мембраны и изоляция', current)[0]).toBe(current)
    expect(searchCatalogue('', 'PIR', current)).not.toContain(current)
  })

  test('offers the blocks and bricks themselves for masonry', () => {
    const structural = searchCatalogue('', undefined, undefined, 'structural')
    const all = searchCatalogue('').filter(candidate => catalogueScope(candidate, 'structural'))
    // The structural scope adds 26 entries to those the plain list has for it, and the next check
    // makes sure none of them is listed twice.
    expect(structural).toHaveLength(all.length + 26)
    expect(new Set(structural.map(({ id }) => id)).size).toBe(structural.length)
    const wood = searchCatalogue('', undefined, undefined, 'wood')
    expect(wood.map(({ group }) => group)).toEqual(Array(5).fill('Древесина'))
  })
})

describe('placing', () => {
  test.each([
    ['special:air-gap', { kind: 'air-gap', thicknessMm: 20 }],
    ['special:ventilated-gap', { kind: 'ventilated-gap', thicknessMm: 40, fixedThermalResistance: 0 }],
    ['membrane:generic-vapor-dm-rp37', { kind: 'membrane', thicknessMm: 0, fixedVaporResistance: 37 }],
    ['membrane:isospan-rs', { kind: 'membrane', thicknessMm: 0.34, surfaceMassKgM2: 0.085 }],
    ['membrane:isospan-am', { kind: 'membrane', thicknessMm: 0 }],
    ['material:sp50-m-054', { kind: 'solid', thicknessMm: 12.5 }],
  ])('%s makes one layer', (id, layer) => {
    const placed = entryToLayers(entry(id), ids())
    // Only the listed fields are compared, but the array length must match, so a second layer
    // would fail the test.
    expect(placed).toMatchObject([{ id: 'new-1', enabled: true, ...layer }])
  })

  test('an assembly brings its own materials and named frames', () => {
    const wall = entry('assembly:timber-frame-wool')
    const placed = entryToLayers(wall, ids())
    expect(placed.map(({ name }) => name)).toEqual([
      'Внутренняя обшивка',
      'Пароизоляция типа B',
      'Минеральная вата, 40 кг/м³ (каркас из «Сосна поперёк волокон»)',
      'Наружная обшивка OSB',
    ])
    expect(placed[1]).toMatchObject({
      material: { id: 'membrane-generic-vapor-b-rp12' },
      fixedVaporResistance: 12,
    })
    // The placed copies are spoilt on purpose. The template must keep its 50 mm studs and the
    // catalogue its conductivity of 0.13, which proves that placing copies both the execution and
    // the material.
    placed[2]!.execution = Object.assign(placed[2]!.execution!, { studWidthMm: 999 })
    placed[3]!.material!.conductivityA = 999
    expect(wall.layers![2]!.execution).toMatchObject({ studWidthMm: 50 })
    expect(findCatalogueMaterial('osb')!.conductivityA).toBe(0.13)
  })

  // The last column tells whose thickness wins. Most rows keep the 200 mm of the old layer, while
  // 510, 150 and 0.34 come from the entry, and a board replacing a membrane gets 20 instead of the
  // membrane's thickness.
  test.each([
    ['material:osb', 'solid', 200],
    ['special:air-gap', 'solid', 200],
    ['assembly:brick-masonry-ceramic-facing-1150', 'solid', 200],
    ['assembly:expanded-clay-masonry-800', 'solid', 200],
    ['assembly:sawdust-masonry-300', 'solid', 200],
    ['assembly:autoclaved-masonry-500', 'solid', 200],
    ['assembly:polystyrene-masonry-400', 'masonry', 200],
    ['assembly:porous-ceramic-masonry-510', 'solid', 510],
    ['assembly:metal-frame-wool', 'solid', 150],
    ['membrane:isospan-rs', 'solid', 0.34],
    ['material:osb', 'membrane', 20],
  ] as const)('%s in place of a 200 mm %s layer', (id, kind, thicknessMm) => {
    // The old layer is switched off so that the test also shows the new one inheriting its id and
    // its enabled state.
    const old = layerOf('brick-solid', { kind, enabled: false })
    const placed = placeEntry([old], entry(id), ids(), 'old')
    expect(placed).toMatchObject([{ id: 'old', enabled: false, thicknessMm }])
  })

  // A uniform material dropped on a cross frame replaces the main material and leaves the frame
  // and its wood alone. Masonry turns into a solid layer. A log wall stays one for sp50-m-209 but
  // becomes solid for insulation.
  test.each([
    [
      'assembly:cross-frame-wool',
      'material:eps-20',
      { kind: 'cross-frame', secondaryMaterial: { id: 'wood-pine' } },
    ],
    ['assembly:autoclaved-masonry-500', 'material:eps-20', { kind: 'solid' }],
    ['log', 'material:sp50-m-209', { kind: 'log', execution: { diameterMm: 220 } }],
    ['log', 'material:eps-20', { kind: 'solid' }],
  ])('in place of %s, %s becomes %j', (id, uniform, expected) => {
    // "log" is not a catalogue id but a marker for a layer built by hand; the other rows start
    // from a real assembly.
    const old =
      id === 'log'
        ? layerOf('wood-pine', {
            kind: 'log',
            execution: { mode: 'log', diameterMm: 220, grooveWidthMm: 110 },
          })
        : entryToLayers(entry(id), () => 'old')[0]!
    const [placed] = placeEntry([old], entry(uniform), ids(), 'old')
    expect(placed).toMatchObject({ ...expected, material: { id: uniform.replace('material:', '') } })
    expect(placed!.name).toContain(entry(uniform).name)
  })

  // Joints set to 9 mm survive a change from block to block or from brick to brick. Putting brick
  // in place of block discards them for 12 mm.
  test.each([
    ['autoclaved-masonry-500', 'autoclaved-masonry-600', 9],
    ['brick-masonry-ceramic-solid-2100', 'brick-masonry-silicate-solid-1875', 9],
    ['autoclaved-masonry-500', 'brick-masonry-ceramic-solid-2100', 12],
  ])('%s with joints of 9 mm has, as %s, joints of %i mm', (id, other, horizontalJointMm) => {
    const old = entryToLayers(entry(`assembly:${id}`), () => 'old')[0]!
    Object.assign(old.execution!, { horizontalJointMm: 9 })
    expect(placeEntry([old], entry(`assembly:${other}`), ids(), 'old')).toMatchObject([
      {
        material: { id: entry(`assembly:${other}`).layers![0]!.materialId },
        execution: { horizontalJointMm },
      },
    ])
  })

  test('several layers take the place of one, and an unknown place changes nothing', () => {
    const layers = [
      layerOf('osb', { id: 'a' }),
      layerOf('osb', { enabled: false }),
      layerOf('osb', { id: 'b' }),
    ]
    const placed = placeEntry(layers, entry('assembly:sip-eps'), ids(), 'old')
    // The first new layer takes over the id "old", yet an id was drawn for it too, so the others
    // begin at new-2. The disabled state passes to all three.
    expect(placed.map(({ id }) => id)).toEqual(['a', 'old', 'new-2', 'new-3', 'b'])
    expect(placed.map(({ enabled }) => enabled)).toEqual([true, false, false, false, true])
    // The very same array must come back, not an equal copy.
    expect(placeEntry(layers, entry('assembly:sip-eps'), ids(), 'gone')).toBe(layers)
    // With no place given, the new layer goes after the existing ones.
    expect(placeEntry(layers, entry('material:osb'), ids()).slice(0, 3)).toEqual(layers)
  })
})

// Several layers may lead to one entry, and one material to several: sp50-m-192 gives an assembly
// when laid as masonry and the plain material when solid. A layer without material or special kind
// has no entry.
test.each([
  [layerOf('gypsum-board'), 'material:sp50-m-054'],
  [layerOf('aerated-d500', { kind: 'masonry' }), 'material:aerated-d500'],
  [layerOf('sp50-m-192', { kind: 'masonry' }), 'assembly:autoclaved-masonry-500'],
  [layerOf('sp50-m-192'), 'material:sp50-m-192'],
  [layerOf(undefined, { kind: 'air-gap' }), 'special:air-gap'],
  [entryToLayers(entry('membrane:isospan-b'), ids())[0], 'membrane:isospan-b'],
  [layerOf(undefined), undefined],
  [undefined, undefined],
])('finds the entry that a layer came from (%#)', (layer, id) => {
  expect(entryForLayer(layer)?.id).toBe(id)
})

test('a material of the user takes the next free name', () => {
  const named = (...names: string[]) => names.map(name => layerOf(undefined, { name }))
  const material = { id: 'custom-1', name: 'Свой материал', category: '', source: '' }
  // The next number follows the highest one in use, 3, and does not fill the gap at 2. Case and
  // outer spaces are ignored.
  expect(nextCustomMaterialName(named('Свой материал', ' свой МАТЕРИАЛ 3 '))).toBe('Свой материал 4')
  // The name of a layer's material counts as well as the layer's own, and a name without a number
  // counts as 1.
  expect(nextCustomMaterialName([layerOf(undefined, { material })])).toBe('Свой материал 2')
  expect(nextCustomMaterialName([], [undefined, material])).toBe('Свой материал 2')
  // "2b" and a doubled space do not match the numbered form, so the bare name is still free.
  expect(nextCustomMaterialName(named('Свой материал 2b', 'Свой материал  2'))).toBe('Свой материал')
})

// The layer kind is looked at before the material for gaps, membranes and logs, which is why the
// same board gives different patterns. A frame is hatched after its material. The last row has an
// id outside the catalogue, so its pattern has to come from the name.
test.each([
  [layerOf('osb', { kind: 'ventilated-gap' }), 'none'],
  [layerOf('osb', { kind: 'membrane' }), 'membrane'],
  [layerOf('osb', { kind: 'log' }), 'wood'],
  [layerOf('osb', { kind: 'frame' }), 'wood-board'],
  [layerOf(undefined), 'generic'],
  [layerOf('sp50-m-249'), 'glass'],
  [layerOf('sp50-m-245'), 'metal'],
  [layerOf('sp50-m-250'), 'foam'],
  [layerOf('sp50-m-055'), 'granular'],
  [layerOf('sp50-m-046'), 'fibrous'],
  [layerOf('sp50-m-222'), 'concrete'],
  [layerOf('sp50-m-240'), 'generic'],
  [layerOf(undefined, { material: { id: 'custom-1', name: 'Кирпич', category: '', source: '' } }), 'masonry'],
] as const)('hatches a layer after its material (%#)', (layer, pattern) => {
  expect(hatchPatternOf(layer)).toBe(pattern)
})
