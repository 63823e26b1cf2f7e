import type { ThermalMaterial } from '../types.ts'
import { deltaWClassRule, foldRussianCase, userDeltaW } from './delta-w.ts'
import { brickUnitMaterials, porousCeramicMaterials, sawdustConcreteMaterials } from './masonry.ts'
import { baseMaterials, lightPlasterMaterials, manufacturerMaterials } from './products.ts'
import { sp50TableM1 } from './sp50-table-m1.ts'

const GYPSUM_BOARD_DENSITY: ReadonlyMap<string, number> = new Map([
  ['sp50-m-053', 1050],
  ['sp50-m-054', 800],
])

export function materialDisplayName({ id, name }: Pick<ThermalMaterial, 'id' | 'name'>): string {
  const density = GYPSUM_BOARD_DENSITY.get(id)
  return density !== undefined && /^(\(гкл\) )?гипсовые строительные (плиты|листы)/i.test(name)
    ? `(ГКЛ) Гипсовые строительные листы, ${density} кг/м³`
    : name
}

export function materialDisplayCategory({ id, category }: Pick<ThermalMaterial, 'id' | 'category'>): string {
  return id === 'gypsum-board' || GYPSUM_BOARD_DENSITY.has(id) ? 'Листовые материалы' : category
}

/** The material with the Δw of its class in SP 50, table 11, or without Δw. */
function applyDeltaW(material: ThermalMaterial): ThermalMaterial {
  const { allowableMoistureIncreasePct: _, ...rest } = material
  const rule = deltaWClassRule(material)
  return rule ? { ...rest, allowableMoistureIncreasePct: rule.valuePct } : rest
}

function withCorrections(material: ThermalMaterial): ThermalMaterial {
  if (material.id === 'sp50-m-233' || material.id === 'sp50-m-234')
    return { ...material, name: `${material.name} (шифер)` }
  if (material.id === 'sp50-m-161')
    return {
      ...material,
      vaporPermeability: 0.13,
      source: `${material.source}. μ = 0,13 мг/(м·ч·Па) — значение по указанию пользователя от 09.10.2026.`,
    }
  if (foldRussianCase(material.name).includes('пенополиизоцианурат'))
    return {
      ...material,
      name: material.name.replace('Плиты из пенополиизоцианурата', 'Плиты из пенополиизоцианурата (PIR)'),
    }
  return material
}

function normalizeCatalogueMaterial(material: ThermalMaterial): ThermalMaterial {
  const named = {
    ...material,
    name: materialDisplayName(material),
    category: materialDisplayCategory(material),
  }
  const classed = applyDeltaW(withCorrections(named))
  const fixed = userDeltaW(named)
  if (fixed === undefined) return classed
  const origin = material.id.startsWith('sawdust-concrete-')
    ? 'от 10.10.2026 по аналогии с цементным арболитом и фибролитом (СП 50.13330.2024, таблица 11), не прямой норматив для опилкобетона'
    : 'от 09.10.2026'
  return {
    ...classed,
    allowableMoistureIncreasePct: fixed,
    source: `${classed.source}. Δw = ${fixed}% — расчётное значение по указанию пользователя ${origin}.`,
  }
}

/** Every material the calculator knows. Read-only: whoever changes a record works on a copy. */
export const materialCatalogue: readonly ThermalMaterial[] = [
  ...baseMaterials,
  ...manufacturerMaterials,
  ...lightPlasterMaterials,
  ...porousCeramicMaterials,
  ...sawdustConcreteMaterials,
  ...brickUnitMaterials,
  ...sp50TableM1,
].map(normalizeCatalogueMaterial)

export function findCatalogueMaterial(id: string): ThermalMaterial | undefined {
  return materialCatalogue.find(material => material.id === id)
}
