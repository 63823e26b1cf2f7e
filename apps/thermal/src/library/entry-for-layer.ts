import { type EnvelopeLayer, isGapLayer } from '@marlox/thermal-core'
import { specialEntries } from './catalogue.ts'
import { ownMaterialEntry } from './custom-material.ts'
import type { CatalogueEntry } from './entry.ts'
import { brickTemplateEntries, masonryTemplateEntries } from './masonry-entries.ts'
import { materialEntries } from './material-entry.ts'
import {
  genericMembraneEntries,
  manufacturerMembraneEntries,
  membranePurposeEntries,
  rollMaterialEntries,
} from './membranes.ts'

const MASONRY_ENTRIES = [...masonryTemplateEntries, ...brickTemplateEntries]

/** Gypsum boards are offered under the norm's own row. */
const REPLACED_MATERIALS: Readonly<Record<string, string>> = { 'gypsum-board': 'sp50-m-054' }

const entriesByMaterial = new Map<string, CatalogueEntry>()
for (const entry of [
  ...genericMembraneEntries,
  ...rollMaterialEntries,
  ...membranePurposeEntries,
  ...manufacturerMembraneEntries,
  ...materialEntries,
])
  if (!entriesByMaterial.has(entry.material!.id)) entriesByMaterial.set(entry.material!.id, entry)

/** The entry that a layer came from. A material of the user's own has one of its own. */
export function entryForLayer(layer: EnvelopeLayer | undefined): CatalogueEntry | undefined {
  if (!layer) return undefined
  const { material } = layer
  const materialId = material?.id
  if (layer.kind === 'masonry' && materialId !== undefined) {
    const masonry = MASONRY_ENTRIES.find(entry => entry.layers![0]!.materialId === materialId)
    if (masonry) return masonry
  }
  if (isGapLayer(layer)) return specialEntries.find(entry => entry.special!.kind === layer.kind)
  if (!material) return undefined
  return entriesByMaterial.get(REPLACED_MATERIALS[material.id] ?? material.id) ?? ownMaterialEntry(material)
}
