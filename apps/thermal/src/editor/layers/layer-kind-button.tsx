/*
 * Fills the cell that shows how a layer is built. Layers that are not material layers get an empty
 * placeholder, those with an execution kind a button to the wizard, and the remaining ones a
 * button to the layer's details.
 */
import { type EnvelopeLayer, hasExecutionKind, isMaterialLayer } from '@marlox/thermal-core'
import { IconButton } from '@marlox/ui'
import { LayerKindIcon } from '../../texts/icons.tsx'
import { layerKindLabel } from '../../texts/layer-kinds.ts'

interface LayerKindButtonProps {
  layer: EnvelopeLayer
  onOpenExecution: () => void
  onOpenDetails: () => void
}

/** Shows how the layer is built and opens the editor of that. */
export function LayerKindButton({ layer, onOpenExecution, onOpenDetails }: LayerKindButtonProps) {
  if (!isMaterialLayer(layer)) return <span aria-hidden />
  const label = layerKindLabel(layer.kind)
  // Kinds without an execution can't be edited in the wizard, so their button leads to the details
  // and has a class of its own.
  return hasExecutionKind(layer) ? (
    <IconButton
      label={`Исполнение слоя: ${label}. Открыть мастер исполнения.`}
      tooltip={`Исполнение: ${label}`}
      aria-haspopup="dialog"
      onClick={onOpenExecution}
    >
      <LayerKindIcon kind={layer.kind} />
    </IconButton>
  ) : (
    <IconButton
      label={`${label}: открыть параметры слоя`}
      tooltip={label}
      className="thermal-older-kind"
      onClick={onOpenDetails}
    >
      <LayerKindIcon kind={layer.kind} />
    </IconButton>
  )
}
