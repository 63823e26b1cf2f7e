import { formatMillimetres } from '../../texts/numbers.ts'
import { DIAGRAM_PLOT_BOX } from './diagram-geometry.ts'
import { DrawingButton } from './drawing-button.tsx'
import type { LayerBand, MarkerPlace } from './scales.ts'

const { y: top, height } = DIAGRAM_PLOT_BOX

interface SectionLayerProps {
  band: LayerBand
  marker: MarkerPlace
  /** Markers of narrow neighbours stand at two heights. */
  raised: boolean
  hatchPrefix: string
  onChoose: (layerId: string) => void
  onHighlight: (layerId: string | undefined) => void
}

/** One layer of the section, with the marker that opens it. */
export function SectionLayer({
  band,
  marker,
  raised,
  hatchPrefix,
  onChoose,
  onHighlight,
}: SectionLayerProps) {
  const { layer, number, x, width, color, pattern } = band
  const { center, reach } = marker
  const markerY = raised ? 283 : 297
  const highlight = () => onHighlight(layer.id)
  const release = () => onHighlight(undefined)
  return (
    <g>
      <rect className="diagram-band" x={x} y={top} width={width} height={height} fill={color} stroke={color}>
        <title>{`${layer.name}: ${formatMillimetres(layer.thicknessMm)}.`}</title>
      </rect>
      {pattern !== 'none' && (
        <rect
          className="diagram-hatch"
          x={x}
          y={top}
          width={width}
          height={height}
          fill={`url(#${hatchPrefix}-${pattern})`}
        />
      )}
      <DrawingButton
        className="diagram-marker"
        label={`${layer.name}. Слой ${number}. Открыть свойства слоя.`}
        onActivate={() => onChoose(layer.id)}
        onPointerEnter={highlight}
        onPointerLeave={release}
        onFocus={highlight}
        onBlur={release}
      >
        <rect className="diagram-hit" {...reach} y={258} height={46} />
        <line x1={x + width / 2} x2={center} y1={261} y2={markerY - 10} stroke={color} />
        <circle cx={center} cy={markerY} r={11} stroke={color} />
        <text x={center} y={markerY + 5}>
          {number}
        </text>
      </DrawingButton>
    </g>
  )
}
