import type { EnvelopeLayer, ThermalMaterial } from '../types.ts'
import { findCatalogueMaterial } from './catalogue.ts'
import { cloneMaterial } from './material-properties.ts'

export function newLayerId(): string {
  return crypto.randomUUID()
}

/** A catalogue material to put into a construction. */
export function catalogueMaterial(id: string): ThermalMaterial | undefined {
  const material = findCatalogueMaterial(id)
  return material && cloneMaterial(material)
}

const STARTING_LAYERS = [
  ['Внутренняя штукатурка', 15, 'gypsum-plaster'],
  ['Газобетон D500', 300, 'aerated-d500'],
  ['Минеральная вата', 100, 'mineral-wool-80'],
  ['Наружная штукатурка', 10, 'cement-plaster'],
] as const

/** The layers of a new wall, of the materials that `materialOf` gives for their ids. */
export function defaultLayers(materialOf = catalogueMaterial): EnvelopeLayer[] {
  return STARTING_LAYERS.map(([name, thicknessMm, materialId]) => ({
    id: newLayerId(),
    name,
    kind: 'solid',
    thicknessMm,
    material: materialOf(materialId)!,
    enabled: true,
  }))
}
