import {
  type EnvelopeLayer,
  isGapLayer,
  LAYER_KINDS,
  type LayerKind,
  type OperationCondition,
} from '@marlox/thermal-core'
import {
  Checkbox,
  classNames,
  Disclosure,
  IconButton,
  oncePerPress,
  Select,
  type SelectOption,
} from '@marlox/ui'
import { ArrowDown, ArrowUp, Copy, Trash2, TriangleAlert } from 'lucide-react'
import { useRef } from 'react'
import { LAYER_KIND_LABELS } from '../reference/layer-kinds.ts'
import { kindChoice, type LayerPatch, materialChoice } from './layer-edits.ts'
import { FurtherFields, MainFields } from './layer-fields.tsx'
import styles from './layers.module.css'
import { WallMaterialPicker } from './wall-material-picker.tsx'

const KIND_OPTIONS: readonly SelectOption<LayerKind>[] = LAYER_KINDS.filter(kind => kind !== 'log').map(
  value => ({ value, label: LAYER_KIND_LABELS[value] }),
)

interface WallLayerCardProps {
  layer: EnvelopeLayer
  index: number
  total: number
  condition: OperationCondition
  errorMessage?: string
  update: (patch: LayerPatch) => void
  remove: () => void
  duplicate: () => void
  /** Inward or outward. */
  move: (step: -1 | 1) => void
}

export function WallLayerCard({
  layer,
  index,
  total,
  condition,
  errorMessage,
  update,
  remove,
  duplicate,
  move,
}: WallLayerCardProps) {
  const position = index + 1
  const past = useRef<EnvelopeLayer[]>([])

  function choose(patch: LayerPatch) {
    past.current.push(layer)
    update(patch)
  }
  const applyMaterialChoice = (choice: string) => choose(materialChoice(layer, choice, past.current))

  return (
    <article
      aria-label={`Слой ${position}`}
      className={classNames(
        'ui-panel',
        styles.card,
        !layer.enabled && styles.off,
        errorMessage && styles.faulty,
      )}
    >
      <div className={styles.head}>
        <b>{position}</b>
        <Select
          label={`Тип слоя ${position}`}
          value={layer.kind === 'log' ? 'solid' : layer.kind}
          options={KIND_OPTIONS}
          onChange={kind => choose(kindChoice(layer, kind, past.current))}
        />
        <div className={styles.actions}>
          <IconButton label="Переместить внутрь" disabled={index === 0} onClick={() => move(-1)}>
            <ArrowUp size={15} aria-hidden />
          </IconButton>
          <IconButton label="Переместить наружу" disabled={position === total} onClick={() => move(1)}>
            <ArrowDown size={15} aria-hidden />
          </IconButton>
          <IconButton label="Копировать" {...oncePerPress(duplicate)}>
            <Copy size={15} aria-hidden />
          </IconButton>
          <IconButton label="Удалить" {...oncePerPress(remove)}>
            <Trash2 size={15} aria-hidden />
          </IconButton>
        </div>
      </div>
      <div className={styles.main}>
        {!isGapLayer(layer) && (
          <WallMaterialPicker
            material={layer.material}
            onSelect={row => applyMaterialChoice(row.id)}
            onCustom={() => applyMaterialChoice('custom')}
          />
        )}
        <MainFields layer={layer} update={update} condition={condition} />
      </div>
      <div className={styles.foot}>
        {!isGapLayer(layer) && (
          <Disclosure title="Дополнительные параметры">
            <div className={styles.further}>
              <FurtherFields layer={layer} update={update} condition={condition} />
            </div>
          </Disclosure>
        )}
        <Checkbox checked={layer.enabled} onChange={enabled => update({ enabled })}>
          Учитывать слой
        </Checkbox>
      </div>
      {errorMessage && (
        <p className={styles.error}>
          <TriangleAlert size={15} aria-hidden />
          {errorMessage}
        </p>
      )}
    </article>
  )
}
