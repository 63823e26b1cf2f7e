/*
 * Turns catalogue entries into the Russian wording shown about them: how complete their data are,
 * where a value comes from, and under which band and family they are listed. The quality grade is
 * read from the entry and not worked out here; special entries and membranes branch off to wording
 * of their own before the general table is consulted. The functions only read the entry they are
 * given and keep no state between calls.
 */
import {
  type CatalogueEntry,
  catalogueGroupBands,
  type DataQuality,
  type SourcedProperty,
  type SourceReference,
} from '../library/entry.ts'

interface QualityText {
  label: string
  detail: string
}

/**
 * The Record type makes the compiler demand a text for a grade that is added to DataQuality.
 */
const catalogueQualityLabels: Readonly<Record<DataQuality, QualityText>> = {
  complete: {
    label: 'Полный расчёт',
    detail: 'Есть λA, λБ, паропроницаемость и допустимый прирост влажности.',
  },
  'without-delta-w': {
    label: 'Без проверки Δw',
    detail:
      'Температура и влажностный профиль рассчитываются, но для этого класса нет значения в таблице 11 СП 50.',
  },
  'without-moisture': {
    label: 'Без расчёта влажности',
    detail: 'Тепловой расчёт доступен, но для влажностного профиля не хватает μ.',
  },
  insufficient: {
    label: 'Недостаточно данных',
    detail:
      'Для условий A/Б нет полного набора теплопроводности. Значения можно заполнить вручную после выбора.',
  },
}

/**
 * Membranes have two wordings only, because their moisture data come down to whether the vapour
 * resistance is known.
 */
const MEMBRANE_QUALITY_LABELS = {
  complete: {
    label: 'Влажность учтена',
    detail: 'Паровое сопротивление учтено. Влагонакопление проверяется по соседним массивным материалам.',
  },
  other: {
    label: 'Без расчёта влажности',
    detail: 'После добавления нажмите Rп в строке слоя и введите Rп или Sd из паспорта мембраны.',
  },
} as const

export function isMembraneEntry(entry: CatalogueEntry): boolean {
  return entry.type === 'material' && entry.membrane !== undefined
}

/** What the data of an entry allow to calculate. */
export function entryQualityLabel(entry: CatalogueEntry): QualityText {
  // The grade is not looked at here. A kind other than 'air-gap', or no special data, gives the
  // outer boundary.
  if (entry.type === 'special') {
    return {
      label: entry.special?.kind === 'air-gap' ? 'Воздушная прослойка' : 'Наружная граница',
      detail:
        'Воздух не является влагоёмким материалом. Допустимый прирост влажности Δw для него не задаётся.',
    }
  }
  // Has to come before the general table, whose texts speak of μ and Δw. A membrane graded
  // 'without-delta-w' thus reads 'Без расчёта влажности', not 'Без проверки Δw'.
  if (isMembraneEntry(entry))
    return MEMBRANE_QUALITY_LABELS[entry.quality === 'complete' ? 'complete' : 'other']
  return catalogueQualityLabels[entry.quality]
}

export const sourceKindLabels: Readonly<Record<SourceReference['kind'], string>> = {
  normative: 'Нормативное значение',
  reference: 'Справочное значение',
  manufacturer: 'Данные производителя',
  calculated: 'Расчётное значение',
  user: 'Значение пользователя',
}

/** Where the entry has a property's value from. */
export function propertySourceText(entry: CatalogueEntry, property: SourcedProperty): string {
  // A property without a source index falls back to -1, where an array has no element, so the next
  // line answers. With ?? the index 0 still means the first source.
  const source = entry.sources[entry.propertySources[property] ?? -1]
  if (!source) return 'Источник для этого свойства не указан'
  return (
    source.label +
    (source.date ? ` · ${source.date}` : '') +
    (source.conditions ? `\n${source.conditions}` : '')
  )
}

/** Titles of the bands in which the groups stand, in order. */
export const catalogueBands = [
  'Конструкционные материалы',
  'Утеплители',
  'Изоляционные материалы',
  'Листовые материалы',
  'Отделочные материалы',
] as const

export function catalogueBandIndex(group: CatalogueEntry['group']): number {
  // The position also picks the title in catalogueBands, so both lists must keep the same order. A
  // group in no band gives -1.
  return catalogueGroupBands.findIndex(band => (band as readonly string[]).includes(group))
}

/** The heading under which the catalogue lists an entry within its group. */
export function entryFamily(entry: CatalogueEntry): string | undefined {
  // Here the entry's own family is passed over: a material of this group without membrane data
  // goes under bitumens and mastics.
  if (entry.type === 'material' && entry.group === 'Мембраны и изоляция') {
    return entry.membrane ? entry.membrane.family : 'Битумы и мастики'
  }
  return entry.family
}

/** The calculation says what it lacks without these; every other value of a material is needed for any result. */
export const OPTIONAL_PROPERTIES: ReadonlySet<string> = new Set([
  'vaporPermeability',
  'allowableMoistureIncreasePct',
])

/** The values of a user's own material, in the order of its form. */
export const catalogueProperties = [
  { property: 'conductivityA', label: 'λА, Вт/(м·К)' },
  { property: 'conductivityB', label: 'λБ, Вт/(м·К)' },
  { property: 'densityKgM3', label: 'Плотность, кг/м³' },
  { property: 'vaporPermeability', label: 'Паропроницаемость μ, мг/(м·ч·Па)' },
  { property: 'allowableMoistureIncreasePct', label: 'Допустимый прирост влажности Δw, %' },
] as const
