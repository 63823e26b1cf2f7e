import {
  CONDITION_LETTERS,
  type ConstructionKind,
  DEFAULT_CONSTRUCTION_NAMES,
  type EnvelopeLayer,
  type EnvelopeResult,
  type OperationCondition,
  type SurfaceCoefficients,
} from '@marlox/thermal-core'
import {
  Button,
  classNames,
  counted,
  EmptyState,
  formatFixed,
  formatUpTo,
  oncePerPress,
  PanelHeading,
} from '@marlox/ui'
import { ArrowRight, Plus } from 'lucide-react'
import { type CSSProperties, useRef } from 'react'
import { isCompositeKind, layerColorAt } from '../../texts/layer-kinds.ts'
import { goToNextNumber } from '../go-to-next-number.ts'
import type { LayerActions } from './layer-actions.ts'
import { useLayerDrag } from './layer-drag.ts'
import { layerFault } from './layer-fault.ts'
import { LayerRow } from './layer-row.tsx'

interface LayerTableProps {
  kind: ConstructionKind
  layers: EnvelopeLayer[]
  operationCondition: OperationCondition
  /** Of the construction calculated last; it may lag behind an edit. */
  result: EnvelopeResult
  look: string | undefined
  surface: SurfaceCoefficients
  highlightedLayerId: string | undefined
  onHighlight: (layerId: string | undefined) => void
  actions: LayerActions
}

/** The construction, layer by layer from the room to the outside. */
export function LayerTable({
  kind,
  layers,
  operationCondition,
  result,
  look,
  surface,
  highlightedLayerId,
  onHighlight,
  actions,
}: LayerTableProps) {
  const addButton = useRef<HTMLButtonElement>(null)
  const drag = useLayerDrag(layers, actions.reorderLayers, () => onHighlight(undefined))
  const gapPosition = layers.findIndex(layer => layer.enabled && layer.kind === 'ventilated-gap')
  const enabledCount = layers.filter(layer => layer.enabled).length
  return (
    <section className="ui-panel thermal-layers" aria-label="Состав конструкции">
      <PanelHeading
        step="02"
        title="Состав конструкции"
        note={
          <>
            Тип ограждения <b>{DEFAULT_CONSTRUCTION_NAMES[kind]}</b>
          </>
        }
      >
        <Button
          variant="link"
          title="Удалить все слои из состава"
          disabled={layers.length === 0}
          onClick={() => {
            addButton.current!.focus()
            actions.clearLayers()
          }}
        >
          Очистить
        </Button>
        <span className="thermal-count">{counted(enabledCount, 'СЛОЙ', 'СЛОЯ', 'СЛОЁВ')}</span>
      </PanelHeading>
      <SurfaceCards surface={surface} />
      <div className="thermal-layers-scroll">
        <table className="ui-table">
          <thead>
            <tr>
              <th scope="col">№</th>
              <th scope="col">Исп.</th>
              <th scope="col">
                <span className="thermal-flow">
                  ИЗНУТРИ <ArrowRight size={12} aria-hidden /> НАРУЖУ
                </span>
              </th>
              <th scope="col" aria-label="Изменить порядок слоёв" />
              <th scope="col" className="is-number">
                δ, мм
              </th>
              <th scope="col" className="is-number">
                λ{CONDITION_LETTERS[operationCondition]}
              </th>
              <th scope="col" className="is-number">
                μ
              </th>
              <th scope="col" className="is-number">
                Δw, %
              </th>
              <td />
            </tr>
          </thead>
          <tbody>
            {layers.map((layer, position) => {
              const fault = layerFault(result, layer.id)
              return (
                <tr
                  key={layer.id}
                  style={{ '--layer-color': layerColorAt(position) } as CSSProperties}
                  className={classNames(
                    !layer.enabled && 'is-off',
                    fault !== undefined && 'is-risk',
                    layer.id === highlightedLayerId && 'is-highlighted',
                    layer.id === drag.draggedId && 'is-dragged',
                    layer.id === drag.target?.layerId && `is-drop-${drag.target.side}`,
                  )}
                  onKeyDown={goToNextNumber}
                  {...drag.rowHandlers(layer.id)}
                >
                  <LayerRow
                    layer={layer}
                    position={position}
                    fault={fault}
                    behindGap={gapPosition >= 0 && position > gapPosition}
                    result={
                      isCompositeKind(layer.kind)
                        ? result.layers.find(({ layerId }) => layerId === layer.id)
                        : undefined
                    }
                    operationCondition={operationCondition}
                    actions={actions}
                  />
                </tr>
              )
            })}
          </tbody>
        </table>
        {layers.length === 0 && (
          <EmptyState title="Слоёв пока нет">
            Добавьте материал или готовую конструкцию из справочника. Состав другого типа копируется
            перетаскиванием его кнопки.
          </EmptyState>
        )}
        <button
          {...oncePerPress(() => actions.openDialog({ kind: 'add' }))}
          ref={addButton}
          type="button"
          className="thermal-add"
        >
          <Plus size={16} aria-hidden />
          <span>
            <b>Добавить слой</b> <small>Из справочника материалов</small>
          </span>
        </button>
      </div>
      <footer className="thermal-total">
        <span>Общая толщина</span>
        <b className={look}>{formatUpTo(result.actualThicknessMm, 1)}</b> <span className="ui-unit">мм</span>
      </footer>
    </section>
  )
}

function SurfaceCards({ surface }: Pick<LayerTableProps, 'surface'>) {
  const cards = [
    {
      symbol: 'αв',
      value: formatFixed(surface.insideHeatTransferCoefficient, 1),
      caption: 'внутренняя поверхность, Вт/(м²·К)',
      tooltip: 'Коэффициент теплоотдачи внутренней поверхности',
    },
    {
      symbol: 'αн',
      value: formatFixed(surface.outsideHeatTransferCoefficient, 0),
      caption: 'наружная поверхность, Вт/(м²·К)',
      tooltip: 'Коэффициент теплоотдачи наружной поверхности',
    },
    {
      symbol: 'n',
      value: formatFixed(surface.positionCoefficient, 2),
      caption: 'коэффициент положения',
      tooltip: 'Коэффициент положения ограждающей конструкции',
    },
  ]
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset is for controls
    <div className="thermal-surface" role="group" aria-label="Граничные условия теплообмена">
      {cards.map(card => (
        <p key={card.symbol} title={card.tooltip}>
          <span>
            {card.symbol} <b>{card.value}</b>
          </span>
          <small>{card.caption}</small>
        </p>
      ))}
    </div>
  )
}
