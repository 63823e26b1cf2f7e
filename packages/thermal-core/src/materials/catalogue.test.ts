import { describe, expect, test } from 'vitest'
import { findCatalogueMaterial, materialCatalogue } from './catalogue.ts'
import { brickMasonryTemplates, masonryTemplates, porousCeramicMaterials } from './masonry.ts'
import { sp50TableM1 } from './sp50-table-m1.ts'

const userValue = (pct: number) =>
  `. Δw = ${pct}% — расчётное значение по указанию пользователя от 09.10.2026.`

const rows = (...ranges: [number, number][]) =>
  ranges.flatMap(([from, to]) =>
    Array.from({ length: to - from + 1 }, (_, index) => `sp50-m-${String(from + index).padStart(3, '0')}`),
  )

describe('table M.1', () => {
  test.each([
    [1, 'Плиты из пенополистирола, 25 - 35 кг/м³', 30, 1.34, 0.04, 0.049, 0.34, 0.38, 0.05],
    [5, 'Плиты из пенополистирола, До 10 кг/м³', 10, 1.34, 0.058, 0.072, 0.22, 0.24, 0.05],
    [6, 'Плиты из пенополистирола фасадные, 16 - 18,5 кг/м³', 17.25, 1.34, 0.039, 0.048, 0.26, 0.29, 0.05],
    [161, 'Вермикулитобетон, 800 кг/м³', 800, 0.84, 0.23, 0.26, 3.97, 4.58, undefined],
    [192, 'Ячеистые бетоны автоклавного твердения, 500 кг/м³', 500, 0.84, 0.152, 0.162, 2.19, 2.28, 0.11],
    [245, 'Сталь стержневая арматурная, 7850 кг/м³', 7850, 0.482, 58, 58, 126.5, 126.5, 0],
    [254, 'Плиты из пеностекла, 161 - 200 кг/м³', 180.5, 0.84, 0.061, 0.061, 0.88, 0.88, 0.004],
  ])('row %i', (row, name, density, c, a, b, sA, sB, permeability) => {
    const record = sp50TableM1[row - 1]!
    expect(record).toMatchObject({
      id: `sp50-m-${String(row).padStart(3, '0')}`,
      name,
      source: `СП 50.13330.2024, приложение М, таблица М.1, строка ${row}`,
      densityKgM3: density,
      heatCapacityKjKgC: c,
      conductivityA: a,
      conductivityB: b,
      heatAbsorptionA: sA,
      heatAbsorptionB: sB,
    })
    expect(record.vaporPermeability).toBe(permeability)
  })

  test('is whole and in order', () => {
    expect(sp50TableM1.map(record => record.id)).toEqual(rows([1, 254]))
    expect(sp50TableM1.filter(record => record.conductivityA === record.conductivityB)).toHaveLength(22)
    for (const record of sp50TableM1) {
      expect(record.conductivityA).toBeLessThanOrEqual(record.conductivityB!)
      expect(record.heatAbsorptionA).toBeLessThanOrEqual(record.heatAbsorptionB!)
    }
  })
})

describe('catalogue', () => {
  test('holds 297 distinct materials, 229 of them with Δw', () => {
    expect(new Set(materialCatalogue.map(material => material.id)).size).toBe(297)
    const without = materialCatalogue.filter(material => material.allowableMoistureIncreasePct === undefined)
    expect(without.map(material => material.id)).toEqual([
      'vapor-membrane',
      ...rows([17, 22], [38, 42], [46, 52], [55, 63], [92, 99], [201, 203], [219, 232], [235, 249]),
    ])
  })

  test.each([
    ['sp50-m-012', 'Плиты из пенополиизоцианурата (PIR), 30 - 45 кг/м³', 1.5, userValue(1.5)],
    ['wood-pine', 'Сосна поперёк волокон', 8, userValue(8)],
    ['sp50-m-053', '(ГКЛ) Гипсовые строительные листы, 1050 кг/м³', 0.3, userValue(0.3)],
    ['sp50-m-233', 'Листы хризотилцементные плоские, 1800 кг/м³ (шифер)', 2.2, userValue(2.2)],
    [
      'sp50-m-161',
      'Вермикулитобетон, 800 кг/м³',
      5,
      'строка 161. μ = 0,13 мг/(м·ч·Па) — значение по указанию пользователя от 09.10.2026.',
    ],
    ['tn-logicpir-cx', 'LOGICPIR СХ/СХ', 1.5, userValue(1.5)],
    [
      'sawdust-concrete-300',
      'Опилкобетон, 300 кг/м³',
      7.5,
      'действующего СП 50. ОСН-АПК 2.10.22.001-04. Δw = 7.5% — расчётное значение по указанию пользователя от 10.10.2026 по аналогии с цементным арболитом и фибролитом (СП 50.13330.2024, таблица 11), не прямой норматив для опилкобетона.',
    ],
    ['sp50-m-141', 'Бетон на шлакопемзовом щебне, 1400 кг/м³', 5, 'строка 141'],
  ])('%s is named, classed and sourced', (id, name, deltaW, sourceEnd) => {
    const material = findCatalogueMaterial(id)!
    expect(material).toMatchObject({ name, allowableMoistureIncreasePct: deltaW })
    expect(material.source.endsWith(sourceEnd)).toBe(true)
  })

  test('corrects single values', () => {
    expect(findCatalogueMaterial('sp50-m-161')?.vaporPermeability).toBe(0.13)
    expect(findCatalogueMaterial('sp50-m-054')?.category).toBe('Листовые материалы')
    expect(findCatalogueMaterial('brick')).toBeUndefined()
  })
})

describe('masonry', () => {
  test('porous blocks take λ from their masonry tests', () => {
    const pairs = porousCeramicMaterials.map(({ conductivityA, conductivityB }) =>
      [conductivityA!, conductivityB!].map(value => Number(value.toPrecision(5))),
    )
    expect(pairs).toEqual([
      [0.21321, 0.22164],
      [0.13726, 0.14148],
      [0.10708, 0.10708],
      [0.14148, 0.1457],
    ])
  })

  test('brick names carry the mass of a brick with halves rounded up', () => {
    const masses = brickMasonryTemplates.map(template => /\((.+) кг\/кирпич\)/.exec(template.name)?.[1])
    expect(masses).toEqual(['4,10', '3,22', '3,66', '3,32', '2,83', '2,63', '2,34', '2,24', '2,24'])
    expect(findCatalogueMaterial('brick-unit-ceramic-solid-2100')?.name).toBe(
      'Кирпич керамический полнотелый, 2100 кг/м³ (4,10 кг/кирпич)',
    )
  })

  test('every template has its unit in the catalogue', () => {
    const templates = [...masonryTemplates, ...brickMasonryTemplates]
    expect(templates).toHaveLength(34)
    expect(templates.filter(template => !findCatalogueMaterial(template.materialId))).toEqual([])
  })
})
