import { type EnvelopeLayer, newLayerId, type ThermalMaterial } from '@marlox/thermal-core'
import { type CatalogueEntry, OWN_GROUP } from './entry.ts'
import { dataQuality } from './material-entry.ts'

const CUSTOM_NAME = 'Свой материал'

function namesOf(layer: EnvelopeLayer): (string | undefined)[] {
  const cross = layer.execution?.mode === 'frame' ? layer.execution.cross : undefined
  return [layer.name, layer.material?.name, layer.secondaryMaterial?.name, cross?.material.name]
}

/** The next free "Свой материал N" beside the names already in use. */
export function nextCustomMaterialName(
  layers: readonly EnvelopeLayer[],
  materials: readonly (ThermalMaterial | undefined)[] = [],
): string {
  const names = [...layers.flatMap(namesOf), ...materials.map(material => material?.name)]
  const counts = names.flatMap(name => {
    const match = /^свой материал(?: (\d+))?$/i.exec(name?.trim() ?? '')
    return match ? [Number(match[1] ?? 1)] : []
  })
  return counts.length > 0 ? `${CUSTOM_NAME} ${Math.max(...counts) + 1}` : CUSTOM_NAME
}

/** A material whose values the user is yet to give. */
export function customMaterial(name: string): ThermalMaterial {
  return {
    id: `custom-${newLayerId()}`,
    name,
    category: OWN_GROUP,
    source: 'Пользовательские данные',
    custom: true,
  }
}

/** The entry of a material that is the user's own, with what is known of it. */
export function ownMaterialEntry(material: ThermalMaterial): CatalogueEntry {
  return {
    id: `material:${material.id}`,
    type: 'material',
    name: material.name,
    group: OWN_GROUP,
    aliases: [],
    description: 'Материал с характеристиками, введёнными пользователем.',
    applications: ['Ограждающие конструкции'],
    recommendedThicknessMm: [50],
    sources: [{ label: material.source, kind: 'user' }],
    propertySources: {
      conductivityA: 0,
      conductivityB: 0,
      vaporPermeability: 0,
      allowableMoistureIncreasePct: 0,
      densityKgM3: 0,
    },
    quality: dataQuality(material),
    material,
  }
}

export function customEntry(name: string): CatalogueEntry {
  return ownMaterialEntry(customMaterial(name))
}
