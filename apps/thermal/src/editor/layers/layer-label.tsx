import {
  type EnvelopeLayer,
  isGapLayer,
  materialDisplayCategory,
  materialDisplayName,
} from '@marlox/thermal-core'
import { layerKindLabel } from '../../texts/layer-kinds.ts'

/** A layer's name over what it is made of. */
export function LayerLabel({ layer }: { layer: EnvelopeLayer }) {
  const { material, name, kind } = layer
  const displayName =
    material && (kind === 'solid' || kind === 'membrane') ? materialDisplayName(material) : undefined
  // Another spelling of the material's own name says nothing new.
  const hasOwnName =
    displayName !== undefined &&
    displayName !== name &&
    displayName !== materialDisplayName({ ...material!, name })
  return (
    <span className="thermal-layer-label">
      <b>{displayName ?? name}</b>
      <small>
        {hasOwnName && `${name} · `}
        {material ? materialDisplayCategory(material) : kindWithoutMaterial(layer)}
        {!layer.enabled && ' · отключён'}
      </small>
    </span>
  )
}

function kindWithoutMaterial(layer: EnvelopeLayer): string {
  return isGapLayer(layer) ? 'Воздушная прослойка' : layerKindLabel(layer.kind)
}
