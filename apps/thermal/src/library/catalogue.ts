import { assemblyTemplates } from './assemblies.ts'
import type { CatalogueEntry } from './entry.ts'
import { brickTemplateEntries, masonryTemplateEntries } from './masonry-entries.ts'
import { isVaporMembrane, materialEntries } from './material-entry.ts'
import { genericMembraneEntries, rollMaterialEntries } from './membranes.ts'
import { SP50_SOURCE } from './sources.ts'

export const specialEntries: readonly CatalogueEntry[] = [
  {
    id: 'special:air-gap',
    type: 'special',
    name: 'Замкнутая воздушная прослойка',
    group: 'Воздушные прослойки',
    aliases: ['воздух', 'зазор', 'прослойка'],
    description:
      'Тепловое сопротивление по таблице Г.1 СП 50: зависит от толщины, направления теплового потока и температуры воздуха в прослойке. Сопротивление пару Rп = 0.',
    applications: ['Стены', 'Кровли', 'Перекрытия'],
    recommendedThicknessMm: [20, 40, 60],
    sources: [
      {
        ...SP50_SOURCE,
        label: 'СП 50.13330.2024 · таблица Г.1, п. 8.7',
        conditions:
          'Замкнутая прослойка без отражающей фольги, 10–300 мм; Rп = 0 независимо от толщины. Δw для воздуха не задаётся.',
      },
    ],
    propertySources: { thermalResistance: 0, vaporResistance: 0 },
    quality: 'complete',
    special: { kind: 'air-gap' },
  },
  {
    id: 'special:ventilated-gap',
    type: 'special',
    name: 'Вентилируемая воздушная прослойка',
    group: 'Воздушные прослойки',
    aliases: ['вентзазор', 'вент фасад', 'воздух', 'прослойка'],
    description:
      'Наружный воздух с температурой и влажностью из условий расчёта. Слои за прослойкой исключаются из теплового и влажностного расчёта; их масса сохраняется.',
    applications: ['Вентилируемые фасады', 'Кровли'],
    recommendedThicknessMm: [40, 50, 60],
    sources: [
      {
        ...SP50_SOURCE,
        label: 'СП 50.13330.2024 · таблица 6, приложение Г',
        conditions:
          'Наружная граница одномерного расчёта. Для стены с наружной вентилируемой прослойкой αн = 12 Вт/(м²·К).',
      },
    ],
    propertySources: { thermalResistance: 0 },
    quality: 'complete',
    special: { kind: 'ventilated-gap', thermalResistance: 0 },
  },
]

/** Blocks and bricks are offered as masonry with its joints, by the templates alone. */
function isMasonryGroup({ group }: CatalogueEntry): boolean {
  return group === 'Блоки' || group === 'Кирпич'
}

function isOfferedMaterial({ group, material }: CatalogueEntry): boolean {
  if (!material || isVaporMembrane(material)) return false
  if (group === 'Экструзия (XPS)') return material.id === 'sp50-m-007' || material.id === 'sp50-m-008'
  return material.id !== 'gypsum-board' && material.id !== 'tn-logicpir-cx'
}

/** What the picker offers, in its order. */
export const catalogueEntries: readonly CatalogueEntry[] = [
  ...genericMembraneEntries,
  ...rollMaterialEntries,
  ...materialEntries.filter(entry => isOfferedMaterial(entry) && !isMasonryGroup(entry)),
  ...specialEntries,
  ...assemblyTemplates.filter(entry => !isMasonryGroup(entry)),
  ...masonryTemplateEntries,
  ...brickTemplateEntries,
]
