import type { EnvelopeProfilePoint } from '@marlox/thermal-core'
import { formatUpTo } from '@marlox/ui'
import { diagramTooltipPosition } from './diagram-geometry.ts'

interface DiagramHoverCardProps {
  point: EnvelopeProfilePoint
  hasPressure: boolean
  /** Where the card hangs, in the drawing's units. */
  x: number
  y: number
}

/** The values at the selected depth. */
export function DiagramHoverCard({ point, hasPressure, x, y }: DiagramHoverCardProps) {
  const { temperatureC, relativeHumidityPct, vaporPressurePa, saturationPressurePa } = point
  const sign = temperatureC !== undefined && temperatureC > 0 ? '+' : ''
  return (
    <div className="diagram-card" style={diagramTooltipPosition(x, y)}>
      <b>{point.layerName}</b>
      {point.excludedFromCalculation ? (
        <p>За вентзазором: тепловой и влажностный расчёт не выполняется.</p>
      ) : (
        <dl>
          <div className="is-temperature">
            <dt>Температура в конструкции</dt>
            <dd>
              {sign}
              {formatUpTo(temperatureC, 1)} °C
            </dd>
          </div>
          {hasPressure && (
            <>
              <div className="is-humidity">
                <dt>Относительная влажность</dt>
                <dd>{formatUpTo(relativeHumidityPct, 1)} %</dd>
              </div>
              <div className="is-vapor">
                <dt>Расчётное давление p</dt>
                <dd>{formatUpTo(vaporPressurePa, 2)} Па</dd>
              </div>
              <div className="is-saturation">
                <dt>Предельное давление E</dt>
                <dd>{formatUpTo(saturationPressurePa, 2)} Па</dd>
              </div>
            </>
          )}
        </dl>
      )}
    </div>
  )
}
