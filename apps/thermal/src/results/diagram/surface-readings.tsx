import type { EnvelopeInput, EnvelopeResult } from '@marlox/thermal-core'
import { formatFixed, formatGiven, formatGivenSigned, formatSigned, MISSING_VALUE } from '@marlox/ui'
import { outsideTemperatureSource } from '../../model/outside-conditions.ts'
import { type SurfaceCondensation, surfaceTemperatures } from '../surface-condensation.ts'
import { saturationY } from './scales.ts'

/** The air on both sides. */
export function AirReadings({ input }: { input: EnvelopeInput }) {
  return (
    <>
      <g className="diagram-air is-inside">
        <text x={12} y={22}>
          ВНУТРИ
        </text>
        <text className="diagram-air-temperature" x={12} y={45}>
          {formatGivenSigned(input.insideTemperatureC, 0)}°
        </text>
      </g>
      <g className="diagram-air is-outside">
        <text x={788} y={22}>
          СНАРУЖИ
        </text>
        <text className="diagram-air-temperature" x={788} y={45}>
          {formatGiven(input.outsideTemperatureC)}°
        </text>
        {outsideTemperatureSource(input) === 'five-day' && (
          <text y={62}>
            <tspan x={788}>Холодная</tspan>
            <tspan x={788} dy={15}>
              пятидневка
            </tspan>
          </text>
        )}
      </g>
    </>
  )
}

const SURFACE_LINES: Readonly<Record<SurfaceCondensation['tone'], string[]>> = {
  unavailable: ['Нет данных'],
  safe: ['Конденсации', 'на поверхности', 'нет'],
  warning: ['Конденсация', 'на поверхности', 'возможна'],
  danger: ['Конденсация', 'на поверхности', 'есть'],
}

/** Between the centres of two lines of text. */
const LINE_PITCH = 19

/** A warm outer surface stands at the height of the label "100%": its reading steps aside. */
function besideSaturationLabel(y: number): number {
  return y < saturationY ? Math.min(y, saturationY - LINE_PITCH) : Math.max(y, saturationY + LINE_PITCH)
}

interface SurfaceReadingsProps {
  result: EnvelopeResult
  check: SurfaceCondensation
  temperatureY: (temperatureC: number) => number
}

/** The temperatures of both surfaces, and whether water condenses on the inner one. */
export function SurfaceReadings({ result, check, temperatureY }: SurfaceReadingsProps) {
  const { insideC, outsideC } = surfaceTemperatures(result)
  const y = (temperatureC: number | undefined) =>
    temperatureC !== undefined && Number.isFinite(temperatureC) ? temperatureY(temperatureC) : 149
  const shown = (temperatureC: number | undefined) =>
    result.valid && Number.isFinite(temperatureC) ? `${formatSigned(temperatureC, 1)} °C` : MISSING_VALUE
  const lines = SURFACE_LINES[check.tone]
  const humidity = check.relativeHumidityPct
  const inner = 'Внутренняя поверхность конструкции'
  const outer = 'Наружная поверхность конструкции'
  return (
    <>
      <text className="diagram-surface is-inside" x={111} y={y(insideC)} aria-label={inner}>
        <title>{inner}</title>
        {shown(insideC)}
      </text>
      <text
        className="diagram-surface is-outside"
        x={695}
        y={besideSaturationLabel(y(outsideC))}
        aria-label={outer}
      >
        <title>{outer}</title>
        {shown(outsideC)}
      </text>
      {/* biome-ignore lint/a11y/noInteractiveElementToNoninteractiveRole: a drawn group is no control */}
      <g
        className={`diagram-surface-check is-${check.tone}`}
        transform={`translate(0 ${y(insideC) + 10})`}
        role="img"
        aria-label={`Конденсация на внутренней поверхности: ${check.label}`}
      >
        <title>
          {humidity === undefined
            ? 'Недостаточно данных для проверки внутренней поверхности'
            : `Влажность воздуха у внутренней поверхности: ${formatFixed(Math.min(100, humidity), 1)} %. По расчётной температуре поверхности и влажности в помещении.`}
        </title>
        <rect x={1} width={112} height={lines.length * 15 + 6} rx={2} />
        {lines.map((line, index) => (
          <text key={line} x={111} y={15 * (index + 1)}>
            {line}
          </text>
        ))}
      </g>
    </>
  )
}
