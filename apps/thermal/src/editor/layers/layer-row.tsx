/*
 * Renders the cells of one layer's row and sends its edits to `actions` under the layer's id; it
 * keeps no layer data of its own. `rowRefusals` supplies the reasons shown under the name, and
 * `reasonId` ties each to the cell it concerns. Membranes get `MembraneCells` and other layers
 * `ValueCells`; both must fill the same four columns. When a row is removed, `focusNextRow` has to
 * run first, while its neighbours can still be found.
 */
import {
  type EnvelopeDiagnostic,
  type EnvelopeLayer,
  type LayerResult,
  type OperationCondition,
  tableVaporResistance,
} from '@marlox/thermal-core'
import { Button, formatFixed, IconButton, NumberInput, oncePerPress, useTooltip } from '@marlox/ui'
import { ArrowUpDown, Eye, EyeOff, Trash2, TriangleAlert } from 'lucide-react'
import { memo, useId } from 'react'
import { effectiveConductivity, effectivePermeability } from '../../texts/effective-values.ts'
import { InlineMaterialValue } from './inline-material-value.tsx'
import type { LayerActions } from './layer-actions.ts'
import { type Refusal, rowRefusals } from './layer-fault.ts'
import { LayerKindButton } from './layer-kind-button.tsx'
import { LayerLabel, layerLabelTexts } from './layer-label.tsx'

interface LayerRowProps {
  layer: EnvelopeLayer
  /** Its place in the construction, from 0. */
  position: number
  /** Why it cannot be calculated. */
  fault: EnvelopeDiagnostic | undefined
  /** It lies outside a ventilated gap, where neither heat nor vapour is calculated. */
  behindGap: boolean
  /** What it has as a whole, when it is made of several materials. */
  result: LayerResult | undefined
  operationCondition: OperationCondition
  /**
   * Has to be the same object from render to render: `memo` compares props by identity, and a new
   * one would redraw the row each time.
   */
  actions: LayerActions
}

/** The cells of a layer's row. An edit elsewhere leaves them as they are. */
export const LayerRow = memo(function LayerRow({
  layer,
  position,
  fault,
  behindGap,
  result,
  operationCondition,
  actions,
}: LayerRowProps) {
  const { id, name, material } = layer
  // Unique to each row, so the ids of the reasons don't clash within the table.
  const rowId = useId()
  const refusals = rowRefusals(layer, fault, operationCondition)
  // Gives both the id of a message and the reference to it. Without a refusal for the field it is
  // undefined, so no cell points to an element that isn't there. A refusal without a field gets
  // the ending `layer`.
  const reasonId = (field: Refusal['field']) =>
    refusals.some(refusal => refusal.field === field) ? `${rowId}-${field ?? 'layer'}` : undefined
  const materialName = material?.name ?? name
  const { title, detail } = layerLabelTexts(layer)
  const switchLabel = layer.enabled ? 'Исключить из расчёта' : 'Включить в расчёт'
  // The `tr` must come from the parent. In the button's accessible name the `Set` drops repeats,
  // so a material name equal to the title is read once. The icon beside the number carries the
  // full message of the fault, while the texts under the name are the row's shorter wording.
  return (
    <>
      <td className="thermal-position">
        {String(position + 1).padStart(2, '0')}
        {fault !== undefined && <Fault text={fault.message} />}
      </td>
      <td>
        <LayerKindButton
          layer={layer}
          onOpenExecution={() => actions.openDialog({ kind: 'execution', layerId: id })}
          onOpenDetails={() => actions.openDialog({ kind: 'details', layerId: id })}
        />
      </td>
      <th scope="row">
        <Button
          variant="row"
          className="thermal-layer-name"
          aria-label={`Выбрать материал слоя: ${[...new Set([materialName, title, detail])].join(' ')}`}
          title={`Выбрать материал: ${materialName}`}
          onClick={() => actions.openDialog({ kind: 'replace', layerId: id })}
        >
          <LayerLabel layer={layer} />
        </Button>
        {refusals.map(({ field, reason }) => (
          <small key={reason} id={reasonId(field)} className="ui-field-fault thermal-layer-fault">
            {reason}
          </small>
        ))}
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
        <ValueCells
          layer={layer}
          reasonId={reasonId}
          behindGap={behindGap}
          result={result}
          operationCondition={operationCondition}
          actions={actions}
        />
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
          className="thermal-remove"
          {...oncePerPress<HTMLButtonElement>(event => {
            // Once the layer is removed this button is gone with its row, and the focus would be
            // lost.
            focusNextRow(event.currentTarget)
            actions.removeLayer(id)
          })}
        >
          <Trash2 size={15} aria-hidden />
        </IconButton>
      </td>
    </>
  )
})

