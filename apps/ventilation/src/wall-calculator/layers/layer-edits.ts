import {
  type EnvelopeLayer,
  type LayerKind,
  newLayerId,
  shownLayer,
  type ThermalMaterial,
} from '@marlox/thermal-core'
import { wallMaterialById } from '../reference/materials.ts'
import { startingSecondMaterial } from '../reference/second-material.ts'

export type LayerPatch = Partial<EnvelopeLayer>

export const OWN_MATERIAL_SOURCE = 'Пользовательские данные'
const CUSTOM_ID = 'custom-'

/** m²·K/W, of a closed gap before the user gives another. */
export const AIR_GAP_RESISTANCE = 0.16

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

/** What belongs to a kind of layer and goes with it: another kind would take studs for mortar. */
const KIND_FIELDS = [
  'secondaryMaterial',
  'secondaryFraction',
  'homogeneity',
  'surfaceMassKgM2',
  'fixedThermalResistance',
  'fixedVaporResistance',
  'execution',
] as const

/** `past` is what the layer was before each earlier choice: a kind that it had comes back with the values of then. */
export function kindChoice(
  layer: EnvelopeLayer,
  kind: LayerKind,
  past: readonly EnvelopeLayer[],
): LayerPatch {
  if (makeUpOf(kind) === makeUpOf(layer.kind)) return { kind }
  const former = past.findLast(
    earlier =>
      makeUpOf(kind) === makeUpOf(earlier.kind) &&
      // A passport is that of one film.
      (kind !== 'membrane' || earlier.material?.id === layer.material?.id),
  )
  const values: LayerPatch = former ? shownLayer(former) : startingValues(kind, layer.material)
  const isFlat = layer.thicknessMm === 0 && kind !== 'membrane'
  const thick = isFlat ? past.findLast(({ thicknessMm }) => thicknessMm > 0) : undefined
  return {
    ...Object.fromEntries(KIND_FIELDS.map(field => [field, values[field]])),
    ...(thick && { thicknessMm: thick.thicknessMm }),
    kind,
  }
}

/** Both frames have the same studs. */
function makeUpOf(kind: LayerKind): LayerKind {
  return kind === 'cross-frame' ? 'frame' : kind
}

function startingValues(kind: LayerKind, material?: ThermalMaterial): LayerPatch {
  if (kind === 'air-gap') return { fixedThermalResistance: AIR_GAP_RESISTANCE }
  if (kind === 'ventilated-gap') return { fixedThermalResistance: 0 }
  if (kind === 'membrane') return { surfaceMassKgM2: material?.surfaceMassKgM2 }
  return startingSecondMaterial(kind)
}

/** `choice` is the id of a material of the table, or "custom". To choose what the layer is made of changes nothing. */
export function materialChoice(
  layer: EnvelopeLayer,
  choice: string,
  past: readonly EnvelopeLayer[],
): LayerPatch {
  const { material: present } = layer
  if (choice === (present?.id.startsWith(CUSTOM_ID) ? 'custom' : present?.id)) return {}
  const material = wallMaterialById(choice) ?? customMaterial()
  const { name, surfaceMassKgM2 } = material
  // What a film's passport gives is no other material's.
  const chosen = { name, material, surfaceMassKgM2, fixedVaporResistance: undefined }
  if (isFilm(material)) return { ...kindChoice(layer, 'membrane', []), ...chosen, thicknessMm: 0 }
  if (layer.kind !== 'membrane' || !isFilm(present) || material.custom) return chosen
  // The layer had become a membrane only with its film.
  const former = past.findLast(earlier => !isFilm(earlier.material))
  const { thicknessMm } = former ?? layer
  return { ...chosen, ...kindChoice(layer, former?.kind ?? 'solid', past), thicknessMm }
}

function isFilm(material?: ThermalMaterial): boolean {
  return material?.surfaceMassKgM2 !== undefined
}

export function materialEdit(layer: EnvelopeLayer, fields: Partial<ThermalMaterial>): LayerPatch {
  return { material: { ...(layer.material ?? customMaterial()), ...fields, custom: true } }
}

function customMaterial(): ThermalMaterial {
  return {
    id: `${CUSTOM_ID}${crypto.randomUUID()}`,
    name: 'Свой материал',
    category: 'Пользовательские',
    source: OWN_MATERIAL_SOURCE,
    custom: true,
  }
}
