/*
 * Converts a catalogue entry into construction layers and puts them at the end of a construction
 * or in place of one layer. An entry gives one layer if it is a uniform material or a special
 * layer, and one per template if it is an assembly. A replacement either fills the make-up of the
 * existing layer or swaps the layer while carrying over what still applies, such as its id, state
 * and sometimes thickness and joints. The given array is not modified, and it is returned itself
 * when there is nothing to change.
 */
import {
  cloneMaterial,
  type EnvelopeLayer,
  findCatalogueMaterial,
  layerDisplayName,
  masonryTemplates,
  type ThermalMaterial,
} from '@marlox/thermal-core'
import { type CatalogueEntry, OWN_GROUP, type TemplateLayer } from './entry.ts'
import { entryForLayer } from './entry-for-layer.ts'
import { genericMembraneEntries } from './membranes.ts'

/**
 * The thickness comes from the membrane data, then from the first recommended value, then from a
 * default of 0 mm for a membrane or 50 mm for a solid. The nullish operators matter, since an
 * explicit 0 must not fall through to the next choice.
 */
function materialLayer(entry: CatalogueEntry, id: string): EnvelopeLayer {
  const material = cloneMaterial(entry.material!)
  const { membrane } = entry
  // A surface mass is enough to make the layer a membrane, even when the entry has no membrane
  // data.
  const isMembrane = membrane !== undefined || material.surfaceMassKgM2 !== undefined
  const surfaceMassKgM2 = membrane?.surfaceMassKgM2 ?? material.surfaceMassKgM2
  const fixedVaporResistance = membrane?.fixedVaporResistance
  return {
    id,
    name: material.name,
    kind: isMembrane ? 'membrane' : 'solid',
    thicknessMm: membrane?.thicknessMm ?? entry.recommendedThicknessMm[0] ?? (isMembrane ? 0 : 50),
    material,
    ...(surfaceMassKgM2 !== undefined && { surfaceMassKgM2 }),
    ...(fixedVaporResistance !== undefined && { fixedVaporResistance }),
    enabled: true,
  }
}

/**
 * Expects an entry with special data. Without a recommended thickness the layer gets 40 mm, and a
 * resistance of 0 is still written because only undefined is left out.
 */
function specialLayer(entry: CatalogueEntry, id: string): EnvelopeLayer {
  const { kind, thermalResistance } = entry.special!
  return {
    id,
    name: entry.name,
    kind,
    thicknessMm: entry.recommendedThicknessMm[0] ?? 40,
    ...(thermalResistance !== undefined && { fixedThermalResistance: thermalResistance }),
    enabled: true,
  }
}

/**
 * Gives undefined both for a missing id and for an id found in neither place. Generic membranes
 * are matched by the id of their material, not by the id of the entry.
 */
function templateMaterial(id: string | undefined): ThermalMaterial | undefined {
  if (id === undefined) return undefined
  const material =
    findCatalogueMaterial(id) ?? genericMembraneEntries.find(entry => entry.material?.id === id)?.material
  return material && cloneMaterial(material)
}

function assemblyLayer(template: TemplateLayer, id: string): EnvelopeLayer {
  // The two ids and the execution are taken out so that the spread below does not copy them onto
  // the layer; resolved copies take their place.
  const { materialId, secondaryMaterialId, execution, ...fields } = template
  const material = templateMaterial(materialId)
  const secondaryMaterial = templateMaterial(secondaryMaterialId)
  const layer: EnvelopeLayer = {
    id,
    ...fields,
    ...(material && { material }),
    ...(secondaryMaterial && { secondaryMaterial }),
    ...(execution && { execution: structuredClone(execution) }),
    enabled: true,
  }
  // The name is computed last because it is derived from the finished layer. Masonry and layers
  // without an execution keep the name from the template.
  return execution && execution.mode !== 'masonry' ? { ...layer, name: layerDisplayName(layer) } : layer
}

