import type { OperationCondition, ThermalMaterial } from '../types.ts'

export function isPositiveNumber(value: number | undefined): value is number {
  return value !== undefined && Number.isFinite(value) && value > 0
}

export function cloneMaterial(material: ThermalMaterial): ThermalMaterial {
  return structuredClone(material)
}

export function isMetalMaterial(material: ThermalMaterial | undefined): boolean {
  return (
    material !== undefined &&
    (material.id === 'sp50-m-245' || /сталь|алюмин|медь|латун|чугун/i.test(material.name))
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
