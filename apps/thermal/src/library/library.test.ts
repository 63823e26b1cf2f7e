import { calculateEnvelope, findCatalogueMaterial } from '@marlox/thermal-core'
import { describe, expect, test } from 'vitest'
import { defaultEnvelopeInput } from '../model/default-input.ts'
import { propertySourceText } from '../texts/catalogue.ts'
import { assemblyTemplates } from './assemblies.ts'
import { catalogueEntries } from './catalogue.ts'
import { type CatalogueEntry, catalogueGroups } from './entry.ts'
import { masonryTemplateEntries } from './masonry-entries.ts'
import { materialEntries, materialEntry } from './material-entry.ts'
import { genericMembraneEntries, manufacturerMembraneEntries, membranePurposeEntries } from './membranes.ts'
import { entryToLayers } from './place-entry.ts'

function counts(entries: readonly CatalogueEntry[], key: 'group' | 'quality'): Record<string, number> {
  return Object.fromEntries(
    Map.groupBy(entries, entry => entry[key])
      .entries()
      .map(([value, members]) => [value, members.length]),
  )
}

function entryOf(materialId: string): CatalogueEntry {
  return materialEntries.find(entry => entry.material!.id === materialId)!
}

function find(entries: readonly CatalogueEntry[], id: string): CatalogueEntry {
  return entries.find(entry => entry.id === id)!
}

function sourceOf(entry: CatalogueEntry, property: keyof CatalogueEntry['propertySources']): string {
  return entry.sources[entry.propertySources[property]!]!.label
}

describe('materials', () => {
  test('fall into their groups and grades', () => {
    expect(counts(materialEntries, 'group')).toEqual({
      Бетон: 72,
      Блоки: 47,
      'Насыпные утеплители': 36,
      'Прочие утеплители': 28,
      Кирпич: 23,
      'Отделочные материалы': 19,
      'Каменная вата': 10,
      Стекловата: 9,
      'OSB / Фанера / ДСП / ДВП': 8,
      'Пенопласт (EPS)': 7,
      'Растворы и штукатурки': 7,
      'Экструзия (XPS)': 5,
      Древесина: 5,
      'Мембраны и изоляция': 5,
      'Металлы и стекло': 5,
      'Шифер / ЦСП': 4,
      PIR: 4,
      'ГКЛ / ГВЛ': 3,
    })
    expect(counts(materialEntries, 'quality')).toEqual({
      complete: 226,
      'without-delta-w': 61,
      'without-moisture': 10,
    })
    const { conductivityB: _, ...lacking } = findCatalogueMaterial('osb')!
    expect(materialEntry(lacking).quality).toBe('insufficient')
  })

  test.each([
    ['sp50-m-250', 'Прочие утеплители', 50],
    ['sp50-m-055', 'Прочие утеплители', 50],
    ['sp50-m-218', 'Растворы и штукатурки', 5],
    ['sp50-m-119', 'Бетон', 100],
    ['sp50-m-192', 'Блоки', 100],
    ['porous-ceramic-250', 'Блоки', 65],
    ['sp50-m-209', 'Древесина', 20],
    ['sp50-m-221', 'Отделочные материалы', 8],
    ['sp50-m-052', 'Блоки', 50],
    ['sp50-m-087', 'Насыпные утеплители', 50],
    ['sp50-m-054', 'ГКЛ / ГВЛ', 12.5],
    ['vapor-membrane', 'Мембраны и изоляция', 0],
  ])('%s is in "%s", placed %s mm thick', (id, group, thickness) => {
    expect(entryOf(id).group).toBe(group)
    expect(entryOf(id).recommendedThicknessMm[0]).toBe(thickness)
  })

  test('name the source of every value', () => {
    const bonolit = entryOf('bonolit-d500')
    expect(bonolit.propertySources).toEqual({
      conductivityA: 3,
      conductivityB: 3,
      vaporPermeability: 0,
      allowableMoistureIncreasePct: 1,
      densityKgM3: 0,
    })
    const board = entryOf('fiber-cement-board-tectiva')
    expect(board.sources).toHaveLength(5)
    expect(sourceOf(board, 'vaporPermeability')).toContain('EPD')
    expect(sourceOf(board, 'allowableMoistureIncreasePct')).toBe(
      'Фиброцементная плита · расчётное допустимое увлажнение',
    )
    expect(board.sources[4]!.conditions).toContain('Δw = 4.8%')
    const vermiculite = entryOf('sp50-m-161')
    expect(sourceOf(vermiculite, 'vaporPermeability')).toContain('значение пользователя')
    expect(vermiculite.sources.at(-1)!.label).toContain('ГОСТ 25820-2021')
    expect(sourceOf(entryOf('sp50-m-214'), 'allowableMoistureIncreasePct')).toMatch(/^Древесина/)
    expect(entryOf('vapor-membrane')).toMatchObject({ propertySources: {}, sources: [{ date: '2024' }] })
    const dangling = materialEntries.filter(entry =>
      Object.values(entry.propertySources).some(position => !entry.sources[position]),
    )
    expect(dangling).toEqual([])
  })

  test.each([
    ['sp50-m-033', /^СП 50.13330.2024/],
    ['sp50-m-036', /^СП 50.13330.2024/],
    ['reinforced-concrete', /^СП 50.13330.2024/],
    ['aerated-d500', /^Справочные значения.*строка 192/s],
    ['osb', /^Справочные значения.*такого материала в ней нет/s],
  ])('%s has its λ and μ from %s', (id, source) => {
    const entry = entryOf(id)
    expect(entry.material!.source).toMatch(source)
    for (const property of ['conductivityA', 'conductivityB', 'vaporPermeability'] as const)
      expect(propertySourceText(entry, property)).toMatch(source)
  })

  test('are searched by trade words, each once', () => {
    expect(entryOf('osb').aliases).toEqual([
      'Листовые материалы',
      'OSB / Фанера / ДСП / ДВП',
      'листовые материалы',
      'деревянные плиты',
      'осп',
    ])
  })
})