/**
 * The text is the icon's accessible name as well as its tooltip, so it doesn't depend on hovering.
 */
function Fault({ text }: { text: string }) {
  const { trigger, tip } = useTooltip(text, false)
  return (
    <>
      <span role="img" aria-label={text} className="thermal-fault" {...trigger}>
        <TriangleAlert size={13} aria-hidden />
      </span>
      {tip}
    </>
  )
}

/** The keyboard stays in the table when a row goes. */
function focusNextRow(removeButton: Element): void {
  // Of three rows, removing the first or second focuses the next one's remove button, and removing
  // the third focuses the second's. With no other row left the focus goes to the add button, so
  // the table must stay inside a `section` that has one.
  const row = removeButton.closest('tr')!
  const next = (row.nextElementSibling ?? row.previousElementSibling)?.querySelector('.thermal-remove')
  const addButton = row.closest('section')!.querySelector('.thermal-add')
  ;((next ?? addButton) as HTMLElement).focus()
}

function ValueCells({
  layer,
  reasonId,
  behindGap,
  result,
  operationCondition,
  actions,
}: Pick<LayerRowProps, 'layer' | 'behindGap' | 'result' | 'operationCondition' | 'actions'> & {
  /** The element that says why a field's value is refused. */
  reasonId: (field: Refusal['field']) => string | undefined
}) {
  // Serves twice: its presence marks the input invalid, and its value points to the reason.
  const thicknessFaultId = reasonId('thickness')
  // Shared by the three material cells, each of which passes its own property. An undefined value
  // clears that property.
  const edit: Parameters<typeof InlineMaterialValue>[0]['onChange'] = (property, value) =>
    actions.editMaterialProperty(layer.id, property, value)
  // The λ column shows and edits the conductivity of the current condition, so switching from A to
  // B puts another property behind the same cell. λ and μ can show a value for the layer as a
  // whole, taken from `result`, and are marked unused behind a ventilated gap; Δw has neither.
  return (
    <>
      <td>
        <NumberInput
          label={`Толщина: ${layer.name}`}
          value={layer.thicknessMm}
          min={0.1}
          invalid={thicknessFaultId !== undefined}
          aria-describedby={thicknessFaultId}
          onChange={thicknessMm => actions.updateLayer(layer.id, { thicknessMm })}
        />
      </td>
      <td>
        <InlineMaterialValue
          layer={layer}
          property={operationCondition === 'A' ? 'conductivityA' : 'conductivityB'}
          label={`λ${operationCondition}`}
          displayValue={effectiveConductivity(result)}
          unused={behindGap}
          faultId={reasonId('conductivity')}
          onChange={edit}
        />
      </td>
      <td>
        <InlineMaterialValue
          layer={layer}
          property="vaporPermeability"
          label="Паропроницаемость μ"
          displayValue={effectivePermeability(result)}
          faultId={reasonId('permeability')}
          unused={behindGap}
          onChange={edit}
        />
      </td>
      <td>
        <InlineMaterialValue
          layer={layer}
          property="allowableMoistureIncreasePct"
          label="Допустимый прирост влажности Δw"
          faultId={reasonId('moistureIncrease')}
          onChange={edit}
        />
      </td>
    </>
  )
}

function MembraneCells({ layer, onOpen }: { layer: EnvelopeLayer; onOpen: () => void }) {
  const resistance = tableVaporResistance(layer)
  // Small resistances need more digits: 0.004 would read as zero with two decimals, and four keep
  // it visible. From 0.1 upwards two are enough.
  const shown = formatFixed(resistance, resistance !== undefined && resistance < 0.1 ? 4 : 2)
  // The empty cells hold the places of λ and Δw, so the columns stay aligned with other rows. The
  // visible text is only Rп and its value; the accessible name adds the layer and what the button
  // changes.
  return (
    <>
      <td>
        <span className="ui-hidden">Толщина мембраны не задаётся</span>
      </td>
      <td />
      <td>
        <Button
          className="thermal-membrane-value"
          aria-haspopup="dialog"
          aria-label={`Изменить Rп или Sd: ${layer.name} Rп ${shown}`}
          title="Изменить сопротивление пару Rп, м²·ч·Па/мг, или Sd, м"
          onClick={onOpen}
        >
          <small>Rп</small> {shown}
        </Button>
      </td>
      <td />
    </>
  )
}
