import { findCatalogueMaterial, type ThermalMaterial } from '@marlox/thermal-core'

type MaterialValue = {
  [Key in keyof ThermalMaterial]-?: NonNullable<ThermalMaterial[Key]> extends number ? Key : never
}[keyof ThermalMaterial]

/** The catalogue's own record of a material, however the user changed the copy. */
export function catalogueRecordFor(material: ThermalMaterial | undefined): ThermalMaterial | undefined {
  return material && findCatalogueMaterial(material.id)
}

export function catalogueValue(
  material: ThermalMaterial | undefined,
  property: MaterialValue,
): number | undefined {
  return catalogueRecordFor(material)?.[property]
}

export function differsFromCatalogue(
  material: ThermalMaterial | undefined,
  property: MaterialValue,
): boolean {
  const record = catalogueRecordFor(material)
  if (!record) return false
  const expected = record[property] ?? Number.NaN
  const actual = material?.[property] ?? Number.NaN
  return Number.isFinite(expected)
    ? !Number.isFinite(actual) || Math.abs(actual - expected) > 1e-9
    : Number.isFinite(actual)
}
