/*
 * Converts the layers of a stored envelope to the shapes the current engine calculates with. Each
 * layer first has missing catalogue values filled in and is then sent, by its kind and execution
 * mode, to one of three converters. A step that changes nothing returns the very object it was
 * given, and migrateInput detects changes by comparing identities. A new step must therefore keep
 * that contract, or untouched records would be reported as migrated. Converted layers no longer
 * match the conditions that select them, so a second run leaves them alone.
 */
import { findCatalogueMaterial } from '../materials/catalogue.ts'
import { masonryGeometry } from '../materials/masonry.ts'
import { cloneMaterial, isPositiveNumber } from '../materials/material-properties.ts'
import type {
  ConstructionKind,
  EnvelopeInput,
  EnvelopeLayer,
  FrameExecution,
  StoredConstruction,
} from '../types.ts'
import {
  defaultMasonryGeometry,
  defaultMortarMaterial,
  defaultStudMaterial,
} from './execution/execution-defaults.ts'
import { secondaryFractionOf } from './execution/execution-geometry.ts'
import { layerDisplayName } from './layers/layer-name.ts'

type MigrationResult = {
  input: EnvelopeInput
  /** At least one older layer was converted. Its own properties stay. */
  migrated: boolean
  /** One of them is a frame, whose resistance is now that of separate heat paths. */
  framesConverted: boolean
  /** At least one stored Bonolit D500 record was completed. */
  materialDataUpdated: boolean
}

function migrateHeterogeneousLayer(layer: EnvelopeLayer): EnvelopeLayer {
  const { homogeneity = 1, secondaryMaterial: _, secondaryFraction: __, execution: ___, ...rest } = layer
  // The factor moves into the conductivity: with 0.8, a conductivity of 0.04 becomes 0.04 / 0.8 =
  // 0.05, which lowers the resistance by the same factor. The clamp prevents division by zero and
  // keeps the change from raising the resistance.
  const divisor = Math.min(1, Math.max(0.01, homogeneity))
  if (!layer.material) return { ...rest, kind: 'solid' }
  const material = cloneMaterial(layer.material)
  // The values now belong to this layer alone, so the material gets an id of its own; two layers
  // of one material may carry different factors.
  material.id = `legacy-effective-${layer.id}`
  material.custom = true
  material.source += '; приведённая теплопроводность перенесена из прежнего неоднородного слоя'
  if (material.conductivityA !== undefined) material.conductivityA /= divisor
  if (material.conductivityB !== undefined) material.conductivityB /= divisor
  return { ...rest, kind: 'solid', name: material.name || layer.name, material }
}

function migrateFrameLayer(layer: EnvelopeLayer, cross: boolean): EnvelopeLayer {
  const secondaryFraction = secondaryFractionOf(layer)
  const studs = layer.secondaryMaterial ? cloneMaterial(layer.secondaryMaterial) : defaultStudMaterial()
  // Only the ratio of width to step matters for the share: 0.1 gives 60 mm studs every 600 mm, and
  // 60 / 600 is 0.1 again.
  const execution: FrameExecution = { mode: 'frame', studWidthMm: secondaryFraction * 600, studStepMm: 600 }
  // Cross members repeat the stud's share and material. Their depth is half the layer up to 50 mm:
  // 200 mm gives 50, 80 mm gives 40.
  if (cross)
    execution.cross = {
      material: cloneMaterial(studs),
      memberWidthMm: secondaryFraction * 600,
      memberDepthMm: Math.min(50, Math.max(1, layer.thicknessMm / 2)),
      memberStepMm: 600,
    }
  const result: EnvelopeLayer = {
    ...layer,
    kind: cross ? 'cross-frame' : 'frame',
    secondaryMaterial: studs,
    secondaryFraction,
    execution,
  }
  return { ...result, name: layerDisplayName(result) }
}

