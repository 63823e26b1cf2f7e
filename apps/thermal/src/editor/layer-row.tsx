import {
  type EnvelopeLayer,
  type LayerResult,
  type OperationCondition,
  tableVaporResistance,
} from '@marlox/thermal-core'
import { formatFixed, IconButton, NumberInput } from '@marlox/ui'
import { ArrowUpDown, Eye, EyeOff, Trash2 } from 'lucide-react'
import { effectiveConductivity, effectivePermeability } from '../texts/effective-values.ts'
import { InlineMaterialValue } from './inline-material-value.tsx'
import type { LayerActions } from './layer-actions.ts'
import { LayerKindButton } from './layer-kind-button.tsx'
import { LayerLabel } from './layer-label.tsx'

interface LayerRowProps {
  layer: EnvelopeLayer
  /** Its place in the construction, from 0. */
  position: number
  result: LayerResult | undefined
  operationCondition: OperationCondition
  actions: LayerActions
}

/** The cells of a layer's row. */
export function LayerRow({ layer, position, result, operationCondition, actions }: LayerRowProps) {
  const { id, name, material } = layer
  const materialName = material?.name ?? name
  const switchLabel = layer.enabled ? 'Исключить из расчёта' : 'Включить в расчёт'
  return (
    <>
      <td className="thermal-position">{String(position + 1).padStart(2, '0')}</td>
      <td>
        <LayerKindButton
          layer={layer}
          onOpenExecution={() => actions.openDialog({ kind: 'execution', layerId: id })}
          onOpenDetails={() => actions.openDialog({ kind: 'details', layerId: id })}
        />
      </td>
      <th scope="row">
        <button
          type="button"
          className="thermal-layer-name"
          aria-label={`Выбрать материал слоя: ${materialName}`}
          title={`Выбрать материал: ${materialName}`}
          onClick={() => actions.openDialog({ kind: 'replace', layerId: id })}
        >
          <LayerLabel layer={layer} />
        </button>
      </th>
      <td>
        <span
          role="img"
          className="thermal-drag-handle"
          aria-label={`Перетащить слой «${name}» выше или ниже`}
          title="Зажмите и перетащите слой выше или ниже"
        >
          <ArrowUpDown size={14} aria-hidden />
        </span>
      </td>
      {layer.kind === 'membrane' ? (
        <MembraneCells layer={layer} onOpen={() => actions.openDialog({ kind: 'membrane', layerId: id })} />
      ) : (
        <ValueCells layer={layer} result={result} operationCondition={operationCondition} actions={actions} />
      )}
      <td className="thermal-row-actions">
        <IconButton
          label={`${switchLabel}: ${name}`}
          tooltip={switchLabel}
          onClick={() => actions.updateLayer(id, { enabled: !layer.enabled })}
        >
          {layer.enabled ? <Eye size={15} aria-hidden /> : <EyeOff size={15} aria-hidden />}
        </IconButton>
        <IconButton
          label={`Удалить слой: ${name}`}
          tooltip="Удалить слой"
          onClick={() => actions.removeLayer(id)}
        >
          <Trash2 size={15} aria-hidden />
        </IconButton>
      </td>
    </>
  )
}

function ValueCells({
  layer,
  result,
  operationCondition,
  actions,
}: Pick<LayerRowProps, 'layer' | 'result' | 'operationCondition' | 'actions'>) {
  const edit: Parameters<typeof InlineMaterialValue>[0]['onChange'] = (property, value) =>
    actions.editMaterialProperty(layer.id, property, value)
  return (
    <>
      <td>
        <NumberInput
          label={`Толщина: ${layer.name}`}
          value={layer.thicknessMm}
          min={0.1}
          onChange={thicknessMm => actions.updateLayer(layer.id, { thicknessMm })}
        />
      </td>
      <td>
        <InlineMaterialValue
          layer={layer}
          property={operationCondition === 'A' ? 'conductivityA' : 'conductivityB'}
          label={`λ${operationCondition}`}
          displayValue={effectiveConductivity(layer, result)}
          onChange={edit}
        />
      </td>
      <td>
        <InlineMaterialValue
          layer={layer}
          property="vaporPermeability"
          label="Паропроницаемость μ"
          displayValue={effectivePermeability(layer, result)}
          onChange={edit}
        />
      </td>
      <td>
        <InlineMaterialValue
          layer={layer}
          property="allowableMoistureIncreasePct"
          label="Допустимый прирост влажности Δw"
          onChange={edit}
        />
      </td>
    </>
  )
}

function MembraneCells({ layer, onOpen }: { layer: EnvelopeLayer; onOpen: () => void }) {
  const resistance = tableVaporResistance(layer)
  const digits = resistance !== undefined && resistance < 0.1 ? 4 : 2
  return (
    <>
      <td>
        <span className="ui-hidden">Толщина мембраны не задаётся</span>
      </td>
      <td />
      <td>
        <button
          type="button"
          className="ui-button thermal-membrane-value"
          aria-haspopup="dialog"
          aria-label={`Изменить Rп или Sd: ${layer.name}`}
          title="Изменить сопротивление пару Rп, м²·ч·Па/мг, или Sd, м"
          onClick={onOpen}
        >
          <small>Rп</small> {formatFixed(resistance, digits)}
        </button>
      </td>
      <td />
    </>
  )
}
