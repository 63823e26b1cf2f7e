/*
 * Shows a section's monthly climate as a temperature curve with a table of the source figures
 * below it. Temperatures are required, and without them a note stands alone; the pressure row is
 * added when there is a series for it. Chart and table both match values to months by position,
 * starting with January.
 */
import type { ReferenceSection } from '@marlox/climate-selector'
import styles from './monthly-climate.module.css'
import { SectionTable } from './section-table.tsx'
import { formatReferenceValue } from './section-texts.ts'

const MONTHS = ['Янв', 'Фев', 'Мар', 'Апр', 'Май', 'Июн', 'Июл', 'Авг', 'Сен', 'Окт', 'Ноя', 'Дек']

/** A label reaches so far towards the months beside its own. */
const LABEL_REACH = 0.4

export function MonthlyClimate({ section }: { section: ReferenceSection }) {
  const temperatures = section.climate?.monthlyMeanTemperatureC
  const pressures = section.climate?.monthlyVaporPressureHpa
  if (!temperatures?.length) {
    return <p className="ui-note">Месячный ряд температур в этом профиле отсутствует.</p>
  }
  return (
    <div>
      <TemperatureChart temperatures={temperatures} />
      <div className={styles.months}>
        <SectionTable>
          <caption>Исходные среднемесячные значения</caption>
          <thead>
            <tr>
              <th scope="col">Показатель</th>
              {MONTHS.map(month => (
                <th key={month} scope="col" className="is-number">
                  {month}
                </th>
              ))}
            </tr>
          </thead>
          <tbody>
            <MonthlyRow title="Температура, °C" values={temperatures} />
            {pressures && <MonthlyRow title="Парциальное давление пара, гПа" values={pressures} />}
          </tbody>
        </SectionTable>
      </div>
    </div>
  )
}

/**
 * Goes through the months and not the values, so a short series still fills twelve cells and the
 * columns stay aligned.
 */
function MonthlyRow({ title, values }: { title: string; values: number[] }) {
  return (
    <tr>
      <th scope="row">{title}</th>
      {MONTHS.map((month, i) => (
        <td key={month} className="is-number">
          {formatReferenceValue(values[i])}
        </td>
      ))}
    </tr>
  )
}

function TemperatureChart({ temperatures }: { temperatures: number[] }) {
  // Zero is always within the range, so that its line can be drawn, and the margin of 3 on both
  // sides keeps the range from being empty when all values are 0.
  const lowest = Math.min(0, ...temperatures) - 3
  const highest = Math.max(0, ...temperatures) + 3
  // SVG counts y downwards. For temperatures from -10 to 20 the range is -13 to 23, which puts 20
  // at about 35.8 and 0 at about 108.
  const yOf = (temperature: number) => 155 - ((temperature - lowest) / (highest - lowest)) * 130
  const heights = temperatures.map(yOf)
  const points = heights.map((y, i) => ({
    month: MONTHS[i],
    temperature: temperatures[i],
    x: 30 + 43 * i,
    y,
    labelY: y - 9 - riseUnderLabel(y, [heights[i - 1], heights[i + 1]]),
  }))
  // The order is the painting order: the boxes behind the labels cover the zero line but not the
  // curve, which comes after them.
  return (
    <svg
      viewBox="0 0 520 185"
      role="img"
      aria-label="Среднемесячная температура воздуха, градусы Цельсия"
      className={styles.chart}
    >
      <line x1={25} x2={505} y1={yOf(0)} y2={yOf(0)} />
      {/* The zero line keeps away from the labels: beside a figure its dash would read as a minus. */}
      {points.map(({ month, x, labelY }) => (
        <rect key={month} x={x - 24} y={labelY - 13} width={48} height={18} />
      ))}
      <polyline points={points.map(({ x, y }) => `${x},${y}`).join(' ')} />
      {points.map(({ month, temperature, x, y, labelY }) => (
        <g key={month}>
          <circle cx={x} cy={y} r={3} />
          <text x={x} y={labelY}>
            {`${formatReferenceValue(temperature)}°`}
          </text>
          <text x={x} y={179} className="ui-note">
            {month}
          </text>
        </g>
      ))}
    </svg>
  )
}

/** How far the curve climbs from a point before it leaves the width of the point's label. */
function riseUnderLabel(y: number, neighbours: (number | undefined)[]): number {
  // A neighbour higher on the chart has the smaller y: from 100 to 60 the label rises by 0.4 × 40
  // = 16. Lower neighbours, and the missing ones at either end, add nothing.
  return LABEL_REACH * Math.max(0, ...neighbours.map(neighbour => y - (neighbour ?? y)))
}
