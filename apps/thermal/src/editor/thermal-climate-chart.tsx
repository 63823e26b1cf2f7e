import { type EnvelopeInput, heatingThresholdC, monthlyClimateBars } from '@marlox/thermal-core'
import { classNames, formatFixed, formatSigned } from '@marlox/ui'
import { type KeyboardEvent, memo, useState } from 'react'
import { climateSourceLabel } from '../climate/settlement-climate.ts'

const plot = { left: 25, right: 398, top: 7, height: 47 }

/** The monthly mean temperatures against the threshold of the heating period. */
export const ThermalClimateChart = memo(function ThermalClimateChart({
  climate,
}: Pick<EnvelopeInput, 'climate'>) {
  const [active, setActive] = useState<number>()
  const bars = monthlyClimateBars(climate.monthlyMeanTemperatureC)
  const known = bars.flatMap(bar => bar.temperatureC ?? [])
  const lower = Math.min(-25, ...known)
  const upper = Math.max(25, ...known)
  const y = (temperatureC: number) => plot.top + ((upper - temperatureC) / (upper - lower)) * plot.height
  const humidity = formatFixed(climate.coldMonthHumidityPct, 0)
  const shown = active === undefined ? undefined : bars[active]

  /** The months are one stop of the Tab key; the arrow keys lead from one to the next. */
  function press(event: KeyboardEvent<SVGElement>) {
    const step = event.key === 'ArrowRight' ? 1 : event.key === 'ArrowLeft' ? -1 : 0
    if (step === 0) return
    event.preventDefault()
    const months = event.currentTarget.querySelectorAll<SVGElement>('.thermal-month-area')
    months[(active ?? 0) + step]?.focus()
  }

  return (
    <figure className="thermal-climate-chart">
      <figcaption>
        <span>Среднемесячная температура</span>
        <output>
          {!shown
            ? 'Год'
            : shown.temperatureC === undefined
              ? `${shown.label} · Нет данных`
              : `${shown.label} · ${formatSigned(shown.temperatureC)} °C · φ хол. месяца: ${humidity} %`}
        </output>
      </figcaption>
      {/* biome-ignore lint/a11y/useSemanticElements: a drawing whose months can be read one by one */}
      <svg
        viewBox="0 0 410 82"
        role="group"
        onKeyDown={press}
        aria-label={`Среднемесячная температура за год. Относительная влажность холодного месяца: ${humidity} процентов. ${climateSourceLabel(climate)}. Линия показывает порог отопительного периода плюс 8 градусов Цельсия.`}
      >
        <line
          className="is-threshold"
          x1={plot.left}
          x2={plot.right}
          y1={y(heatingThresholdC)}
          y2={y(heatingThresholdC)}
        />
        <text x={2} y={y(heatingThresholdC) + 3}>
          +8°
        </text>
        <line x1={plot.left} x2={plot.right} y1={y(0)} y2={y(0)} />
        {bars.map(({ label, temperatureC, isHeatingMonth }, month) => {
          const x = 29 + 31 * month
          const end = temperatureC === undefined ? undefined : y(temperatureC)
          const text =
            temperatureC === undefined
              ? `${label}: нет данных`
              : `${label}: ${formatSigned(temperatureC)} °C${isHeatingMonth ? '; отопительный период' : ''}`
          return (
            <g key={label}>
              <rect
                className={classNames(
                  'thermal-month',
                  end === undefined ? 'is-missing' : isHeatingMonth && 'is-heating',
                )}
                x={x}
                y={end === undefined ? y(0) : Math.min(end, y(0))}
                width={17}
                height={end === undefined ? 2 : Math.max(2.5, Math.abs(end - y(0)))}
                rx={2}
              />
              <text x={x + 8.5} y={73} textAnchor="middle">
                {label}
              </text>
              {/* biome-ignore lint/a11y/noStaticElementInteractions: pointing at a month only reads its value out */}
              <rect
                className="thermal-month-area"
                x={x - 7}
                y={plot.top}
                width={31}
                height={plot.height}
                tabIndex={month === (active ?? 0) ? 0 : -1}
                onPointerEnter={() => setActive(month)}
                onPointerLeave={() => setActive(undefined)}
                onFocus={() => setActive(month)}
                onBlur={() => setActive(undefined)}
              >
                <title>{text}</title>
              </rect>
            </g>
          )
        })}
      </svg>
    </figure>
  )
})