/** The layers that an entry stands for, with their own copies of its materials. */
export function entryToLayers(entry: CatalogueEntry, newId: () => string): EnvelopeLayer[] {
  if (entry.type === 'material') return [materialLayer(entry, newId())]
  if (entry.type === 'special') return [specialLayer(entry, newId())]
  return entry.layers!.map(template => assemblyLayer(template, newId()))
}

/** Blocks of porous ceramics are named after the thickness of their wall. */
const SIZED_MASONRY = new Set(
  masonryTemplates.filter(({ family }) => family === 'ceramic').map(({ id }) => `assembly:${id}`),
)

/** Whether a uniform material takes its place in a layer's make-up: the fill of a frame, the wood of logs. */
function fitsMakeUp({ type, membrane, group }: CatalogueEntry, { kind }: EnvelopeLayer): boolean {
  // A membrane never fills a frame or logs; it replaces the whole layer.
  if (type !== 'material' || membrane) return false
  if (kind === 'log') return group === 'Древесина' || group === OWN_GROUP
  return kind === 'frame' || kind === 'cross-frame'
}

/** Whether the entry is masonry of the same units and joints as a wall was laid of at first. */
function isLaidLike({ layers = [] }: CatalogueEntry, wall: EnvelopeLayer): boolean {
  // Compares the new entry with the catalogue entry that the wall came from, not with the wall's
  // present joints, which may have been edited. Those need only exist, as they are what gets
  // carried over.
  const execution = entryForLayer(wall)?.layers?.[0]?.execution
  return (
    execution !== undefined &&
    wall.execution !== undefined &&
    JSON.stringify(execution) === JSON.stringify(layers[0]?.execution)
  )
}

/** The construction with the entry's layers at its end, or in place of one layer. */
export function placeEntry(
  layers: EnvelopeLayer[],
  entry: CatalogueEntry,
  newId: () => string,
  replacedId?: string,
): EnvelopeLayer[] {
  if (replacedId === undefined) return [...layers, ...entryToLayers(entry, newId)]
  // An unknown id gives position -1 and so no layer, and the check below then returns the
  // construction unchanged.
  const position = layers.findIndex(layer => layer.id === replacedId)
  const replaced = layers[position]
  // Who confirms what a layer is made of keeps its values and its make-up.
  if (!replaced || entryForLayer(replaced)?.id === entry.id) return layers
  return layers.toSpliced(position, 1, ...inPlaceOf(replaced, entry, newId))
}

function inPlaceOf(replaced: EnvelopeLayer, entry: CatalogueEntry, newId: () => string): EnvelopeLayer[] {
  if (fitsMakeUp(entry, replaced)) {
    // Only the material changes here, so thickness, id and the rest of the make-up stay. The name
    // is then derived again, since the old one may describe the former fill.
    const filled = { ...replaced, material: cloneMaterial(entry.material!) }
    return [{ ...filled, name: layerDisplayName(filled) }]
  }
  const placed = entryToLayers(entry, newId)
  const keepsJoints = isLaidLike(entry, replaced)
  // The old thickness survives only a swap of one layer for one layer with no membrane on either
  // side. A 120 mm solid replaced by another solid stays 120 mm, but replaced by a 0 mm membrane
  // it takes the 0. Porous ceramic blocks bring their own thickness, as do assemblies other than
  // masonry.
  const keepsThickness =
    placed.length === 1 &&
    (entry.type !== 'assembly' || (placed[0]!.kind === 'masonry' && !SIZED_MASONRY.has(entry.id))) &&
    replaced.kind !== 'membrane' &&
    placed[0]!.kind !== 'membrane'
  // The first layer takes over the old id, so whatever refers to the replaced layer still finds
  // one. Further layers keep their new ids, and a disabled layer is replaced by disabled ones.
  return placed.map((layer, index) => ({
    ...layer,
    id: index === 0 ? replaced.id : layer.id,
    enabled: replaced.enabled,
    thicknessMm: keepsThickness ? replaced.thicknessMm : layer.thicknessMm,
    ...(keepsJoints && { execution: replaced.execution, secondaryMaterial: replaced.secondaryMaterial }),
  }))
}
