/*
 * Turns catalogue materials into library entries. materialEntry takes one material through
 * grouping, thicknesses, search words, provenance and quality, and the list at the end does this
 * for the whole catalogue when the module loads. Provenance pairs a list of source records with
 * numeric positions in that list, so the order of the records and the positions must change
 * together. A membrane loses its Δw before any of these steps see it.
 */
import {
  brickMasonryTemplates,
  isPositiveNumber,
  materialCatalogue,
  type ThermalMaterial,
} from '@marlox/thermal-core'
import type { CatalogueEntry, DataQuality } from './entry.ts'
import { libraryGroup, recommendedThicknesses, searchAliases } from './material-group.ts'
import { manufacturerSources, materialSources, propertySourceIndices } from './material-sources.ts'
import { brickTemplateSources, porousCeramicSources } from './sources.ts'

/** Films that the norm's table lists among the materials; a layer of them is a membrane. */
export function isVaporMembrane({ id }: ThermalMaterial): boolean {
  return id === 'vapor-membrane' || id === 'sp50-m-239'
}

/** How far a material's own values carry a calculation. */
export function dataQuality(material: ThermalMaterial): DataQuality {
  const { conductivityA, conductivityB, vaporPermeability, allowableMoistureIncreasePct } = material
  const hasMoisture = isPositiveNumber(vaporPermeability)
  // The membrane test comes before the conductivity test, so a film without λ still counts as
  // 'complete' once its permeability passes.
  if (isVaporMembrane(material)) return hasMoisture ? 'complete' : 'without-moisture'
  // One missing value is enough: with λA = 0.04 and no λB the result is 'insufficient', whatever
  // the moisture data.
  if (!Number.isFinite(conductivityA) || !Number.isFinite(conductivityB)) return 'insufficient'
  if (!hasMoisture) return 'without-moisture'
  // Zero is finite, so a Δw of 0 counts as given.
  return Number.isFinite(allowableMoistureIncreasePct) ? 'complete' : 'without-delta-w'
}

const DESCRIPTIONS: Readonly<Record<string, string>> = {
  'lightweight-insulating-plaster':
    'Лёгкая теплоизоляционная штукатурка: λ = 0,058–0,065 Вт/(м·°С), μ = 0,20 мг/(м·ч·Па). Для расчёта по умолчанию λ = 0,065; данные предоставлены пользователем.',
  'laminated-birch-plywood-680':
    'Берёзовая фанера с покрытием по данным WISA. Паропроницаемость 0,004 мг/(м·ч·Па) и расчётный допустимый сезонный прирост влажности Δw = 6% заданы пользователем.',
  'cement-particle-board-1350':
    'Плита по данным производителя. Для А и Б используется одна паспортная теплопроводность; расчётный допустимый сезонный прирост влажности Δw = 4% задан пользователем.',
  'fiber-cement-board-tectiva':
    'Плита по данным производителя. Для А и Б используется одна паспортная теплопроводность; расчётный допустимый сезонный прирост влажности Δw = 4,8% задан пользователем.',
}

const POROUS_CERAMIC_DESCRIPTION =
  'Эквивалентный блок для приближённой модели кладки с редактируемыми швами. λ восстановлена из протокола испытаний готовой кладки; не является паспортной λ отдельного блока.'

type Provenance = Pick<CatalogueEntry, 'description' | 'sources' | 'propertySources' | 'family'>

function provenance(material: ThermalMaterial): Provenance {
  // Ceramic blocks return first and skip the manufacturer and brick lookups. Their highest
  // position is 4, so porousCeramicSources has to deliver at least five records in a fixed order.
  const ceramic = porousCeramicSources(material.id)
  if (ceramic)
    return {
      description: POROUS_CERAMIC_DESCRIPTION,
      sources: ceramic,
      propertySources: {
        conductivityA: 0,
        conductivityB: 0,
        vaporPermeability: 1,
        densityKgM3: 4,
        allowableMoistureIncreasePct: 3,
      },
    }

  const manufacturer = manufacturerSources.get(material.id)
  const description =
    DESCRIPTIONS[material.id] ??
    (manufacturer
      ? 'Конкретное изделие по официальным данным производителя.'
      : 'Справочная позиция для теплотехнического расчёта ограждающей конструкции.')
  const brick = brickMasonryTemplates.find(template => template.materialId === material.id)
  // λA and λB cite different records here, 1 and 0. This is also the one branch that sets family.
  if (brick)
    return {
      description,
      sources: brickTemplateSources(brick),
      propertySources: {
        conductivityA: 1,
        conductivityB: 0,
        vaporPermeability: 0,
        densityKgM3: 0,
        allowableMoistureIncreasePct: 2,
      },
      family: brick.family,
    }
  // Both calls need the same array, because propertySourceIndices returns positions in it.
  const sources = materialSources(material, manufacturer)
  return { description, sources, propertySources: propertySourceIndices(material, sources) }
}

/**
 * Rest destructuring builds a shallow copy without the key, so the catalogue's own object keeps
 * its Δw.
 */
function withoutDeltaW({ allowableMoistureIncreasePct: _, ...material }: ThermalMaterial): ThermalMaterial {
  return material
}

export function materialEntry(catalogued: ThermalMaterial): CatalogueEntry {
  const isMembrane = isVaporMembrane(catalogued)
  const material = isMembrane ? withoutDeltaW(catalogued) : catalogued
  const group = libraryGroup(material)
  const thicknesses = recommendedThicknesses(material)
  // A first thickness of 50 comes from the rows with [50, 100, 150, 200] in material-group.ts, so
  // changing that number there also changes the applications here. Spreading false adds nothing,
  // which leaves the membrane key absent for other materials.
  return {
    id: `material:${material.id}`,
    type: 'material',
    name: material.name,
    group,
    aliases: searchAliases(material, group),
    applications: thicknesses[0] === 50 ? ['Стены', 'Кровли', 'Перекрытия'] : ['Ограждающие конструкции'],
    recommendedThicknessMm: isMembrane ? [0] : thicknesses,
    ...provenance(material),
    quality: dataQuality(material),
    material,
    ...(isMembrane && { membrane: { thicknessMm: 0 } }),
  }
}

/** Every material of the catalogue, in its order. */
export const materialEntries: readonly CatalogueEntry[] = materialCatalogue.map(materialEntry)
