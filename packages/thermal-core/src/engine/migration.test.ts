/*
 * Checks that older constructions are converted to the present form without changing what they
 * mean: uneven layers become solid, frames and masonry get a geometry, and incomplete catalogue
 * records are filled in. Several tests compare the old layer's figures with those of the converted
 * one. The last part covers the starting geometry of masonry and the names that layers get by
 * default.
 */
import { expect, test } from 'vitest'
import { findCatalogueMaterial } from '../materials/catalogue.ts'
import { conducting, layer, material, wall } from '../testing/construction.ts'
import type { EnvelopeLayer, FrameExecution, MasonryExecution } from '../types.ts'
import { calculateEnvelope } from './calculate-envelope.ts'
import { validateExecution } from './execution/execution-check.ts'
import { defaultMasonryGeometry } from './execution/execution-defaults.ts'
import { executionProperties } from './execution/execution-properties.ts'
import { layerDisplayName } from './layers/layer-name.ts'
import { layerConductivity, layerMassPerArea, layerVaporResistance } from './layers/layer-properties.ts'
import { migrateInput } from './migration.ts'

/**
 * Converts a wall of one layer and hands back that layer.
 */
const migrated = (old: EnvelopeLayer) => migrateInput(wall([old])).input.layers[0]!

test('a construction of today comes back itself', () => {
  const input = wall([layer('a', 100, conducting(0.5)), layer('b', 200, { kind: 'log' })])
  expect(migrateInput(input)).toEqual({
    input,
    migrated: false,
    framesConverted: false,
    materialDataUpdated: false,
  })
  // With nothing to convert the very same object is returned, not an equal copy.
  expect(migrateInput(input).input).toBe(input)
})

// The homogeneity is worked into the conductivity: 0.2 / 0.5 = 0.4. Zero is raised to 0.01, which
// gives 20, while 1.5 and a missing value count as 1.
test.each([
  [0.5, 0.4],
  [0, 20],
  [1.5, 0.2],
  [undefined, 0.2],
])('an uneven layer of homogeneity %s becomes solid with λ %s', (homogeneity, conductivityA) => {
  const old = layer('x', 100, {
    kind: 'heterogeneous',
    homogeneity,
    material: material('Кладка', { conductivityA: 0.2 }),
    secondaryFraction: 0.2,
  })
  const solid = migrated(old)
  expect(solid).toMatchObject({
    kind: 'solid',
    name: 'Кладка',
    material: { id: 'legacy-effective-x', custom: true },
  })
  expect(solid.material!.conductivityA).toBeCloseTo(conductivityA, 12)
  // A conductivity that the old material lacked is not made up.
  expect(solid.material!.conductivityB).toBeUndefined()
  expect(solid).not.toHaveProperty('secondaryFraction')
  // The input must not be changed by the conversion.
  expect(old.material!.conductivityA).toBe(0.2)
})

// Half the thickness goes to the cross members, but no more than 50 mm for a layer of 200 mm. At 1
// mm the depth is 1 and not 0.5.
test.each([
  [30, 15],
  [200, 50],
  [1, 1],
])('a cross frame of %s mm without a make-up gets cross members %s mm deep', (thicknessMm, memberDepthMm) => {
  const result = migrated(layer('x', thicknessMm, { kind: 'cross-frame', material: conducting(0.045) }))
  expect(result.secondaryMaterial).toEqual(findCatalogueMaterial('wood-pine'))
  expect(result.execution).toMatchObject({ studWidthMm: 60, studStepMm: 600, cross: { memberDepthMm } })
})

// For units of 250 by 65 mm, joints of 5.63 mm give 16250 / (255.63 × 70.63) = 0.9 of unit and so
// 0.1 of mortar. Joints of 420 mm correspond to a share of only about 0.95, so 0.99 is not
// followed all the way. The third column is the number of decimals compared.
test.each([
  [0.1, 5.63, 2],
  [0.99, 420, 0],
  [0, 0, 9],
])('masonry with a mortar share of %s gets joints of %s mm', (secondaryFraction, joint, digits) => {
  const result = migrated(layer('x', 300, { kind: 'masonry', material: material('Блок'), secondaryFraction }))
  const { unitWidthMm, horizontalJointMm, verticalJointMm } = result.execution as MasonryExecution
  expect(unitWidthMm).toBe(250)
  expect(horizontalJointMm).toBeCloseTo(joint, digits)
  expect(verticalJointMm).toBe(horizontalJointMm)
})

