import type { EnvelopeLayer } from '../../types.ts'

export function isGapLayer(layer: Pick<EnvelopeLayer, 'kind'>): boolean {
  return layer.kind === 'air-gap' || layer.kind === 'ventilated-gap'
}

/** Layers that can store moisture. */
export function isMaterialLayer(layer: Pick<EnvelopeLayer, 'kind'>): boolean {
  return !isGapLayer(layer) && layer.kind !== 'membrane'
}

/** Layers whose heat and moisture are those of several materials side by side. */
export function isCompositeLayer(layer: Pick<EnvelopeLayer, 'kind'>): boolean {
  return layer.kind === 'frame' || layer.kind === 'cross-frame' || layer.kind === 'masonry'
}

/** Whether the layer is of a kind whose make-up the execution editor handles. */
export function hasExecutionKind(layer: Pick<EnvelopeLayer, 'kind'>): boolean {
  return isCompositeLayer(layer) || layer.kind === 'solid' || layer.kind === 'log'
}
