import type { SectionId, SettlementPlace } from '@marlox/climate-selector'
import { Button, classNames, ignoreRestOfPress, PageFrame } from '@marlox/ui'
import { useRef, useState } from 'react'
import { ReferenceDataClient } from '../data/reference-data-client.ts'
import { MapPanel } from '../map/map-panel.tsx'
import { SectionCard } from '../sections/section-card.tsx'
import { CARD_ORDER } from '../sections/section-texts.ts'
import { CoverageDialog } from './coverage-dialog.tsx'
import { DetailPanel } from './detail-panel.tsx'
import { LocationBar } from './location-bar.tsx'
import { layerForSection, sectionForLayer } from './map-choice.ts'
import { referenceAnalytics } from './reference-analytics.ts'
import styles from './reference-app.module.css'
import { ReferenceHeader } from './reference-header.tsx'
import { readStoredPlace, storePlace } from './stored-place.ts'
import { UsageFooter } from './usage-footer.tsx'
import { useManifest } from './use-manifest.ts'
import { useSections } from './use-sections.ts'

const dataClient = new ReferenceDataClient()

/** The construction conditions of a settlement. */
export function ReferenceApp() {
  const [reloads, setReloads] = useState(0)
  const [chosen, setChosen] = useState(readStoredPlace)
  const [detail, setDetail] = useState<SectionId>()
  const [mapLayer, setMapLayer] = useState('seismic-a')
  const [coverageOpen, setCoverageOpen] = useState(false)
  const mapArea = useRef<HTMLDivElement>(null)
  const detailPanel = useRef<HTMLElement>(null)
  const { manifest, manifestError } = useManifest(dataClient, reloads)
  const content = useSections(dataClient, chosen, manifest, reloads)
  const { place, sections, sectionsError } = content
  const loading = manifest ? content.loading : !manifestError
  const detailSection = detail && sections[detail]
  // Beside a section a map is taken for that section's own.
  const isMapForeign = Boolean(detailSection) && sectionForLayer(mapLayer, sections) !== detail
  const reload = () => setReloads(reloads + 1)

  function choosePlace(option: SettlementPlace) {
    referenceAnalytics?.parameterChanged()
    setChosen(option)
    setDetail(undefined)
    storePlace(option)
  }

  function openSection(id: SectionId, index?: number) {
    // The page scrolls to it, and another would come under the pointer.
    ignoreRestOfPress()
    referenceAnalytics?.parameterChanged()
    const layer = layerForSection(sections[id], manifest, index)
    if (layer) setMapLayer(layer)
    setDetail(id)
    requestAnimationFrame(() => {
      const calm = matchMedia('(prefers-reduced-motion: reduce)').matches
      const area = layer ? mapArea : detailPanel
      area.current?.scrollIntoView({ behavior: calm ? 'instant' : 'smooth', block: 'start' })
      detailPanel.current?.focus({ preventScroll: true })
    })
  }

  function selectLayer(layer: string) {
    referenceAnalytics?.parameterChanged()
    setMapLayer(layer)
    setDetail(sectionForLayer(layer, sections))
  }

  return (
    <PageFrame
      header={<ReferenceHeader onCoverage={() => setCoverageOpen(!coverageOpen)} />}
      footer={<UsageFooter />}
    >
      <div className={styles.page}>
        <h1 className="ui-hidden">Условия строительства</h1>
        <LocationBar place={place} onChoose={choosePlace} />
        <Failure text={manifestError} retry="Повторить загрузку" onRetry={reload} />
        {manifest && coverageOpen && (
          <CoverageDialog manifest={manifest} onClose={() => setCoverageOpen(false)} />
        )}
        <Failure text={sectionsError} retry="Повторить" onRetry={reload} />
        <div className={styles.cards} aria-busy={loading}>
          {CARD_ORDER.map(id => (
            <SectionCard
              key={id}
              id={id}
              sections={sections}
              manifest={manifest}
              loading={loading}
              openSection={openSection}
            />
          ))}
        </div>
        <div className={classNames(styles.mapAndDetail, detailSection && !isMapForeign && styles.sideBySide)}>
          {manifest && (
            <div ref={mapArea} hidden={isMapForeign}>
              <MapPanel
                manifest={manifest}
                place={place}
                layer={mapLayer}
                onLayer={selectLayer}
                base={dataClient.base}
              />
            </div>
          )}
          {manifest && detailSection && (
            <DetailPanel
              key={detail}
              ref={detailPanel}
              section={detailSection}
              manifest={manifest}
              place={place}
              mapLayer={mapLayer}
              wide={isMapForeign}
              onProcess={process => openSection('geology', process)}
              onClose={() => setDetail(undefined)}
            />
          )}
        </div>
      </div>
    </PageFrame>
  )
}

interface FailureProps {
  text: string
  retry: string
  onRetry: () => void
}

function Failure({ text, retry, onRetry }: FailureProps) {
  if (!text) return null
  return (
    <p role="alert" className={classNames('ui-message is-risk', styles.failure)}>
      {text} <Button onClick={onRetry}>{retry}</Button>
    </p>
  )
}
