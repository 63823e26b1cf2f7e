/*
 * Turns four kinds of membrane data into catalogue entries of one shape: generic types, reference
 * roll materials, manufacturer products and purposes. In each entry, the property sources hold
 * positions in that entry's own list of sources, so the order of the list and these numbers must
 * change together. A known vapour resistance is stored as a fixed value for the whole layer, which
 * is why a thickness of 0 is valid here. The entry and its material have separate ids, prefixed
 * 'membrane:' and 'membrane-'.
 */
import { sdFromResistance } from '@marlox/thermal-core'
import type { CatalogueEntry, PropertySources, SourceReference } from './entry.ts'
import { linkTo } from './links.ts'
import { type ManufacturerMembrane, manufacturerMembranes } from './membrane-products.ts'
import { MEMBRANE_PURPOSES } from './membrane-purposes.ts'
import { genericMembraneTypes, MEMBRANE_CONVERSION_SOURCE } from './membrane-types.ts'

/**
 * Used both as the group of the entry and as the category of its material, which keeps the two
 * equal.
 */
const GROUP = 'Мембраны и изоляция'

/**
 * The pairs mix letters of similar look with letters of similar sound, so both C and S lead to the
 * same Cyrillic letter. The mapping cannot be reversed.
 */
const CYRILLIC_LETTERS: Readonly<Record<string, string>> = {
  A: 'А',
  B: 'Б',
  C: 'С',
  D: 'Д',
  M: 'М',
  R: 'Р',
  S: 'С',
  F: 'Ф',
  X: 'Х',
}

/**
 * The letters in the pattern must be exactly the keys of the table: a letter without a pair would
 * put the word 'undefined' into the alias. Lower-case letters, digits and spaces pass through, so
 * in 'AS 130' only the two letters change.
 */
function inCyrillic(code: string): string {
  return code.replace(/[ABCDMRSFX]/g, letter => CYRILLIC_LETTERS[letter]!)
}

/**
 * Replaces just the first point, which is enough for a number: 0.33 becomes '0,33', and a whole
 * number stays as it is.
 */
function decimalComma(value: number): string {
  return String(value).replace('.', ',')
}

/**
 * A source without an address still ends in a full stop. With an address there is none at the end,
 * so that it does not run into the link.
 */
function sourceText({ label, url }: SourceReference): string {
  return url ? `${label}. ${url}` : `${label}.`
}

/**
 * The conversion source is appended last, so its position equals the number of the type's own
 * sources. Type A has two, at 0 and 1, which puts the conversion at 2; the AM group has six, which
 * puts it at 6. Each code yields four aliases, in Latin and Cyrillic letters, with and without the
 * product name.
 */
export const genericMembraneEntries: readonly CatalogueEntry[] = genericMembraneTypes.map(type => ({
  id: `membrane:generic-${type.id}`,
  type: 'material',
  name: type.name,
  group: GROUP,
  aliases: [
    'мембрана',
    'плёнка',
    'изоляция',
    ...type.types.flatMap(code => [code, inCyrillic(code), `Изоспан ${code}`, `Изоспан ${inCyrillic(code)}`]),
  ],
  description: `${type.description} ${type.note} Значение можно изменить нажатием Rп в строке слоя.`,
  applications: type.applications,
  recommendedThicknessMm: [0],
  sources: [...type.sources, MEMBRANE_CONVERSION_SOURCE],
  propertySources: { vaporResistance: 0, equivalentAirLayerThickness: type.sources.length },
  quality: 'complete',
  membrane: {
    thicknessMm: 0,
    fixedVaporResistance: type.resistance,
    equivalentAirLayerThicknessM: sdFromResistance(type.resistance),
    family: type.family,
    relatedTypes: type.types,
    resistanceNote: type.note,
  },
  material: {
    id: `membrane-generic-${type.id}`,
    name: type.name,
    category: GROUP,
    source: `${type.note} Источник: ${sourceText(type.sources[0]!)}`,
  },
}))

/** Roll materials of SP 50, table Ж.1: resistance of one layer, m²·h·Pa/mg, of the reference thickness, mm. */
const ROLL_MATERIALS = [
  { id: 'glassine', name: 'Пергамин кровельный', resistance: 0.33, referenceThickness: 0.4 },
  { id: 'roofing-felt', name: 'Рубероид', resistance: 1.1, referenceThickness: 1.5 },
  { id: 'tar-paper', name: 'Толь кровельный', resistance: 0.4, referenceThickness: 1.9 },
]

/**
 * The reference thickness appears only in the texts. The layer itself gets 0 mm and the resistance
 * of one sheet, so roofing felt counts as 1.1 whatever its thickness, and a second sheet has to be
 * a second layer. The sources are always the standard and then the conversion, hence the fixed
 * positions 0 and 1.
 */