describe('membranes', () => {
  test('generic types start from a vapour resistance', () => {
    const hydrowind = find(genericMembraneEntries, 'membrane:generic-hydrowind-am-rp005')
    expect(hydrowind.sources).toHaveLength(7)
    expect(hydrowind.propertySources).toEqual({ vaporResistance: 0, equivalentAirLayerThickness: 6 })
    expect(hydrowind.aliases).toContain('Изоспан АQ proff')
    const barrier = find(genericMembraneEntries, 'membrane:generic-vapor-b-rp12')
    expect(barrier.aliases.slice(3, 9)).toEqual(['B', 'Б', 'Изоспан B', 'Изоспан Б', 'B fix', 'Б fix'])
    expect(barrier.membrane).toMatchObject({ fixedVaporResistance: 12, equivalentAirLayerThicknessM: 8.64 })
  })

  test.each([
    ['isospan-rs', 'complete', { surfaceMassKgM2: 0.085, thicknessMm: 0.34, fixedVaporResistance: 18 }],
    [
      'isospan-aq-proff',
      'without-moisture',
      { vaporFluxGm2Day: 450, surfaceMassKgM2: 0.185, thicknessMm: 0.63 },
    ],
    ['tn-alpha-top', 'without-moisture', { equivalentAirLayerThicknessM: 0.1 }],
    ['tn-technobarrier', 'without-moisture', { surfaceMassKgM2: 4 }],
  ])('%s keeps what its maker states', (id, quality, membrane) => {
    const entry = find(manufacturerMembraneEntries, `membrane:${id}`)
    expect(entry.quality).toBe(quality)
    expect(entry.membrane).toEqual(membrane)
  })

  test('purposes are found by their products', () => {
    const reflective = find(membranePurposeEntries, 'membrane:generic-reflective')
    expect(reflective.aliases).toEqual(
      expect.arrayContaining(['Изоспан FX', 'изоспан фх', 'ТЕХНОНИКОЛЬ МАСТЕР БАРЬЕР 4.0', 'мастер барьер']),
    )
    expect(reflective.sources.map(source => source.label)).toContain('ИЗОСПАН FB · пример назначения')
  })
})

describe('templates', () => {
  test.each([
    ['timber-frame-wool', [25, 150, 12], 'complete', 9],
    ['metal-frame-wool', [150], 'without-moisture', 1],
    ['cross-frame-wool', [200], 'complete', 1],
    ['steel-wool-wall', [100], 'complete', 2],
    ['flat-roof-pir', [200, 150, 5], 'complete', 1],
    ['timber-ventilated', [12.5, 150, 12, 40], 'complete', 1],
    ['knauf-aquapanel', [12.5, 150, 40], 'without-moisture', 2],
  ])('%s', (id, recommendedThicknessMm, quality, sources) => {
    const entry = find(assemblyTemplates, `assembly:${id}`)
    expect(entry).toMatchObject({ recommendedThicknessMm, quality })
    expect(entry.sources).toHaveLength(sources)
  })

  test.each([...assemblyTemplates, ...masonryTemplateEntries])(
    '$name gets the moisture result that it promises',
    entry => {
      const input = { ...defaultEnvelopeInput(), layers: entryToLayers(entry, () => crypto.randomUUID()) }
      const { annualMoistureAssessment, moistureCapacityAssessment } = calculateEnvelope(input)
      const isComplete = ![annualMoistureAssessment, moistureCapacityAssessment].includes('insufficient-data')
      expect(entry.quality).toBe(isComplete ? 'complete' : 'without-moisture')
    },
  )

  test('frames bring their studs', () => {
    const [steel] = find(assemblyTemplates, 'assembly:metal-frame-wool').layers!
    expect(steel).toMatchObject({
      secondaryFraction: 1 / 600,
      execution: { studWidthMm: 1, studStepMm: 600, profileFlangeWidthMm: 45 },
    })
    const [crossed] = find(assemblyTemplates, 'assembly:cross-frame-wool').layers!
    expect(crossed).toMatchObject({
      secondaryFraction: 50 / 600,
      execution: { cross: { material: { id: 'wood-pine' }, memberDepthMm: 50, memberStepMm: 600 } },
    })
  })

  test('masonry names its block, joints and sources', () => {
    const clay = find(masonryTemplateEntries, 'assembly:expanded-clay-masonry-800')
    expect(clay.sources[1]!.conditions).toContain('приложение М, таблица М.1, строка 119.')
    const aerated = find(masonryTemplateEntries, 'assembly:autoclaved-masonry-500')
    expect(aerated.description).toMatch(
      /^Камень 600 × 250 мм\. Цементно-песчаный раствор: горизонтальный шов 2 мм, вертикальный 2 мм\. Газобетон/,
    )
    expect(masonryTemplateEntries.filter(entry => entry.quality !== 'complete')).toEqual([])
  })
})

test('the picker offers 280 entries in all 22 groups', () => {
  expect(new Set(catalogueEntries.map(entry => entry.id)).size).toBe(280)
  const groups = counts(catalogueEntries, 'group')
  expect(catalogueGroups.map(group => groups[group])).toEqual([
    73, 25, 9, 5, 5, 2, 8, 10, 9, 7, 2, 3, 36, 28, 11, 2, 8, 2, 4, 5, 7, 19,
  ])
})
