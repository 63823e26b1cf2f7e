import type { RequiredResistance } from '@marlox/thermal-core'
import { formatFixed, formatUpTo } from '@marlox/ui'
import type { ResistanceGauge } from '../resistance-gauge.ts'
import { DrawingButton } from './drawing-button.tsx'

const LENGTH = 172

interface ResistanceScaleProps {
  gauge: ResistanceGauge
  required: RequiredResistance
  /** Shows or hides the tooltip, which stands above the rest of the drawing. */
  onExplain: (explained: boolean) => void
  onOpen: () => void
}

/** The resistance against its requirements; opens their analysis. */
export function ResistanceScale({ gauge, required, onExplain, onOpen }: ResistanceScaleProps) {
  const { sanitary, base, conditionalMinimum, conditionalCoefficient } = required
  const reducedPct = formatFixed(conditionalCoefficient * 100, 0)
  return (
    <DrawingButton
      className={`diagram-scale is-${gauge.tone}`}
      transform="translate(258 31)"
      label={`Шкала сопротивления. R санитарное: ${formatFixed(sanitary)} м²·К/Вт. R базовое по СП: ${formatFixed(base)} м²·К/Вт. Минимум при обоснованном снижении: ${formatFixed(conditionalMinimum)} м²·К/Вт (${reducedPct} % от базового). Открыть теплозащиту в подробном анализе.`}
      onActivate={event => {
        event.stopPropagation()
        onExplain(false)
        onOpen()
      }}
      onPointerEnter={() => onExplain(true)}
      onPointerLeave={() => onExplain(false)}
      onFocus={() => onExplain(true)}
      onBlur={() => onExplain(false)}
      onMouseDown={event => event.preventDefault()}
      onKeyDown={event => {
        if (event.key !== 'Escape') return
        event.stopPropagation()
        onExplain(false)
      }}
    >
      <rect className="diagram-scale-track" y={-3.5} width={LENGTH} height={7} rx={3.5} />
      {gauge.actualRatio !== undefined && (
        <rect
          className="diagram-scale-fill"
          y={-3.5}
          width={LENGTH * gauge.actualRatio}
          height={7}
          rx={3.5}
        />
      )}
      <text className="is-axis" y={22}>
        0
      </text>
      <text className="is-axis is-end" x={LENGTH} y={22}>
        {formatFixed(gauge.maximum, 1)}
      </text>
      <Mark
        kind="sanitary"
        ratio={gauge.sanitaryRatio}
        label="Сан."
        y={-12}
        besideRatio={gauge.requiredRatio}
      />
      <Mark kind="required" ratio={gauge.requiredRatio} label="СП" y={-12} />
      <Mark
        kind="conditional"
        ratio={gauge.conditionalRatio}
        label={`${reducedPct} %`}
        y={22}
        besideRatio={0}
      />
      <rect className="diagram-hit" x={-2} y={-14} width={176} height={28} />
    </DrawingButton>
  )
}

interface MarkProps {
  kind: 'sanitary' | 'required' | 'conditional'
  ratio: number | undefined
  label: string
  y: number
  /** Another label of the same line, which this one must not touch. */
  besideRatio?: number
}

/** Between the centres of two labels. */
const LABEL_PITCH = 32

function Mark({ kind, ratio, label, y, besideRatio }: MarkProps) {
  if (ratio === undefined) return null
  const x = LENGTH * ratio
  const beside = besideRatio === undefined ? Number.NEGATIVE_INFINITY : LENGTH * besideRatio
  const labelX = x < beside ? Math.min(x, beside - LABEL_PITCH) : Math.max(x, beside + LABEL_PITCH)
  return (
    <g className={`diagram-scale-mark is-${kind}`}>
      <line x1={x} x2={x} y1={-9} y2={9} />
      <text x={labelX} y={y}>
        {label}
      </text>
    </g>
  )
}

/** The requirements in figures. */
export function ResistanceTooltip({ required, x }: { required: RequiredResistance; x: number }) {
  const { sanitary, base, conditionalMinimum, conditionalCoefficient } = required
  const show = (resistance: number) => `${formatUpTo(resistance, 2)} м²·К/Вт`
  return (
    <g className="diagram-tooltip" transform={`translate(${x} 53)`}>
      <rect width={420} height={88} rx={5} />
      <text x={10} y={19}>
        R санитарное: {show(sanitary)}
      </text>
      <text x={10} y={38}>
        R базовое по СП: {show(base)}
      </text>
      <text x={10} y={57}>
        Минимум ({formatUpTo(conditionalCoefficient * 100, 0)} % от базового): {show(conditionalMinimum)}
      </text>
      <text x={10} y={79} className="is-hint">
        Нажмите, чтобы открыть теплозащиту.
      </text>
    </g>
  )
}
