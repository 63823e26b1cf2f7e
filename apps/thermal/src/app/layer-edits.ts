import { type EnvelopeLayer, layerDisplayName, type ThermalMaterial } from '@marlox/thermal-core'
import { numberFieldText } from '@marlox/ui'

/** Merges a change into one layer. */
export function withLayerPatch(
  layers: EnvelopeLayer[],
  id: string,
  patch: Partial<EnvelopeLayer>,
): EnvelopeLayer[] {
  return layers.map(layer => {
    if (layer.id !== id) return layer
    const changed = { ...layer, ...patch }
    return patch.thicknessMm === undefined ? changed : withNewThickness(changed, patch.thicknessMm)
  })
}

/** What else tells a layer's thickness follows it: a log wall is as thick as its logs, and some names hold a size. */
function withNewThickness(layer: EnvelopeLayer, thicknessMm: number): EnvelopeLayer {
  if (layer.kind === 'log' && layer.execution?.mode === 'log') {
    const resized = { ...layer, execution: { ...layer.execution, diameterMm: thicknessMm } }
    return { ...resized, name: layerDisplayName(resized) }
  }
  if (layer.kind === 'air-gap') {
    // The resistance that an older gap brought is that of its old thickness. The norm gives that of the new one.
    const { fixedThermalResistance: _, ...resized } = layer
    return resized
  }
  return layer.kind === 'masonry' && thicknessMm > 0
    ? { ...layer, name: layer.name.replace(/, [\d,]+ мм$/, `, ${numberFieldText(thicknessMm)} мм`) }
    : layer
}

/** Sets one value of a layer's material; without a value it is cleared. */
export function withMaterialValue<Property extends keyof ThermalMaterial>(
  layers: EnvelopeLayer[],
  id: string,
  property: Property,
  value: ThermalMaterial[Property] | undefined,
): EnvelopeLayer[] {
  return layers.map(layer => {
    if (layer.id !== id || !layer.material) return layer
    const material = { ...layer.material, [property]: value, custom: true }
    if (value === undefined) delete material[property]
    return { ...layer, material }
  })
}

/** Swaps a layer with its neighbour; the very same list where there is none. */
export function moveLayerBy(layers: EnvelopeLayer[], index: number, step: -1 | 1): EnvelopeLayer[] {
  const moving = layers[index]
  const neighbour = layers[index + step]
  if (!moving || !neighbour) return layers
  return layers.with(index, neighbour).with(index + step, moving)
}

/** Puts a copy of a layer right after it. */
export function withDuplicate(layers: EnvelopeLayer[], layer: EnvelopeLayer, newId: string): EnvelopeLayer[] {
  return layers.toSpliced(layers.indexOf(layer) + 1, 0, { ...structuredClone(layer), id: newId })
}
