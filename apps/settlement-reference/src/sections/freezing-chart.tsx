/*
 * Draws the section's values as horizontal bars, one row of 44 units for each, with the figure or
 * a note behind the bar.
 */
import { DEEPEST_FREEZING_M, type ReferenceSection } from '@marlox/climate-selector'
import styles from './freezing-chart.module.css'
import { formatReferenceValue } from './section-texts.ts'

/**
 * Matched to the section's values by position, so the order here must follow theirs; their own
 * labels serve only as keys.
 */
const ROWS = [
  'Глины / суглинки',
  'Супесь / мелкий песок',
  'Средний / крупный песок',
  'Крупнообломочный грунт',
]

/** Width of the bar of the greatest depth that the chart shows. */
const WIDEST_BAR = 300

export function FreezingChart({ section }: { section: ReferenceSection }) {
  return (
    <svg
      viewBox="0 0 560 220"
      role="img"
      aria-label="Глубина сезонного промерзания по четырём группам грунтов, метры"
      className={styles.chart}
    >
      {section.values.map(({ label, value }, n) => {
        // Half of the greatest depth gives a bar of 150. A value that is not a number gets no bar,
        // and its text moves to where the bar would begin.
        const width = typeof value === 'number' ? (value / DEEPEST_FREEZING_M) * WIDEST_BAR : undefined
        return (
          <g key={label}>
            <text x={4} y={30 + 44 * n}>
              {ROWS[n]}
            </text>
            {width !== undefined && <rect x={170} y={17 + 44 * n} width={width} height={21} rx={3} />}
            <text x={width === undefined ? 175 : 179 + width} y={31 + 44 * n} className={styles.depth}>
              {value === null ? 'Теплотехнический расчёт' : `${formatReferenceValue(value)} м`}
            </text>
          </g>
        )
      })}
      <text x={170} y={208} className="ui-note">
        Оценка при указанных условиях применимости
      </text>
    </svg>
  )
}
