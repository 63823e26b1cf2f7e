import type { EnvelopeProfilePoint } from '@marlox/thermal-core'
import { formatUpTo } from '@marlox/ui'
import { humidityY, pressureY } from './scales.ts'

interface HoverMarksProps {
  point: EnvelopeProfilePoint
  x: number
  hasMoisture: boolean
  maximumPa: number | undefined
  temperatureY: (temperatureC: number) => number
}

/** Marks the selected depth and the curves there. */
export function HoverMarks({ point, x, hasMoisture, maximumPa, temperatureY }: HoverMarksProps) {
  const { temperatureC, relativeHumidityPct, vaporPressurePa, saturationPressurePa } = point
  const hasPressures =
    maximumPa !== undefined && Number.isFinite(vaporPressurePa) && Number.isFinite(saturationPressurePa)
  const dots = {
    temperature: temperatureC !== undefined ? temperatureY(temperatureC) : undefined,
    humidity: hasMoisture && relativeHumidityPct !== undefined ? humidityY(relativeHumidityPct) : undefined,
    vapor: hasPressures ? pressureY(vaporPressurePa!, maximumPa) : undefined,
    saturation: hasPressures ? pressureY(saturationPressurePa!, maximumPa) : undefined,
  }
  return (
    <g className="diagram-hover">
      <line x1={x} x2={x} y1={66} y2={264} />
      {Object.entries(dots).map(
        ([curve, y]) =>
          Number.isFinite(y) && <circle key={curve} className={`dot-${curve}`} cx={x} cy={y} r={4} />,
      )}
    </g>
  )
}

/** Tells how deep in the construction the selected point lies. */
export function DistanceLabel({ x, distanceMm }: { x: number; distanceMm: number }) {
  return (
    <g className="diagram-distance" transform={`translate(${Math.min(405, Math.max(115, x - 140))} 52)`}>
      <rect width={280} height={19} rx={3} />
      <text x={140} y={14.5}>
        От внутренней поверхности: {formatUpTo(distanceMm, 0)} мм
      </text>
    </g>
  )
}
