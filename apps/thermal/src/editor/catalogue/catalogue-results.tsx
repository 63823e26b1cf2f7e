import type { LayerKind } from '@marlox/thermal-core'
import { Button, classNames, EmptyState, formatUpTo } from '@marlox/ui'
import { ChevronRight, SearchX } from 'lucide-react'
import { Fragment, type KeyboardEvent } from 'react'
import type { CatalogueEntry, DataQuality } from '../../library/entry.ts'
import { entryFamily, entryQualityLabel, isMembraneEntry } from '../../texts/catalogue.ts'
import { ConstructionKindIcon, LayerKindIcon } from '../../texts/icons.tsx'

interface CatalogueResultsProps {
  results: readonly CatalogueEntry[]
  shown: CatalogueEntry | undefined
  withFamilies: boolean
  onShow: (entry: CatalogueEntry) => void
  onChoose: (entry: CatalogueEntry) => void
  onCustom: () => void
}

const QUALITY_TONES: Readonly<Record<DataQuality, string>> = {
  complete: 'is-pass',
  'without-delta-w': 'is-warning',
  insufficient: 'is-risk',
  'without-moisture': '',
}

export function CatalogueResults({
  results,
  shown,
  withFamilies,
  onShow,
  onChoose,
  onCustom,
}: CatalogueResultsProps) {
  if (results.length === 0) {
    return (
      <div className="thermal-catalogue-results">
        <EmptyState
          title={
            <>
              <SearchX size={18} aria-hidden /> Совпадений нет
            </>
          }
        >
          <p>Измените запрос или создайте свой материал.</p>
          <Button onClick={onCustom}>Создать свой материал</Button>
        </EmptyState>
      </div>
    )
  }

  function press(event: KeyboardEvent<HTMLElement>, index: number) {
    const step = event.key === 'ArrowDown' ? 1 : event.key === 'ArrowUp' ? -1 : 0
    if (step === 0 && event.key !== 'Enter') return
    event.preventDefault()
    if (step === 0) {
      onChoose(results[index]!)
      return
    }
    const options = event.currentTarget.parentElement!.querySelectorAll<HTMLElement>('[role=option]')
    options[index + step]?.focus()
  }

  return (
    <div className="thermal-catalogue-results" role="listbox" aria-label="Материалы">
      {results.map((entry, index) => {
        const family = withFamilies ? entryFamily(entry) : undefined
        const previous = results[index - 1]
        const startsFamily = family !== undefined && (!previous || entryFamily(previous) !== family)
        return (
          <Fragment key={entry.id}>
            {startsFamily && <h3 role="presentation">{family}</h3>}
            <Button
              variant="row"
              role="option"
              aria-selected={entry === shown}
              tabIndex={entry === shown ? 0 : -1}
              className={classNames(entry === shown && 'is-active')}
              onFocus={() => onShow(entry)}
              onClick={() => onShow(entry)}
              onDoubleClick={() => onChoose(entry)}
              onKeyDown={event => press(event, index)}
            >
              <EntryIcon entry={entry} />
              <span className="thermal-catalogue-name">
                <b>{entry.name}</b>
                <small>{secondLine(entry)}</small>
              </span>
              <span className={`thermal-quality ${QUALITY_TONES[entry.quality]}`}>
                {entryQualityLabel(entry).label}
              </span>
              <ChevronRight size={14} aria-hidden />
            </Button>
          </Fragment>
        )
      })}
    </div>
  )
}

function secondLine(entry: CatalogueEntry): string {
  if (isMembraneEntry(entry)) {
    const { fixedVaporResistance, relatedTypes } = entry.membrane!
    const types = relatedTypes?.length ? ` · ${relatedTypes.join(', ')}` : ''
    return `Rп = ${formatUpTo(fixedVaporResistance, 4)} м²·ч·Па/мг${types}`
  }
  return entry.type === 'assembly' ? `${entry.group} · ${entry.layers!.length} сл.` : entry.group
}

function EntryIcon({ entry }: { entry: CatalogueEntry }) {
  if (entry.type !== 'assembly') return <LayerKindIcon kind="solid" />
  const has = (...kinds: LayerKind[]) => entry.layers!.some(layer => kinds.includes(layer.kind))
  if (has('masonry')) return <LayerKindIcon kind="masonry" />
  if (has('frame', 'cross-frame')) return <LayerKindIcon kind="frame" />
  return has('log') ? <LayerKindIcon kind="log" /> : <ConstructionKindIcon kind="roof" size={15} />
}
