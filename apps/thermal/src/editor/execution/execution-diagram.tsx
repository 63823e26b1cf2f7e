/*
 * Shows the scheme that matches a layer's kind and execution, with the kind's label above it. The
 * picture is looked up by a key derived from the layer.
 */
import type { EnvelopeLayer } from '@marlox/thermal-core'
import { executionImages } from '../../texts/execution-images.ts'
import { layerKindLabel } from '../../texts/layer-kinds.ts'

/** The picture of the make-up that the layer will have. */
export function ExecutionDiagram({ layer }: { layer: EnvelopeLayer }) {
  const image = executionImages[pictureOf(layer)]
  return (
    <section className="thermal-execution-diagram" aria-label="Схема выбранного исполнения слоя">
      <h3>
        <span>Схема исполнения</span> <b>{layerKindLabel(layer.kind)}</b>
      </h3>
      <img src={image.path} alt={image.alt} draggable={false} />
    </section>
  )
}

/**
 * A cross-frame gets the crossed picture only if its execution holds cross members; without them
 * it falls back to the plain frame.
 */
function pictureOf({ kind, execution }: EnvelopeLayer): keyof typeof executionImages {
  if (kind === 'cross-frame' && execution?.mode === 'frame' && execution.cross) return 'frame-cross'
  if (kind === 'frame' || kind === 'cross-frame') return 'frame'
  return kind === 'masonry' || kind === 'log' ? kind : 'solid'
}
