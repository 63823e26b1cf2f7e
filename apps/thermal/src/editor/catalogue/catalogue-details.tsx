import type { LayerKind, OperationCondition } from '@marlox/thermal-core'
import { Button, formatUpTo } from '@marlox/ui'
import { Check, CircleCheck, ExternalLink, TriangleAlert } from 'lucide-react'
import type { CatalogueEntry, SourcedProperty, SourceReference } from '../../library/entry.ts'
import {
  entryQualityLabel,
  isMembraneEntry,
  propertySourceText,
  sourceKindLabels,
} from '../../texts/catalogue.ts'
import { LayerKindIcon } from '../../texts/icons.tsx'
import type { CatalogueMode } from './catalogue-mode.ts'

interface CatalogueDetailsProps {
  entry: CatalogueEntry
  operationCondition: OperationCondition
  mode: CatalogueMode
  onChoose: () => void
  /** Given while the entry is that of a layer whose make-up can be edited. */
  configurable: { kind: LayerKind; onConfigure: () => void } | undefined
}

export function CatalogueDetails({
  entry,
  operationCondition,
  mode,
  onChoose,
  configurable,
}: CatalogueDetailsProps) {
  return (
    <>
      <div className="thermal-details-scroll">
        <header>
          <small>{entry.group}</small>
          <h3>{entry.name}</h3>
          <p>{entry.description}</p>
        </header>
        <Quality entry={entry} />
        <Tiles entry={entry} operationCondition={operationCondition} />
        {entry.type === 'assembly' && <Layers entry={entry} />}
        <section>
          <h4>Применение</h4>
          <p>{entry.applications.join(' · ')}</p>
          <Thicknesses entry={entry} />
        </section>
        <section>
          <h4>Источники свойств</h4>
          {entry.sources.map((source, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: the list of an entry never changes
            <Source key={index} source={source} />
          ))}
        </section>
      </div>
      <footer>
        {configurable && (
          <Button onClick={configurable.onConfigure}>
            <LayerKindIcon kind={configurable.kind === 'masonry' ? 'masonry' : 'frame'} /> Настроить состав
            текущего слоя
          </Button>
        )}
        <Button variant="primary" onClick={onChoose}>
          <Check size={15} aria-hidden /> {confirmLabel(mode, entry)}
        </Button>
      </footer>
    </>
  )
}

function confirmLabel(mode: CatalogueMode, entry: CatalogueEntry): string {
  if (mode === 'pick') return 'Выбрать материал'
  if (entry.type === 'assembly') return mode === 'add' ? 'Добавить конструкцию' : 'Заменить конструкцией'
  return mode === 'add' ? 'Добавить материал' : 'Заменить материал'
}

function Quality({ entry }: { entry: CatalogueEntry }) {
  const { label, detail } = entryQualityLabel(entry)
  const tone =
    entry.quality === 'without-delta-w'
      ? 'is-warning'
      : entry.quality === 'insufficient'
        ? 'is-risk'
        : 'is-pass'
  const Icon = entry.quality === 'complete' ? CircleCheck : TriangleAlert
  return (
    <div className={`ui-message thermal-details-quality ${tone}`}>
      <Icon size={16} aria-hidden />
      <span>
        <b>{label}</b>
        <br />
        {detail}
      </span>
    </div>
  )
}

interface Tile {
  caption: string
  value: number | undefined
  digits: number
  unit: string
  source: SourcedProperty
  highlighted?: boolean
}

function Tiles({
  entry,
  operationCondition,
}: {
  entry: CatalogueEntry
  operationCondition: OperationCondition
}) {
  const tiles = isMembraneEntry(entry) ? membraneTiles(entry) : materialTiles(entry, operationCondition)
  if (tiles.length === 0) return null
  return (
    <dl className="ui-tiles">
      {tiles.map(tile => (
        <div
          key={tile.caption}
          className={tile.highlighted ? 'is-highlighted' : undefined}
          title={propertySourceText(entry, tile.source)}
        >
          <dt>{tile.caption}</dt>
          <dd>
            <b>{formatUpTo(tile.value, tile.digits)}</b> <small>{tile.unit}</small>
          </dd>
        </div>
      ))}
    </dl>
  )
}

function membraneTiles({ membrane, material }: CatalogueEntry): Tile[] {
  const mass = membrane!.surfaceMassKgM2 ?? material!.surfaceMassKgM2
  const tiles: Tile[] = [
    {
      caption: 'Rп',
      value: membrane!.fixedVaporResistance,
      digits: 4,
      unit: 'м²·ч·Па/мг',
      source: 'vaporResistance',
    },
    {
      caption: 'Sd ≈',
      value: membrane!.equivalentAirLayerThicknessM,
      digits: 3,
      unit: 'м',
      source: 'equivalentAirLayerThickness',
    },
  ]
  if (mass !== undefined) {
    tiles.push({ caption: 'Масса', value: mass, digits: 3, unit: 'кг/м²', source: 'surfaceMassKgM2' })
  }
  return tiles
}

function materialTiles({ type, material }: CatalogueEntry, condition: OperationCondition): Tile[] {
  if (type !== 'material' || !material) return []
  return [
    {
      caption: 'λA',
      value: material.conductivityA,
      digits: 3,
      unit: 'Вт/(м·К)',
      source: 'conductivityA',
      highlighted: condition === 'A',
    },
    {
      caption: 'λБ',
      value: material.conductivityB,
      digits: 3,
      unit: 'Вт/(м·К)',
      source: 'conductivityB',
      highlighted: condition === 'B',
    },
    {
      caption: 'μ',
      value: material.vaporPermeability,
      digits: 3,
      unit: 'мг/(м·ч·Па)',
      source: 'vaporPermeability',
    },
    {
      caption: 'Δw',
      value: material.allowableMoistureIncreasePct,
      digits: 1,
      unit: '% по массе',
      source: 'allowableMoistureIncreasePct',
    },
    { caption: 'ρ', value: material.densityKgM3, digits: 1, unit: 'кг/м³', source: 'densityKgM3' },
  ]
}

function Layers({ entry }: { entry: CatalogueEntry }) {
  return (
    <section>
      <h4>Состав шаблона</h4>
      <ol className="thermal-template-layers">
        {entry.layers!.map((layer, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the list of an entry never changes
          <li key={index}>
            <span>{layer.name}</span> <b>{formatUpTo(layer.thicknessMm, 1)} мм</b>
          </li>
        ))}
      </ol>
    </section>
  )
}

function Thicknesses({ entry }: { entry: CatalogueEntry }) {
  if (isMembraneEntry(entry)) {
    return (
      <p className="ui-note">
        Один слой мембраны. Толщину задавать не нужно; для нескольких слоёв добавьте мембрану повторно.
      </p>
    )
  }
  const typical = entry.recommendedThicknessMm.filter(thickness => thickness > 0)
  if (typical.length === 0) return null
  return (
    <p className="ui-note">
      Типовые толщины: {typical.map(thickness => `${formatUpTo(thickness, 2)} мм`).join(' · ')}
    </p>
  )
}

function Source({ source }: { source: SourceReference }) {
  const text = (
    <>
      <b>{source.label}</b>
      <small>
        {sourceKindLabels[source.kind]}
        {source.date && ` · ${source.date}`}
      </small>
      {source.conditions && <small>{source.conditions}</small>}
    </>
  )
  return source.url ? (
    <a className="thermal-source" href={source.url} target="_blank" rel="noreferrer">
      {text}
      <ExternalLink size={13} aria-hidden />
    </a>
  ) : (
    <div className="thermal-source">{text}</div>
  )
}