function migrateMasonryLayer(layer: EnvelopeLayer): EnvelopeLayer {
  const geometry = defaultMasonryGeometry(layer.material)
  const width = isPositiveNumber(geometry.unitWidthMm) ? geometry.unitWidthMm : 250
  const height = isPositiveNumber(geometry.unitHeightMm) ? geometry.unitHeightMm : 65
  // The cap keeps 1 - share well above zero in the next division, and the capped value is also
  // what gets stored.
  const share = Math.min(0.95, secondaryFractionOf(layer))
  // One joint for both directions that gives the mortar exactly its old share of the face.
  const mortarArea = (width * height * share) / Math.max(0.0001, 1 - share)
  // Positive root of joint² + (width + height) · joint = mortarArea, the face of a unit with its
  // joints less the unit itself. For 250 × 65 mm and a share of 0.2 the area is 4062.5 and the
  // joint about 12.4 mm.
  const joint = (-(width + height) + Math.sqrt((width + height) ** 2 + 4 * mortarArea)) / 2
  const result: EnvelopeLayer = {
    ...layer,
    kind: 'masonry',
    secondaryMaterial: layer.secondaryMaterial
      ? cloneMaterial(layer.secondaryMaterial)
      : defaultMortarMaterial(),
    secondaryFraction: share,
    execution: masonryGeometry(width, height, joint, joint),
  }
  return { ...result, name: layerDisplayName(result) }
}

function migrateLayer(layer: EnvelopeLayer): EnvelopeLayer {
  const { kind, execution } = layer
  if (kind === 'heterogeneous') return migrateHeterogeneousLayer(layer)
  if ((kind === 'frame' || kind === 'cross-frame') && execution?.mode !== 'frame')
    return migrateFrameLayer(layer, kind === 'cross-frame')
  if (kind === 'masonry' && execution?.mode !== 'masonry') return migrateMasonryLayer(layer)
  return layer
}

/** Completes records that were stored before the catalogue knew the block's operating conductivities. */
function refreshBonolitD500Data(layer: EnvelopeLayer): EnvelopeLayer {
  const { material } = layer
  // A material marked custom keeps its values even under the catalogue id.
  if (material?.id !== 'bonolit-d500' || material.custom) return layer
  // Only a missing conductivity triggers completion; a missing heat capacity alone does not.
  if (material.conductivityA !== undefined && material.conductivityB !== undefined) return layer
  const catalogued = findCatalogueMaterial('bonolit-d500')
  if (!catalogued) return layer
  // Values already stored win over the catalogue's, except for the source text, which is replaced.
  return {
    ...layer,
    material: {
      ...material,
      conductivityA: material.conductivityA ?? catalogued.conductivityA,
      conductivityB: material.conductivityB ?? catalogued.conductivityB,
      heatCapacityKjKgC: material.heatCapacityKjKgC ?? catalogued.heatCapacityKjKgC,
      heatAbsorptionA: material.heatAbsorptionA ?? catalogued.heatAbsorptionA,
      heatAbsorptionB: material.heatAbsorptionB ?? catalogued.heatAbsorptionB,
      source: catalogued.source,
    },
  }
}

/**
 * Brings a construction written by an earlier release to today's layer kinds. The caller's record is never changed;
 * it comes back itself when there is nothing to do.
 */
export function migrateInput(input: EnvelopeInput): MigrationResult {
  let migrated = false
  let framesConverted = false
  let materialDataUpdated = false
  const migrateLayers = (layers: EnvelopeLayer[]) =>
    layers.map(layer => {
      // Completion has to come first: the conversion of a heterogeneous layer divides the
      // conductivities and replaces the id by which the record is recognised.
      const refreshed = refreshBonolitD500Data(layer)
      const result = migrateLayer(refreshed)
      materialDataUpdated ||= refreshed !== layer
      // Compared with the refreshed layer, so that completed data alone does not count as a
      // migration.
      if (result !== refreshed) {
        migrated = true
        framesConverted ||= result.execution?.mode === 'frame'
      }
      return result
    })

  const layers = migrateLayers(input.layers)
  const constructions: Partial<Record<ConstructionKind, StoredConstruction>> = {}
  for (const [kind, stored] of Object.entries(input.constructions ?? {}))
    if (stored) constructions[kind as ConstructionKind] = { ...stored, layers: migrateLayers(stored.layers) }

  // Read only after both the current layers and the stored constructions are done, since both set
  // the same flags.
  const findings = { migrated, framesConverted, materialDataUpdated }
  if (!migrated && !materialDataUpdated) return { input, ...findings }
  const result: EnvelopeInput = { ...input, layers }
  if (input.constructions) result.constructions = constructions
  return { input: result, ...findings }
}
