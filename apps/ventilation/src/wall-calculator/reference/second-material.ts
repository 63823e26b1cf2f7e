import { type EnvelopeLayer, isCompositeLayer, type LayerKind } from '@marlox/thermal-core'
import { wallMaterialById } from './materials.ts'

/** The studs of a new frame, or the mortar of new masonry; nothing for a layer of one material. */
export function startingSecondMaterial(
  kind: LayerKind,
): Pick<EnvelopeLayer, 'secondaryMaterial' | 'secondaryFraction'> {
  if (!isCompositeLayer({ kind })) return {}
  const id = kind === 'masonry' ? 'cement-mortar' : 'wood-pine'
  return { secondaryMaterial: wallMaterialById(id)!, secondaryFraction: 0.1 }
}
