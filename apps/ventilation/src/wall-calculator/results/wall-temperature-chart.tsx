/*
 * Draws the temperature through the construction as an SVG line with a grid. `temperatureLine`
 * supplies the points and their bounds, which are scaled into a fixed plot area. The points are
 * spaced evenly by index, not by layer thickness.
 */
import { temperatureLine } from '../temperature-line.ts'
import type { Calculated } from '../wall-calculation.ts'
import { formatWallNumber } from '../wall-numbers.ts'
import styles from './wall-temperature-chart.module.css'

const TITLE = 'Распределение температуры по толщине конструкции'
/**
 * In units of the `viewBox`: the plot ends at x = 652 and y = 178, which leaves room for the point
 * labels at y = 200.
 */
const PLOT = { left: 42, top: 18, width: 610, height: 160 }
/**
 * Added above and below, so the span is at least 4 even if the temperatures are equal, and the
 * scaling cannot divide by zero.
 */
const MARGIN_K = 2
const GRID_SHARES = [0, 0.25, 0.5, 0.75, 1]

export function WallTemperatureChart(calculated: Calculated) {
  const { temperatures, lowest, highest } = temperatureLine(calculated)
  const top = highest + MARGIN_K
  // With bounds of 20 and −23, `top` is 22 and the span 47, so a point at 20° lies at 18 + 2 / 47
  // · 160 ≈ 24.8.
  const span = top - (lowest - MARGIN_K)
  const last = temperatures.length - 1
  // A stored construction may come with an empty temperature.
  const points = (Number.isFinite(span) ? temperatures : []).map((temperatureC, index) => ({
    x: PLOT.left + (index * PLOT.width) / Math.max(1, last),
    y: PLOT.top + ((top - temperatureC) / span) * PLOT.height,
    label: index === 0 ? 'Внутри' : index === last ? 'Снаружи' : index,
  }))

  return (
    <svg viewBox="0 0 680 210" role="img" aria-label={TITLE} className={styles.chart}>
      <title>{TITLE}</title>
      {GRID_SHARES.map(share => {
        // SVG's y grows downwards: share 0 is the top line with the highest temperature, share 1
        // the bottom one.
        const y = PLOT.top + PLOT.height * share
        return (
          <g key={share}>
            <line x1={PLOT.left} x2={PLOT.left + PLOT.width} y1={y} y2={y} />
            <text x={35} y={y + 4} textAnchor="end">
              {formatWallNumber(top - share * span, 0)}°
            </text>
          </g>
        )
      })}
      <polyline points={points.map(({ x, y }) => `${x},${y}`).join(' ')} />
      {points.map(({ x, y, label }) => (
        <g key={label}>
          <circle cx={x} cy={y} r={4} />
          <text x={x} y={200} textAnchor="middle">
            {label}
          </text>
        </g>
      ))}
    </svg>
  )
}
