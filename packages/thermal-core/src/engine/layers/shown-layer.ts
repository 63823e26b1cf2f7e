import type { EnvelopeLayer, LayerKind } from '../../types.ts'

type KindField = Exclude<keyof EnvelopeLayer, 'id' | 'name' | 'kind' | 'thicknessMm' | 'enabled'>

const COMPOSITE: readonly KindField[] = ['material', 'secondaryMaterial', 'secondaryFraction', 'execution']

/** What an editor shows of a layer beyond what every layer has. */
const SHOWN_FIELDS: Readonly<Record<LayerKind, readonly KindField[]>> = {
  solid: ['material'],
  heterogeneous: ['material', 'homogeneity'],
  frame: COMPOSITE,
  'cross-frame': COMPOSITE,
  masonry: COMPOSITE,
  log: ['material', 'execution'],
  membrane: ['material', 'surfaceMassKgM2', 'fixedVaporResistance'],
  'air-gap': ['fixedThermalResistance'],
  'ventilated-gap': ['fixedThermalResistance'],
}

/**
 * The layer with nothing but what its kind shows. What it was before it became of that kind may still stand in the
 * record; it must neither count in a result nor be printed.
 */
export function shownLayer(layer: EnvelopeLayer): EnvelopeLayer {
  const { id, name, kind, thicknessMm, enabled } = layer
  const shown: EnvelopeLayer = { id, name, kind, thicknessMm, enabled }
  for (const field of SHOWN_FIELDS[kind])
    if (layer[field] !== undefined) Object.assign(shown, { [field]: layer[field] })
  return shown
}
