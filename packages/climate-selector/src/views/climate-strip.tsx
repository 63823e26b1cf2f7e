import { Button, parseNumberField, wordAfter } from '@marlox/ui'
import { SlidersHorizontal } from 'lucide-react'
import type { ReactNode } from 'react'
import styles from './climate-strip.module.css'

interface ClimateStripProps {
  /** The settlement box. */
  search: ReactNode
  region: string
  /** Text of the button beside the region. */
  parametersLabel?: string
  onParameters: () => void
  /** For a page whose button opens a paragraph in the strip instead of a dialog. */
  details?: { open: boolean; text: string }
  /** Where the climate comes from, or why there is none. */
  source: string
  /** The tooltip of that line. */
  qualityNote: string
  /** The values as the page writes them, without their units; one that is absent reads "Н/Д". */
  values: {
    coldFiveDay?: string
    periodMean?: string
    periodDays?: string
    degreeDays?: string
    inside: string
  }
  periodNote: string
  /** The chart, and whatever else the page adds to the strip. */
  children: ReactNode
}

/** Where a calculator's climate comes from, and the design values taken from it. */
export function ClimateStrip({
  search,
  region,
  parametersLabel = 'Параметры климата',
  onParameters,
  details,
  source,
  qualityNote,
  values,
  periodNote,
  children,
}: ClimateStripProps) {
  const daysWord = wordAfter(parseNumberField(values.periodDays ?? ''), 'сутки', 'суток', 'суток')
  const figures = [
    ['Холодная пятидневка', values.coldFiveDay, '°C', 'обеспеченность 0,92'],
    ['Средняя за период', values.periodMean, '°C', 'tср ≤ +8 °C'],
    ['Длительность периода', values.periodDays, daysWord, periodNote],
    ['ГСОП', values.degreeDays, '°C·сут', `при tв = ${values.inside} °C`],
  ]
  return (
    <section className={`ui-panel ${styles.strip}`} aria-label="Климатические данные расчёта">
      <div className={styles.settlement}>
        <span className="ui-field-caption">Населённый пункт</span>
        {search}
        <span className={styles.region} title={region}>
          {region}
        </span>
        <Button
          variant="link"
          className={styles.parameters}
          aria-expanded={details?.open}
          onClick={onParameters}
        >
          <SlidersHorizontal size={12} aria-hidden /> {parametersLabel}
        </Button>
        <small title={qualityNote || undefined}>{source}</small>
      </div>
      {figures.map(([caption, value, unit, note]) => (
        <p key={caption} className={styles.figure}>
          <span className="ui-field-caption">{caption}</span>
          <span>
            <b>{value ?? 'Н/Д'}</b> {value && unit}
          </span>
          <small>{note}</small>
        </p>
      ))}
      {children}
      {details?.open && <p className={styles.details}>{details.text}</p>}
    </section>
  )
}
