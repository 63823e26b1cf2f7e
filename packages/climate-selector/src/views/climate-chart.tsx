import { classNames } from '@marlox/ui'
import { type KeyboardEvent, useState } from 'react'
import { type ClimateBar, HEATING_THRESHOLD_C, monthlyClimateBars } from '../climate-bars.ts'
import styles from './climate-chart.module.css'

const PLOT = { left: 25, right: 398, top: 7, height: 47 }

interface ClimateChartProps {
  /** January first. */
  monthlyMeanTemperatureC: readonly number[] | undefined
  /** Accessible name of the drawing. */
  label: string
  /** What the heading reads while a month is pointed at. */
  readout: (month: ClimateBar) => string
  /** Accessible name of a month. */
  monthLabel: (month: ClimateBar) => string
}

/** The monthly mean temperatures against the threshold of the heating period. */
export function ClimateChart({ monthlyMeanTemperatureC, label, readout, monthLabel }: ClimateChartProps) {
  const [active, setActive] = useState<number>()
  const bars = monthlyClimateBars(monthlyMeanTemperatureC)
  const known = bars.flatMap(bar => bar.temperatureC ?? [])
  const lower = Math.min(-25, ...known)
  const upper = Math.max(25, ...known)
  const y = (temperatureC: number) => PLOT.top + ((upper - temperatureC) / (upper - lower)) * PLOT.height
  const shown = active === undefined ? undefined : bars[active]

  /** The months are one stop of the Tab key; the arrow keys lead from one to the next. */
  function press(event: KeyboardEvent<SVGElement>) {
    const step = event.key === 'ArrowRight' ? 1 : event.key === 'ArrowLeft' ? -1 : 0
    if (step === 0) return
    event.preventDefault()
    const months = event.currentTarget.querySelectorAll<SVGElement>('[tabindex]')
    months[(active ?? 0) + step]?.focus()
  }

  return (
    <figure className={styles.chart}>
      <figcaption>
        <span>Среднемесячная температура</span>
        <output>{shown ? readout(shown) : 'Год'}</output>
      </figcaption>
      {/* biome-ignore lint/a11y/useSemanticElements: a drawing whose months can be read one by one */}
      <svg viewBox="0 0 410 82" role="group" onKeyDown={press} aria-label={label}>
        <line
          className={styles.threshold}
          x1={PLOT.left}
          x2={PLOT.right}
          y1={y(HEATING_THRESHOLD_C)}
          y2={y(HEATING_THRESHOLD_C)}
        />
        <text x={2} y={y(HEATING_THRESHOLD_C) + 3}>
          +8°
        </text>
        <line x1={PLOT.left} x2={PLOT.right} y1={y(0)} y2={y(0)} />
        {bars.map((bar, month) => {
          const { temperatureC, isHeatingMonth } = bar
          const x = 29 + 31 * month
          const end = temperatureC === undefined ? undefined : y(temperatureC)
          return (
            <g key={bar.label}>
              <rect
                className={classNames(
                  styles.month,
                  end === undefined ? styles.missing : isHeatingMonth && styles.heating,
                )}
                x={x}
                y={end === undefined ? y(0) : Math.min(end, y(0))}
                width={17}
                height={end === undefined ? 2 : Math.max(2.5, Math.abs(end - y(0)))}
                rx={2}
              />
              <text x={x + 8.5} y={73} textAnchor="middle">
                {bar.label}
              </text>
              {/* biome-ignore lint/a11y/noStaticElementInteractions: pointing at a month only reads its value out */}
              <rect
                className={styles.area}
                x={x - 7}
                y={PLOT.top}
                width={31}
                height={PLOT.height}
                tabIndex={month === (active ?? 0) ? 0 : -1}
                onPointerEnter={() => setActive(month)}
                onPointerLeave={() => setActive(undefined)}
                onFocus={() => setActive(month)}
                onBlur={() => setActive(undefined)}
              >
                <title>{monthLabel(bar)}</title>
              </rect>
            </g>
          )
        })}
      </svg>
    </figure>
  )
}