test.each(['frame', 'masonry'] as const)('a converted %s keeps its calculated properties', kind => {
  const old = layer('x', 200, {
    kind,
    material: conducting(0.2, { densityKgM3: 600, vaporPermeability: 0.2 }),
    secondaryMaterial: conducting(0.7, { densityKgM3: 1800 }),
    secondaryFraction: 0.17,
  })
  // The old layer is calculated from its secondary fraction and the new one from its geometry, so
  // this ties the two ways together. Here the mixed conductivity is 0.2 × 0.83 + 0.7 × 0.17 =
  // 0.285, which gives a resistance of about 0.70.
  const result = executionProperties(migrated(old), 'B')!
  expect(result.thermalResistance).toBeCloseTo(0.2 / layerConductivity(old, 'B')!, 9)
  expect(result.massPerAreaKgM2).toBeCloseTo(layerMassPerArea(old)!, 9)
  expect(result.vaporResistance).toBeCloseTo(layerVaporResistance(old)!, 9)
})

// The smallest share, 1/600, is that of 1 mm of metal in a step of 600 mm; undefined stands for a
// record without a share.
test.each([1 / 600, 0.01, 0.05, 0.1, undefined])(
  'an older frame with a steel share of %s is as warm as its editor shows it',
  secondaryFraction => {
    const old = layer('x', 150, {
      kind: 'frame',
      material: findCatalogueMaterial('mineral-wool-40'),
      secondaryMaterial: findCatalogueMaterial('sp50-m-245'),
      secondaryFraction,
    })
    const { input, framesConverted } = migrateInput(wall([old]))
    expect(framesConverted).toBe(true)
    // Steel studs of sheet 1 mm thick are the thinnest that the editor starts from.
    expect(calculateEnvelope(input).thermalResistance).toBeLessThan(1.85)
    // Any message here would leave the converted layer without calculated properties.
    expect(validateExecution(input.layers[0]!)).toEqual([])
  },
)

test('a make-up of another kind is replaced', () => {
  // A masonry geometry in a frame layer has the wrong mode, and no properties could be calculated
  // from it.
  const execution = defaultMasonryGeometry(undefined)
  const result = migrated(layer('x', 150, { kind: 'frame', material: conducting(0.045), execution }))
  expect((result.execution as FrameExecution).mode).toBe('frame')
})

test('stored constructions are converted with the current one', () => {
  const old = layer('x', 100, { kind: 'heterogeneous', material: conducting(0.5) })
  // The current wall has no layers, so the migrated flag can only come from the stored
  // construction.
  const input = wall([], { constructions: { roof: { name: 'Крыша', areaM2: 12, layers: [old] } } })
  const result = migrateInput(input)
  expect(result.migrated).toBe(true)
  expect(result.input.constructions!.roof).toMatchObject({ name: 'Крыша', areaM2: 12 })
  expect(result.input.constructions!.roof!.layers[0]!.kind).toBe('solid')
  // The stored layer in the input is still the old object.
  expect(input.constructions!.roof!.layers[0]).toBe(old)
})

