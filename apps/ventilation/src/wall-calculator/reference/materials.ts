import { baseMaterials, cloneMaterial, type ThermalMaterial } from '@marlox/thermal-core'

/** This calculator's own headings for two groups of the shared materials. */
const CATEGORIES: Readonly<Record<string, string>> = {
  'Кирпич и керамика': 'Каменные материалы',
  'Растворы и штукатурки': 'Растворы и отделка',
}

/** Allowable increase of moisture Δw, % by mass. The other materials have none. */
const MOISTURE_INCREASE_PCT: Readonly<Record<string, number>> = {
  'brick-solid': 1.5,
  'brick-hollow': 1.5,
  'aerated-d500': 6,
  'aerated-d400': 6,
  'concrete-heavy': 2,
  'reinforced-concrete': 2,
  'mineral-wool-40': 3,
  'mineral-wool-80': 3,
  'eps-20': 25,
  'xps-30': 1.5,
  'cement-plaster': 2,
  'cement-mortar': 2,
}

export const wallMaterials: readonly ThermalMaterial[] = baseMaterials.map(material => ({
  ...material,
  category: CATEGORIES[material.category] ?? material.category,
  ...(material.id in MOISTURE_INCREASE_PCT && {
    allowableMoistureIncreasePct: MOISTURE_INCREASE_PCT[material.id],
  }),
}))

/** A copy to put into a construction. */
export function wallMaterialById(id: string): ThermalMaterial | undefined {
  const material = wallMaterials.find(row => row.id === id)
  return material && cloneMaterial(material)
}
