import type { MoistureHistory } from '@marlox/thermal-core'
import { formatSignificant } from '@marlox/ui'
import { type KeyboardEvent, type PointerEvent, useState } from 'react'
import { historyMonthLabel } from '../texts/months.ts'
import { historyChartBox as box, historyMonthX, historyValueY } from './history-scales.ts'

const right = box.plotX + box.plotWidth
const GRID_MONTHS = [0, 12, 24, 36, 48, 60]
const WIDEST_TIP = 360

/** A month being read, and where its tooltip stands in the chart, px. */
interface Reading {
  month: number
  left: number
  top: number
}

interface MoistureHistoryChartProps {
  name: string
  history: MoistureHistory
}

/** The condensate that the whole construction holds, month by month over five equal years. */
export function MoistureHistoryChart({ name, history }: MoistureHistoryChartProps) {
  const [reading, setReading] = useState<Reading>()
  if (!history.available)
    return (
      <p role="status" className="ui-message history-missing">
        Для графика накопления нужны корректные параметры слоёв и климат за все 12 месяцев.
      </p>
    )

  const { totalKgM2 } = history
  const largest = Math.max(...totalKgM2)
  const scaleTop = Math.max(largest, 0.01) * 1.12
  const y = (value: number) => historyValueY(value, scaleTop)
  const curve = totalKgM2.map((total, month) => `${historyMonthX(month)},${y(total)}`).join(' ')
  const readByKey = (month: number) => setReading({ month, left: 0, top: 50 })

  function pointAt(event: PointerEvent<HTMLElement>) {
    const chart = event.currentTarget.getBoundingClientRect()
    const x = event.clientX - chart.left
    const month = Math.round((((x / chart.width) * box.width - box.plotX) / box.plotWidth) * box.months)
    setReading({
      month: Math.min(box.months, Math.max(0, month)),
      left: Math.max(0, Math.min(x + 12, chart.width - Math.min(WIDEST_TIP, chart.width))),
      top: event.clientY - chart.top + 18,
    })
  }

  function move(event: KeyboardEvent) {
    const from = reading?.month ?? 0
    const month = { ArrowLeft: from - 1, ArrowRight: from + 1, Home: 0, End: box.months }[event.key]
    if (month === undefined) return
    event.preventDefault()
    readByKey(Math.min(box.months, Math.max(0, month)))
  }

  return (
    <div className="history">
      <header>
        <h3>{name}</h3>
        <span>5 лет · 60 месяцев</span>
      </header>
      <div className="history-chart" onPointerMove={pointAt} onPointerLeave={() => setReading(undefined)}>
        <svg
          viewBox={`0 0 ${box.width} ${box.height}`}
          role="img"
          // biome-ignore lint/a11y/noNoninteractiveTabindex: the keys read the chart month by month
          tabIndex={0}
          aria-label={`Накопление влаги всей конструкции «${name}» за 60 месяцев. Максимум ${formatSignificant(largest)} кг на квадратный метр.`}
          onFocus={() => {
            if (!reading) readByKey(0)
          }}
          onBlur={() => setReading(undefined)}
          onKeyDown={move}
        >
          {GRID_MONTHS.map(month => (
            <g key={month}>
              <line x1={historyMonthX(month)} x2={historyMonthX(month)} y1={box.plotTop} y2={box.baseline} />
              <text x={historyMonthX(month)} y={228} textAnchor="middle">
                {month === 0 ? 'Начало' : `${month} мес.`}
              </text>
            </g>
          ))}
          {[0, scaleTop / 2, scaleTop].map(value => (
            <g key={value}>
              <line x1={box.plotX} x2={right} y1={y(value)} y2={y(value)} />
              <text x={50} y={y(value) + 4} textAnchor="end">
                {formatSignificant(value)}
              </text>
            </g>
          ))}
          <text x={box.plotX} y={16}>
            Накопленная влага, кг/м²
          </text>
          <polygon points={`${box.plotX},${box.baseline} ${curve} ${right},${box.baseline}`} />
          <polyline points={curve} />
          {reading && (
            <g className="history-reading">
              <line
                x1={historyMonthX(reading.month)}
                x2={historyMonthX(reading.month)}
                y1={box.plotTop}
                y2={box.baseline}
              />
              <circle cx={historyMonthX(reading.month)} cy={y(totalKgM2[reading.month]!)} r={3.5} />
            </g>
          )}
        </svg>
        <div role="status">{reading && <MonthTip reading={reading} history={history} />}</div>
      </div>
      <p>
        Наведите на график, чтобы увидеть влагу по материалам. Климатический год повторяется; остаток
        переносится. Исходная влажность и перенос жидкой воды не учитываются.
      </p>
    </div>
  )
}

/** With the first letter of every word in upper case. */
function capitalized(text: string): string {
  return text.replace(/(?<!\S)\p{L}/gu, letter => letter.toUpperCase())
}

function MonthTip({ reading, history }: { reading: Reading; history: MoistureHistory }) {
  const { month, left, top } = reading
  const amount = (kgM2: number | undefined) => `${formatSignificant(kgM2)} кг/м²`
  return (
    <div className="history-tip" style={{ left, top }}>
      <b>{capitalized(historyMonthLabel(month))}</b>
      <dl>
        <div className="is-total">
          <dt>Всего в конструкции</dt>
          <dd>{amount(history.totalKgM2[month])}</dd>
        </div>
        {history.layers.map(layer => (
          <div key={layer.id}>
            <dt>{layer.name}</dt>
            <dd>{amount(layer.historyKgM2[month])}</dd>
          </div>
        ))}
      </dl>
      <small>Расчётный конденсат. На границах условно делится поровну между соседними материалами.</small>
    </div>
  )
}
