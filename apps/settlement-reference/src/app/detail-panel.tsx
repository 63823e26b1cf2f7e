import type {
  ReferenceManifest,
  ReferenceSection,
  ReferenceSource,
  SettlementPlace,
} from '@marlox/climate-selector'
import { classNames, Disclosure, IconButton } from '@marlox/ui'
import { X } from 'lucide-react'
import { type RefObject, useLayoutEffect } from 'react'
import { FreezingChart } from '../sections/freezing-chart.tsx'
import { GeologyProcesses } from '../sections/geology-processes.tsx'
import { LightCoefficients } from '../sections/light-coefficients.tsx'
import { MoistureConditions } from '../sections/moisture-conditions.tsx'
import { MonthlyClimate } from '../sections/monthly-climate.tsx'
import {
  formatReferenceValue,
  METHOD_LABELS,
  SECTION_TITLES,
  STATUS_LABELS,
  unbroken,
} from '../sections/section-texts.ts'
import { SourceLink } from '../sections/source-link.tsx'
import styles from './detail-panel.module.css'

interface DetailPanelProps {
  ref: RefObject<HTMLElement | null>
  section: ReferenceSection
  manifest: ReferenceManifest
  place: SettlementPlace
  mapLayer: string
  /** No map stands beside it. */
  wide: boolean
  onProcess: (process: number) => void
  onClose: () => void
}

/** Everything that is known of one section, or of the geological process whose map is shown. */
export function DetailPanel({
  ref,
  section,
  manifest,
  place,
  mapLayer,
  wide,
  onProcess,
  onClose,
}: DetailPanelProps) {
  const process = section.geology?.processes.find(({ layer }) => layer === mapLayer)
  const title = process?.title ?? SECTION_TITLES[section.id]
  const { status } = process ?? section
  const sourceIds = process ? [process.source] : section.sources
  const sources = sourceIds.flatMap(id => manifest.sources.find(source => source.id === id) ?? [])

  useLayoutEffect(() => {
    const panel = ref.current!
    const opener = document.activeElement
    return () => {
      const hadFocus = panel.contains(document.activeElement)
      if (hadFocus && opener instanceof HTMLElement) opener.focus({ preventScroll: true })
    }
  }, [ref])

  return (
    <section
      ref={ref}
      tabIndex={-1}
      className={classNames('ui-panel', styles.panel, wide && styles.wide)}
      aria-label={`Подробности: ${title}`}
    >
      <header>
        <div>
          <small>{place.locality}</small>
          <h2>{title}</h2>
        </div>
        <IconButton label="Закрыть подробности" onClick={onClose}>
          <X size={18} aria-hidden />
        </IconButton>
      </header>
      <div className={styles.part}>
        <p className={styles.status} data-status={status}>
          {STATUS_LABELS[status]}
        </p>
        {section.id !== 'geology' && section.values.length > 0 && (
          <dl className={styles.values}>
            {section.values.map(({ label, value, unit, note }) => (
              <div key={label}>
                <dt>{unbroken(label)}</dt>
                <dd>
                  <b>{unbroken(formatReferenceValue(value))}</b>&nbsp;{value !== null && unit}
                  {note && <small>{unbroken(note)}</small>}
                </dd>
              </div>
            ))}
          </dl>
        )}
        <LightCoefficients section={section} manifest={manifest} />
        <MoistureConditions section={section} />
        <GeologyProcesses section={section} onMap={onProcess} activeLayer={process?.layer} />
        {section.notes
          .filter(note => !process || belongsTo(note, process.id))
          .map(note => (
            <p key={note}>{unbroken(note)}</p>
          ))}
      </div>
      {section.climate && (
        <div className={styles.charts}>
          {section.id === 'freezing' && section.values.length > 0 && <FreezingChart section={section} />}
          <MonthlyClimate section={section} />
        </div>
      )}
      {sources.length > 0 && (
        <div className={styles.part}>
          <h3>Источники и метод</h3>
          {sources.map(source => (
            <Source key={source.id} source={source} />
          ))}
        </div>
      )}
    </section>
  )
}

function Source({ source }: { source: ReferenceSource }) {
  return (
    <div className={styles.source}>
      <small>{METHOD_LABELS[source.method]}</small>
      <SourceLink source={source} />
      <p>
        {source.edition}
        {source.page && ` · страница ${source.page}`}
        {source.note && ` · ${unbroken(source.note)}`}
      </p>
      {source.sha256 && (
        <Disclosure title="Контрольная сумма файла">
          <code>{source.sha256}</code>
        </Disclosure>
      )}
    </div>
  )
}

/** Some notes of the geology section speak of one process only. */
function belongsTo(note: string, process: string): boolean {
  if (note.includes('Химическая суффозия')) return process === 'suffosion'
  if (note.includes('нелавиноопасных')) return process === 'avalanche'
  return true
}