test('an incomplete Bonolit record is completed, but not one that the user owns', () => {
  // The id is that of a catalogue material, but conductivityB is missing. What the record does
  // hold, such as its density of 480, must survive; only the gaps are filled.
  const stored = material('Bonolit', { id: 'bonolit-d500', densityKgM3: 480, conductivityA: 0.13 })
  const catalogued = findCatalogueMaterial('bonolit-d500')!
  const result = migrateInput(wall([layer('x', 300, stored)]))
  // Filling in material data is reported by its own flag and does not count as a migration.
  expect(result).toMatchObject({ migrated: false, materialDataUpdated: true })
  expect(result.input.layers[0]!.material).toMatchObject({
    densityKgM3: 480,
    conductivityA: 0.13,
    conductivityB: catalogued.conductivityB,
    source: catalogued.source,
  })
  // A material marked as custom, or one that already has a conductivityB, is left as it is.
  for (const kept of [
    { ...stored, custom: true },
    { ...stored, conductivityB: 0.2 },
  ])
    expect(migrateInput(wall([layer('x', 300, kept)])).materialDataUpdated).toBe(false)
})

// A ceramic unit gets real starting sizes, while an unrecognised name gets NaN in all four, so no
// size is invented. toEqual treats NaN as equal to NaN.
test.each([
  ['Рядовой керамический камень', [250, 65, 12, 10]],
  ['Блок', [Number.NaN, Number.NaN, Number.NaN, Number.NaN]],
])(
  'masonry of «%s» starts from %j',
  (name, [unitWidthMm, unitHeightMm, horizontalJointMm, verticalJointMm]) => {
    expect(defaultMasonryGeometry(material(name))).toEqual({
      mode: 'masonry',
      unitWidthMm,
      unitHeightMm,
      horizontalJointMm,
      verticalJointMm,
    })
  },
)

const wool = material('Вата')
const pine = material('Сосна')
/**
 * Taken from the catalogue because its id and unchanged name are what bring out the ready brick
 * name; the row that renames it falls back to the general pattern.
 */
const brick = findCatalogueMaterial('brick-unit-ceramic-solid-2100')
const frame: FrameExecution = { mode: 'frame', studWidthMm: 50, studStepMm: 600 }
const cross = { material: pine, memberWidthMm: 50, memberDepthMm: 50, memberStepMm: 600 }

// Each row gives the fields of a layer and the name expected. Without a main material only the
// kind is named, even if the studs are known. The log's ratio is 80 / 240 = 33.3 %, written with a
// decimal comma.
test.each<[Partial<EnvelopeLayer>, string]>([
  [{ kind: 'frame', secondaryMaterial: pine }, 'Каркас'],
  [{ kind: 'frame', material: wool, secondaryMaterial: pine }, 'Вата (каркас из «Сосна»)'],
  [{ kind: 'frame', material: wool }, 'Вата (каркас)'],
  [{ kind: 'cross-frame', material: wool, execution: frame }, 'Вата (каркас; перекрёстный каркас)'],
  [
    { kind: 'cross-frame', material: wool, secondaryMaterial: pine, execution: { ...frame, cross } },
    'Вата (каркас из «Сосна»; перекрёстный каркас из «Сосна»)',
  ],
  [
    { kind: 'masonry', material: material('Блок'), secondaryMaterial: material('Клей') },
    'Блок (кладка на «Клей»)',
  ],
  [
    { kind: 'masonry', material: brick, secondaryMaterial: material('Клей') },
    'Кладка из кирпича керамического полнотелого, 2100 кг/м³ (4,10 кг/кирпич)',
  ],
  [
    {
      kind: 'masonry',
      material: { ...brick!, name: 'Кирпич, 1900 кг/м³' },
      secondaryMaterial: material('Клей'),
    },
    'Кирпич, 1900 кг/м³ (кладка на «Клей»)',
  ],
  [
    { kind: 'log', material: pine, execution: { mode: 'log', diameterMm: 240, grooveWidthMm: 80 } },
    'Сосна (коэффициент чашки 33,3 %)',
  ],
  [{ kind: 'log', material: pine }, 'Сосна (бревно)'],
  [{ kind: 'air-gap' }, 'Прослойка'],
  [{ material: wool }, 'Вата'],
])('%j is named «%s»', (values, name) => {
  // The name is spread in last, so every layer carries «Прослойка»; it may show only where there
  // is no material to build a name from, as for the air gap.
  expect(layerDisplayName(layer('x', 100, { ...values, name: 'Прослойка' }))).toBe(name)
})