export const rollMaterialEntries: readonly CatalogueEntry[] = ROLL_MATERIALS.map(
  ({ id, name, resistance, referenceThickness }) => {
    // Formatted once for the description and the source conditions, so that both show the same
    // figure, such as '0,4'.
    const thickness = decimalComma(referenceThickness)
    // Serves as the label of the first source and as the source text of the material.
    const label = 'СП 50.13330.2024 · таблица Ж.1'
    return {
      id: `membrane:reference-${id}`,
      type: 'material',
      name,
      group: GROUP,
      aliases: ['рулонная изоляция', 'гидроизоляция'],
      description: `Один слой: Rп = ${decimalComma(resistance)} м²·ч·Па/мг по СП 50.13330.2024, таблица Ж.1, для справочной толщины ${thickness} мм. Для другого изделия уточните Rп. Каждый дополнительный слой добавляется отдельно.`,
      applications: ['Ограждающие конструкции'],
      recommendedThicknessMm: [0],
      sources: [
        {
          label,
          ...linkTo('sp-50-published'),
          date: '2024',
          kind: 'normative',
          conditions: `Сопротивление одного слоя справочной толщины ${thickness} мм.`,
        },
        MEMBRANE_CONVERSION_SOURCE,
      ],
      propertySources: { vaporResistance: 0, equivalentAirLayerThickness: 1 },
      quality: 'complete',
      membrane: {
        thicknessMm: 0,
        fixedVaporResistance: resistance,
        equivalentAirLayerThicknessM: sdFromResistance(resistance),
        family: 'Рулонная изоляция',
      },
      material: { id: `membrane-reference-${id}`, name, category: GROUP, source: label },
    }
  },
)

/** The given fields of a record that it has a value for. */
function present<Fields extends object, Key extends keyof Fields>(
  record: Fields,
  keys: readonly Key[],
): Pick<Fields, Key> {
  // Only undefined is dropped, so a value of 0 is kept. A dropped field is absent as a key, which
  // matters where the result is spread into a material. The cast is needed because
  // Object.fromEntries loses the key names.
  return Object.fromEntries(
    keys.filter(key => record[key] !== undefined).map(key => [key, record[key]]),
  ) as Pick<Fields, Key>
}

/**
 * Pairs the field of a product record with the name under which its source is recorded. Most pairs
 * differ, for example fixedVaporResistance and vaporResistance. The constant assertion keeps the
 * literal names, so the compiler can check both sides.
 */
const SOURCED_VALUES = [
  ['vaporPermeability', 'vaporPermeability'],
  ['fixedVaporResistance', 'vaporResistance'],
  ['equivalentAirLayerThicknessM', 'equivalentAirLayerThickness'],
  ['vaporFluxGm2Day', 'vaporFlux'],
  ['surfaceMassKgM2', 'surfaceMassKgM2'],
] as const

/**
 * Only a fixed vapour resistance makes the entry 'complete'; a product that states just a vapour
 * flux or a permeability stays 'without-moisture'. The permeability goes to the material alone,
 * while the surface mass goes to both the membrane and the material. An unknown thickness is
 * recommended as 0 but left out of the membrane data.
 */
function membraneEntry(record: ManufacturerMembrane): CatalogueEntry {
  const label = `${record.name} · официальная карточка производителя`
  // Starts empty, so a property that the product does not state ends up with no source.
  const propertySources: PropertySources = {}
  // The 0 is a position, not a quantity: the product card is the entry's single source, so every
  // stated value points to it.
  for (const [value, property] of SOURCED_VALUES)
    if (record[value] !== undefined) propertySources[property] = 0
  return {
    id: `membrane:${record.id}`,
    type: 'material',
    name: record.name,
    group: GROUP,
    aliases: [...record.aliases, 'мембрана', 'изоляция'],
    description: record.description,
    applications: record.applications,
    recommendedThicknessMm: [record.thicknessMm ?? 0],
    sources: [
      {
        label,
        ...linkTo(record.id),
        date: 'дата доступа 07.09.2026',
        kind: 'manufacturer',
        conditions: record.conditions,
      },
    ],
    propertySources,
    quality: record.fixedVaporResistance === undefined ? 'without-moisture' : 'complete',
    membrane: present(record, [
      'fixedVaporResistance',
      'equivalentAirLayerThicknessM',
      'vaporFluxGm2Day',
      'surfaceMassKgM2',
      'thicknessMm',
    ]),
    material: {
      id: `membrane-${record.id}`,
      name: record.name,
      category: GROUP,
      source: label,
      ...present(record, ['vaporPermeability', 'surfaceMassKgM2']),
    },
  }
}

/** Not offered by the picker; a layer may still have come from one. */
export const manufacturerMembraneEntries: readonly CatalogueEntry[] = manufacturerMembranes.map(membraneEntry)

/** Not offered by the picker; a layer may still have come from one. */
export const membranePurposeEntries: readonly CatalogueEntry[] = MEMBRANE_PURPOSES.map(purpose => ({
  id: `membrane:generic-${purpose.id}`,
  type: 'material',
  name: purpose.name,
  group: GROUP,
  aliases: [
    'мембрана',
    'плёнка',
    'изоляция',
    ...purpose.codes,
    ...manufacturerMembranes
      .filter(product => purpose.products.includes(product.id))
      .flatMap(product => [product.name, ...product.aliases]),
  ],
  description: `${purpose.description} Буквенные обозначения — ориентир по назначению, а не общий стандарт свойств. Rп или Sd задаётся по паспорту выбранной мембраны.`,
  applications: purpose.applications,
  recommendedThicknessMm: [0],
  sources: purpose.representatives.map(id => ({
    label: `${id.replace('isospan-', 'Изоспан ').toUpperCase()} · пример назначения`,
    ...linkTo(id),
    kind: 'manufacturer',
    conditions: 'Источник описания назначения. Числовые свойства не распространяются на всю группу.',
  })),
  propertySources: {},
  quality: 'without-moisture',
  membrane: { thicknessMm: 0 },
  material: {
    id: `membrane-generic-${purpose.id}`,
    name: purpose.name,
    category: GROUP,
    source: 'Обобщённое назначение. Rп или Sd — по паспорту выбранного изделия.',
  },
}))
