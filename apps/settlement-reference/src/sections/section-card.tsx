/*
 * Draws one section of a settlement as a card: a numbered heading, a status dot, a short cut of
 * its values and a way to the details. SectionCard picks the section out of the map and works out
 * whether one of its layers is known to the manifest; CardBody then lays out the figures, with
 * remark supplying the line below them. Opening goes up through the openSection callback. The
 * article itself reacts to clicks, so the title, the seismic lines and the footer button pass
 * their handlers through alone.
 */
import type { ReferenceManifest, ReferenceSection, SectionId, SectionValue } from '@marlox/climate-selector'
import { Button, classNames } from '@marlox/ui'
import type { MouseEvent } from 'react'
import type { SectionMap } from '../data/reference-data-client.ts'
import { GeologyProcesses } from './geology-processes.tsx'
import { LightCoefficients } from './light-coefficients.tsx'
import { MoistureConditions } from './moisture-conditions.tsx'
import styles from './section-card.module.css'
import { CARD_ORDER, formatReferenceValue, SECTION_TITLES, STATUS_LABELS, unbroken } from './section-texts.ts'

/** Values that are sentences rather than figures. */
const DESCRIPTIONS = ['ice: Условия определения b', 'road: Природные условия']

/** Sections whose first value is a district, with a note on how it is known. */
const LOADS: readonly SectionId[] = ['snow', 'wind', 'ice']

/**
 * The index says which item to open: a seismic line passes the position of its value, the geology
 * list the number its own callback gives. Without an index the section opens as a whole.
 */
type OpenSection = (section: SectionId, index?: number) => void

interface SectionCardProps {
  id: SectionId
  sections: SectionMap
  manifest: ReferenceManifest | undefined
  loading: boolean
  openSection: OpenSection
}

/**
 * Loading wins over a section that is already there: the dot and the body both stay hidden until
 * it ends.
 */
export function SectionCard({ id, sections, manifest, loading, openSection }: SectionCardProps) {
  const section = sections[id]
  // One layer found in the manifest is enough. Without a section, its layers or the manifest this
  // is false, and the label of the title offers details instead of a map. The inner id is that of
  // a layer and hides the section's own.
  const hasMap = Boolean(section?.layers?.some(layer => manifest?.layers.some(({ id }) => id === layer)))
  const title = SECTION_TITLES[id]
  return (
    // biome-ignore lint/a11y/useKeyWithClickEvents: the buttons of the card do the same
    <article className={styles.card} onClick={() => openSection(id)}>
      <header>
        <span className="ui-step">{String(CARD_ORDER.indexOf(id) + 1).padStart(2, '0')}</span>
        <h2>
          <button
            type="button"
            aria-label={`${hasMap ? 'Открыть карту' : 'Подробнее'}: ${title}`}
            onClick={alone(() => openSection(id))}
          >
            {title}
          </button>
        </h2>
        {section && !loading && (
          <span className={styles.dot} data-status={section.status} title={STATUS_LABELS[section.status]} />
        )}
      </header>
      {loading ? (
        <p className="ui-note">Загрузка…</p>
      ) : section ? (
        <CardBody section={section} manifest={manifest} hasMap={hasMap} openSection={openSection} />
      ) : (
        <p className="ui-note">Данные не загружены</p>
      )}
    </article>
  )
}

interface CardBodyProps {
  section: ReferenceSection
  manifest: ReferenceManifest | undefined
  hasMap: boolean
  openSection: OpenSection
}

/**
 * The button in a seismic line has no handler of its own. Its click, from the keyboard too,
 * bubbles to the line around it, which opens that value and stops the event before the article
 * sees it.
 */
function CardBody({ section, manifest, hasMap, openSection }: CardBodyProps) {
  const { id, status, values, notes } = section
  // A section without data explains itself with its first note; if it has none, the line is left
  // out.
  const line = status === 'missing' ? notes[0] : remark(section)
  // Sections not named here show three values. The ?? keeps the zero of geology, which || would
  // turn into three. The cut starts at the first value, so an index in the shown part is also the
  // index in the whole list.
  const shown = { climate: 4, freezing: 4, geology: 0 }[id as string] ?? 3
  return (
    <>
      {values.slice(0, shown).map((value, index) =>
        id === 'seismic' && hasMap ? (
          // biome-ignore lint/a11y/useKeyWithClickEvents: the button in the line does the same
          // biome-ignore lint/a11y/noStaticElementInteractions: the whole line answers to the pointer only
          <div key={value.label} className={styles.value} onClick={alone(() => openSection(id, index))}>
            <span>{unbroken(value.label)}</span>
            <button type="button" aria-label={`Открыть карту: ${value.label}`}>
              <Figure value={value} />
            </button>
          </div>
        ) : (
          <div
            key={value.label}
            className={classNames(
              styles.value,
              DESCRIPTIONS.includes(`${id}: ${value.label}`) && styles.description,
            )}
          >
            <span>{unbroken(value.label)}</span>
            <span>
              <Figure value={value} />
            </span>
            {index === 0 && LOADS.includes(id) && values.length > 1 && <small>{value.note}</small>}
          </div>
        ),
      )}
      {manifest && <LightCoefficients section={section} manifest={manifest} compact />}
      <MoistureConditions section={section} compact />
      <GeologyProcesses section={section} compact onMap={process => openSection('geology', process)} />
      {line && <p className="ui-note">{unbroken(line)}</p>}
      <footer>
        {status !== 'available' && (
          <p className="ui-note" data-status={status}>
            {STATUS_LABELS[status]}
          </p>
        )}
        <Button variant="link" onClick={alone(() => openSection(id))}>
          Подробнее <span aria-hidden>↗</span>
        </Button>
      </footer>
    </>
  )
}

/**
 * The unit depends on a comparison with null, not on truthiness, so a zero keeps its unit while an
 * absent value shows the dash alone.
 */
function Figure({ value: { value, unit } }: { value: SectionValue }) {
  return (
    <>
      <b>{unbroken(formatReferenceValue(value))}</b>
      {value !== null && unit && <small>&nbsp;{unit}</small>}
    </>
  )
}

function remark({ id, status, road, sources, values }: ReferenceSection): string | undefined {
  // Open candidates come before the subzone: an ambiguous road with II and III gives "Варианты: II
  // / III" even if its subzone is missing too.
  if (id === 'road' && road) {
    if (status === 'ambiguous' && road.candidates.length > 1)
      return `Варианты: ${road.candidates.join(' / ')}`
    if (road.subzoneStatus === 'missing') return 'Подзона не установлена'
    if (road.subzoneStatus === 'not-applicable') return 'Подзона не предусмотрена СП'
    return 'Примерные границы · табл. Б.1 СП 34'
  }
  if (id !== 'snow' || !values.length) return undefined
  // The map gets the credit for the district only while the section is available; an ambiguous one
  // does not mention it.
  const isMapped = status === 'available' && sources.includes('sp20-snow-map')
  if (sources.includes('sp20-table-k')) return `Sg по таблице К.1${isMapped ? ' · район по карте' : ''}`
  return isMapped ? 'Район по оцифрованной карте СП 20' : undefined
}

/** Keeps a click on a part of the card from opening the card itself. */
function alone(act: () => void): (event: MouseEvent) => void {
  // Without the stop, the article would call openSection a second time, without the index of the
  // chosen value.
  return event => {
    event.stopPropagation()
    act()
  }
}
