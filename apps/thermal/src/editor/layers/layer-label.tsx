/*
 * Composes the two texts that describe a layer, a title and a line of details. They are kept apart
 * from the component because the table row also needs them as plain strings for its button's
 * accessible name.
 */
import {
  type EnvelopeLayer,
  isGapLayer,
  materialDisplayCategory,
  materialDisplayName,
} from '@marlox/thermal-core'
import { layerKindLabel } from '../../texts/layer-kinds.ts'

/** A layer's name, and what it is made of. */
export function layerLabelTexts(layer: EnvelopeLayer): { title: string; detail: string } {
  // Only solid layers and membranes are titled by their material; a frame keeps the layer's name
  // even when it has one.
  const { material, name, kind } = layer
  const displayName =
    material && (kind === 'solid' || kind === 'membrane') ? materialDisplayName(material) : undefined
  // Another spelling of the material's own name says nothing new.
  const hasOwnName =
    displayName !== undefined &&
    displayName !== name &&
    displayName !== materialDisplayName({ ...material!, name })
  // Conditions that fail leave `false` or undefined, which the filter drops before joining. A
  // disabled layer with its own name reads «name · category · отключён».
  const parts = [
    hasOwnName && name,
    material ? materialDisplayCategory(material) : kindWithoutMaterial(layer),
    !layer.enabled && 'отключён',
  ]
  return { title: displayName ?? name, detail: parts.filter(Boolean).join(' · ') }
}

export function LayerLabel({ layer }: { layer: EnvelopeLayer }) {
  const { title, detail } = layerLabelTexts(layer)
  return (
    <span className="thermal-layer-label">
      <b>{title}</b> <small>{detail}</small>
    </span>
  )
}

function kindWithoutMaterial(layer: EnvelopeLayer): string {
  return isGapLayer(layer) ? 'Воздушная прослойка' : layerKindLabel(layer.kind)
}
