/*
 * Builds the layers and entries of the assembly catalogue. The layer functions produce plain
 * templates that refer to materials by id, and assemblyEntry derives from them the offered
 * thicknesses and whether moisture can be calculated. Material ids are looked up in the core
 * catalogue during the build, so that catalogue must be ready first.
 */
import {
  cloneMaterial,
  DEFAULT_STEEL_STUD,
  defaultFrameExecution,
  findCatalogueMaterial,
  isPositiveNumber,
} from '@marlox/thermal-core'
import type { CatalogueEntry, CatalogueGroup, SourceReference, TemplateLayer } from './entry.ts'
import { SP50_SOURCE } from './sources.ts'

const STEEL_ID = 'sp50-m-245'

export function solidTemplateLayer(
  name: string,
  materialId: string,
  thicknessMm: number,
  further: Partial<TemplateLayer> = {},
): TemplateLayer {
  return { name, kind: 'solid', thicknessMm, materialId, ...further }
}

export function templateLayer(
  name: string,
  materialId: string,
  secondaryMaterialId: string,
  thicknessMm: number,
  kind: 'frame' | 'cross-frame' | 'masonry',
  secondaryFraction?: number,
): TemplateLayer {
  const layer = { name, kind, thicknessMm, materialId, secondaryMaterialId }
  if (kind === 'masonry') return { ...layer, secondaryFraction }
  const execution = defaultFrameExecution(kind === 'cross-frame')
  // The steel stud sizes must be in place before the fraction below is taken from width and step.
  if (secondaryMaterialId === STEEL_ID) Object.assign(execution, DEFAULT_STEEL_STUD)
  // Cloned so that editing the cross battens does not alter the catalogue's own material.
  if (execution.cross) execution.cross.material = cloneMaterial(findCatalogueMaterial(secondaryMaterialId)!)
  // The secondary share is stud width over step: 50 mm studs at a step of 500 mm would give 0.1.
  return { ...layer, secondaryFraction: execution.studWidthMm / execution.studStepMm, execution }
}

/**
 * The mass belongs to the thickness: 3.925 kg/m² over 0.5 mm is 7850 kg/m³, so change the two
 * together.
 */
export function steelSheetLayer(name: string): TemplateLayer {
  return {
    name,
    kind: 'membrane',
    thicknessMm: 0.5,
    materialId: STEEL_ID,
    surfaceMassKgM2: 3.925,
    fixedVaporResistance: 1_000_000,
  }
}

function letsVaporBeComputed(layer: TemplateLayer): boolean {
  // Any fixed resistance is enough, even 0; otherwise both materials of the layer need a positive
  // permeability.
  if (layer.fixedVaporResistance !== undefined) return true
  return [layer.materialId, layer.secondaryMaterialId ?? layer.materialId].every(
    id => id !== undefined && isPositiveNumber(findCatalogueMaterial(id)?.vaporPermeability),
  )
}

/** Outside a ventilated gap no moisture is calculated, so nothing can be missing there. */
function hasMoistureResult(layers: readonly TemplateLayer[]): boolean {
  const gap = layers.findIndex(({ kind }) => kind === 'ventilated-gap')
  // With no gap the index is -1, and slicing to -1 would skip the last layer, hence undefined.
  return layers.slice(0, gap < 0 ? undefined : gap).every(letsVaporBeComputed)
}

export function assemblyEntry(
  id: string,
  name: string,
  group: CatalogueGroup,
  description: string,
  layers: readonly TemplateLayer[],
  aliases: readonly string[],
  applications: readonly string[],
  sources: readonly SourceReference[] = [SP50_SOURCE],
): CatalogueEntry {
  // Drops films and 0.5 mm sheets; the set below then removes repeats, so 12, 150, 12 becomes [12,
  // 150].
  const thicknesses = layers.map(layer => layer.thicknessMm).filter(thickness => thickness > 1)
  return {
    id: `assembly:${id}`,
    type: 'assembly',
    name,
    group,
    aliases,
    description,
    applications,
    recommendedThicknessMm: [...new Set(thicknesses)],
    sources,
    propertySources: { composition: 0 },
    quality: hasMoistureResult(layers) ? 'complete' : 'without-moisture',
    layers,
  }
}
