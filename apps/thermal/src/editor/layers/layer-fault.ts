import type { EnvelopeDiagnostic, EnvelopeResult } from '@marlox/thermal-core'

/** What keeps the layer from being calculated. */
export function layerFault({ diagnostics }: EnvelopeResult, layerId: string): EnvelopeDiagnostic | undefined {
  return diagnostics.find(diagnostic => diagnostic.level === 'error' && diagnostic.layerId === layerId)
}
