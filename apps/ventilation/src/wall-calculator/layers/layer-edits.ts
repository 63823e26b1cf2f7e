import {
  type EnvelopeLayer,
  isCompositeLayer,
  type LayerKind,
  newLayerId,
  type ThermalMaterial,
} from '@marlox/thermal-core'
import { wallMaterialById } from '../reference/materials.ts'

export type LayerPatch = Partial<EnvelopeLayer>

export const DEFAULT_SECOND_MATERIAL_ID = 'wood-pine'
export const DEFAULT_SECOND_FRACTION = 0.1

export const OWN_MATERIAL_SOURCE = 'Пользовательские данные'

export function newLayer(): EnvelopeLayer {
  const material = wallMaterialById('mineral-wool-40')!
  return { id: newLayerId(), name: material.name, kind: 'solid', thicknessMm: 100, material, enabled: true }
}

export function layerCopy(layer: EnvelopeLayer): EnvelopeLayer {
  return { ...structuredClone(layer), id: newLayerId(), name: `${layer.name} — копия` }
}

export function withLayerMoved(layers: EnvelopeLayer[], index: number, step: -1 | 1): EnvelopeLayer[] {
  const neighbour = layers[index + step]
  return neighbour ? layers.with(index + step, layers[index]!).with(index, neighbour) : layers
}

/** A film's passport gives its mass and vapour resistance: they are no other kind's, nor another material's. */
const NO_PASSPORT = { surfaceMassKgM2: undefined, fixedVaporResistance: undefined }

/** The other values of the former kind stay in the layer, for the way back. */
export function kindChoice(layer: EnvelopeLayer, kind: LayerKind): LayerPatch {
  if (kind === 'membrane')
    return { kind, surfaceMassKgM2: layer.surfaceMassKgM2 ?? layer.material?.surfaceMassKgM2 }
  const chosen = { ...NO_PASSPORT, kind }
  if (kind === 'air-gap') return { ...chosen, fixedThermalResistance: 0.16 }
  if (kind === 'ventilated-gap') return { ...chosen, fixedThermalResistance: 0 }
  if (!isCompositeLayer({ kind }) || layer.secondaryMaterial) return chosen
  return {
    ...chosen,
    secondaryMaterial: wallMaterialById(DEFAULT_SECOND_MATERIAL_ID),
    secondaryFraction: DEFAULT_SECOND_FRACTION,
  }
}

/** `choice` is the id of a material of the table, or "custom". */
export function materialChoice(choice: string): LayerPatch {
  const material = wallMaterialById(choice)
  if (!material) return { ...NO_PASSPORT, material: customMaterial() }
  const { name, surfaceMassKgM2 } = material
  const chosen = { ...NO_PASSPORT, name, material }
  if (surfaceMassKgM2 === undefined) return chosen
  return { ...chosen, kind: 'membrane', thicknessMm: 0, surfaceMassKgM2 }
}

export function materialEdit(layer: EnvelopeLayer, fields: Partial<ThermalMaterial>): LayerPatch {
  return { material: { ...(layer.material ?? customMaterial()), ...fields, custom: true } }
}

function customMaterial(): ThermalMaterial {
  return {
    id: `custom-${crypto.randomUUID()}`,
    name: 'Свой материал',
    category: 'Пользовательские',
    source: OWN_MATERIAL_SOURCE,
    custom: true,
  }
}
