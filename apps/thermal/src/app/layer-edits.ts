import type { EnvelopeLayer, ThermalMaterial } from '@marlox/thermal-core'

/** Merges a change into one layer; a log wall is as thick as its logs. */
export function withLayerPatch(
  layers: EnvelopeLayer[],
  id: string,
  patch: Partial<EnvelopeLayer>,
): EnvelopeLayer[] {
  return layers.map(layer => {
    if (layer.id !== id) return layer
    const changed = { ...layer, ...patch }
    return changed.kind === 'log' && changed.execution?.mode === 'log' && patch.thicknessMm !== undefined
      ? { ...changed, execution: { ...changed.execution, diameterMm: patch.thicknessMm } }
      : changed
  })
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
