import type { CrossMembers, EnvelopeLayer } from '../types.ts'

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

/** A plain frame has none, whatever its make-up record carries. */
export function crossMembersOf(layer: EnvelopeLayer): CrossMembers | undefined {
  return layer.kind === 'cross-frame' && layer.execution?.mode === 'frame' ? layer.execution.cross : undefined
}
