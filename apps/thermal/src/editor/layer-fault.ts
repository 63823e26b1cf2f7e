import type { EnvelopeResult } from '@marlox/thermal-core'

/** What keeps the layer from being calculated, in words. */
export function layerFault({ diagnostics }: EnvelopeResult, layerId: string): string | undefined {
  return diagnostics.find(diagnostic => diagnostic.level === 'error' && diagnostic.layerId === layerId)
    ?.message
}
