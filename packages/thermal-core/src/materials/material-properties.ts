import type { OperationCondition, ThermalMaterial } from '../types.ts'

export function isPositiveNumber(value: number | undefined): value is number {
  return value !== undefined && Number.isFinite(value) && value > 0
}

export function cloneMaterial(material: ThermalMaterial): ThermalMaterial {
  return structuredClone(material)
}

/** The metals of table M.1, which stay metals under a name of the user's own. */
const METAL_ID = /^sp50-m-24[5-8]$/

export function isMetalMaterial(material: ThermalMaterial | undefined): boolean {
  return (
    material !== undefined &&
    (METAL_ID.test(material.id) || /сталь|алюмин|медь|латун|чугун/i.test(material.name))
  )
}

export function conductivityFor(
  material: ThermalMaterial | undefined,
  condition: OperationCondition,
): number | undefined {
  return condition === 'A' ? material?.conductivityA : material?.conductivityB
}

export function materialProperty(
  material: ThermalMaterial | undefined,
  condition: OperationCondition,
  kind: 'conductivity' | 'vapor' | 'density',
): number | undefined {
  if (kind === 'conductivity') return conductivityFor(material, condition)
  return kind === 'vapor' ? material?.vaporPermeability : material?.densityKgM3
}
