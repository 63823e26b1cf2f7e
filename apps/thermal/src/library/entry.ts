import type { LayerExecution, LayerKind, ThermalMaterial } from '@marlox/thermal-core'

/** Where a value comes from. */
export type SourceReference = {
  label: string
  url?: string
  /** As the reader should see it: a year, a day, the day a page was read. */
  date?: string
  kind: 'normative' | 'reference' | 'manufacturer' | 'calculated' | 'user'
  conditions?: string
}

/**
 * How far the data of an entry carry a calculation: `without-moisture` lacks the vapour permeability,
 * `without-delta-w` the allowable moisture increase, `insufficient` a conductivity.
 */
export type DataQuality = 'complete' | 'without-delta-w' | 'without-moisture' | 'insufficient'

/** Properties whose source an entry can name. */
export type SourcedProperty =
  | 'conductivityA'
  | 'conductivityB'
  | 'densityKgM3'
  | 'vaporPermeability'
  | 'allowableMoistureIncreasePct'
  | 'vaporResistance'
  | 'equivalentAirLayerThickness'
  | 'vaporFlux'
  | 'surfaceMassKgM2'
  | 'thermalResistance'
  | 'composition'

/** Position in the entry's list of sources. */
export type PropertySources = Partial<Record<SourcedProperty, number>>

type EntryMembrane = {
  thicknessMm?: number
  /** m²·h·Pa/mg */
  fixedVaporResistance?: number
  /** Sd, m */
  equivalentAirLayerThicknessM?: number
  vaporFluxGm2Day?: number
  surfaceMassKgM2?: number
  family?: string
  relatedTypes?: readonly string[]
  resistanceNote?: string
}

/** One layer of a ready-made construction; layers run from the inside out. */
export type TemplateLayer = {
  name: string
  kind: LayerKind
  thicknessMm: number
  materialId?: string
  secondaryMaterialId?: string
  secondaryFraction?: number
  execution?: LayerExecution
  homogeneity?: number
  fixedThermalResistance?: number
  fixedVaporResistance?: number
  surfaceMassKgM2?: number
}

/** What the user picks from the catalogue. */
export type CatalogueEntry = {
  id: string
  type: 'material' | 'assembly' | 'special'
  name: string
  group: CatalogueGroup | typeof OWN_GROUP
  /** Further search words. */
  aliases: readonly string[]
  description: string
  applications: readonly string[]
  /** A placed layer takes the first. */
  recommendedThicknessMm: readonly number[]
  sources: readonly SourceReference[]
  propertySources: PropertySources
  quality: DataQuality
  family?: string
  material?: ThermalMaterial
  membrane?: EntryMembrane
  layers?: readonly TemplateLayer[]
  special?: { kind: 'air-gap' | 'ventilated-gap'; thermalResistance?: number }
}

/** Groups of the picker in their order, band by band. */
export const catalogueGroupBands = [
  ['Бетон', 'Блоки', 'Кирпич', 'Древесина', 'Каркасные стены', 'Кровли', 'Сэндвич-панели и SIP'],
  [
    'Каменная вата',
    'Стекловата',
    'Пенопласт (EPS)',
    'Экструзия (XPS)',
    'PIR',
    'Насыпные утеплители',
    'Прочие утеплители',
  ],
  ['Мембраны и изоляция', 'Воздушные прослойки'],
  ['OSB / Фанера / ДСП / ДВП', 'ГКЛ / ГВЛ', 'Шифер / ЦСП', 'Металлы и стекло'],
  ['Растворы и штукатурки', 'Отделочные материалы'],
] as const

export type CatalogueGroup = (typeof catalogueGroupBands)[number][number]

export const catalogueGroups: readonly CatalogueGroup[] = catalogueGroupBands.flat()

/** The group of the materials that the user made. The library holds none. */
export const OWN_GROUP = 'Пользовательские'
