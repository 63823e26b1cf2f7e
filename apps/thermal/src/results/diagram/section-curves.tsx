import { type EnvelopeProfile, type EnvelopeResult, type PressurePlot, plotPoint } from '@marlox/thermal-core'
import { DIAGRAM_PLOT_BOX } from './diagram-geometry.ts'
import { distanceX, humidityY, type LayerBand, saturationY } from './scales.ts'

const { x: left, y: top, width, height } = DIAGRAM_PLOT_BOX

interface SectionCurvesProps {
  profile: EnvelopeProfile
  plot: PressurePlot | undefined
  result: EnvelopeResult
  bands: LayerBand[]
  temperatureY: (temperatureC: number) => number
}

/** What happens through the thickness: condensation, temperature, humidity and both vapour pressures. */
export function SectionCurves({ profile, plot, result, bands, temperatureY }: SectionCurvesProps) {
  const { points, condensationZones, totalThicknessMm, hasTemperature, hasMoisture } = profile
  const curve = (quantity: 'temperatureC' | 'relativeHumidityPct', y: (value: number) => number) =>
    points
      .filter(point => Number.isFinite(point[quantity]))
      .map(point => plotPoint(distanceX(point.distanceMm, totalThicknessMm), y(point[quantity]!)))
      .join(' ')
  return (
    <g className="diagram-curves">
      {condensationZones.map(({ fromMm, toMm }) => {
        const x = distanceX(fromMm, totalThicknessMm)
        return (
          <rect
            key={fromMm}
            className="diagram-condensation"
            x={x}
            y={top}
            width={Math.max(2, distanceX(toMm, totalThicknessMm) - x)}
            height={height}
          />
        )
      })}
      <line className="diagram-saturation" x1={left} x2={left + width} y1={saturationY} y2={saturationY} />
      <text className="diagram-saturation-label" x={693} y={saturationY + 4}>
        <title>100 % относительной влажности</title>
        100%
      </text>
      {hasTemperature && (
        <polyline className="curve-temperature" points={curve('temperatureC', temperatureY)} />
      )}
      {hasMoisture ? (
        <polyline className="curve-humidity" points={curve('relativeHumidityPct', humidityY)} />
      ) : (
        <MoistureNotice lines={missingMoisture(result)} />
      )}
      {plot && (
        <>
          <PressureCurve
            className="curve-vapor"
            points={plot.vaporPoints}
            label="Расчётное давление пара p, Па"
          />
          <PressureCurve
            className="curve-saturation"
            points={plot.saturationPoints}
            label="Предельное давление пара E при местной температуре, Па"
          />
        </>
      )}
      {bands
        .filter(({ layer, width }) => layer.kind === 'membrane' && width === 0)
        .map(({ layer, x }) => (
          <line key={layer.id} className="diagram-membrane" x1={x} x2={x} y1={top} y2={top + height} />
        ))}
    </g>
  )
}

function PressureCurve({ label, ...line }: { label: string; className: string; points: string }) {
  // biome-ignore lint/a11y/noInteractiveElementToNoninteractiveRole: a line is no control
  return <polyline {...line} role="img" aria-label={label} />
}

/** Why there is no humidity to draw. */
function missingMoisture({ valid, diagnostics }: EnvelopeResult): string[] {
  if (!valid) return ['Влажностный разрез не рассчитан', 'Исправьте ошибки расчёта']
  const told = new Set(diagnostics.map(({ code }) => code))
  if (told.has('VAPOR_TEMPERATURE_RANGE'))
    return ['Влажностный разрез недоступен', 'Температура вне диапазона −65…+45 °C']
  return [
    told.has('MISSING_VAPOR')
      ? 'Нет данных по паропроницаемости'
      : 'Недостаточно данных для влажностного разреза',
  ]
}

function MoistureNotice({ lines }: { lines: string[] }) {
  return (
    <g className="diagram-notice">
      <rect x={210} y={78} width={380} height={lines.length * 17 + 8} />
      {lines.map((line, index) => (
        <text key={line} x={400} y={95 + 17 * index}>
          {line}
        </text>
      ))}
    </g>
  )
}
