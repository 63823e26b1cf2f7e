import { type EnvelopeLayer, hasExecutionKind, isGapLayer } from '@marlox/thermal-core'
import type { PageDialog } from '../editor/layers/layer-actions.ts'

/** The dialog for a layer that is chosen as a whole, as in the section diagram. */
export function layerDialog(layer: EnvelopeLayer): PageDialog {
  const layerId = layer.id
  if (hasExecutionKind(layer)) return { kind: 'execution', layerId }
  if (layer.kind === 'membrane') return { kind: 'membrane', layerId }
  return { kind: isGapLayer(layer) ? 'replace' : 'details', layerId }
}
