/*
 * Shows the panel for a single selected duct segment, network node or inline component. Segments
 * and nodes are edited through store actions called with their id, reusing the field groups of the
 * multiple selection with a list of one. The segment view also brings in the latest calculation
 * result, both for the section it shows and for the figures below it. The component view only
 * displays.
 */
import { NameInput, SwitchButtons } from '@marlox/ui'
import {
  type DuctSegment,
  displayName,
  type InlineComponent,
  isNonNegative,
  isTerminal,
  type NetworkNode,
  resultsBySegment,
  toM3h,
  wholeMm,
} from '@marlox/ventilation-core'
import { useEditor, useEditorStore } from '../../editor-context.ts'
import { useFieldVisit } from '../controls/field-visit.ts'
import { LengthProperty, NumberProperty } from '../controls/number-property.tsx'
import { Card, FieldRow, Figures, PanelNotice } from '../controls/panel-parts.tsx'
import { ChoiceField, PropertyField } from '../controls/property-field.tsx'
import { SectionFields } from './fields/section-fields.tsx'
import { TerminalFields } from './fields/terminal-fields.tsx'
import { ObjectPanel, type SelectionActions } from './object-panel.tsx'

const SIZE_MODES = [
  { value: 'auto', label: 'Автоподбор' },
  { value: 'fixed', label: 'Фиксированное' },
] as const

export const TERMINAL_KINDS = [
  { value: 'supply', label: 'Приточный терминал' },
  { value: 'exhaust', label: 'Вытяжной терминал' },
] as const

/**
 * Includes the terminal kinds, so a node can be turned into a terminal here, and TerminalFields
 * then appear once isTerminal holds for it.
 */
const NODE_KINDS = [
  { value: 'junction', label: 'Соединительный узел' },
  { value: 'source', label: 'Источник' },
  ...TERMINAL_KINDS,
] as const

export function SegmentView({ segment, onDeleteSelected }: SelectionActions & { segment: DuctSegment }) {
  const { id } = segment
  // Stays empty while the project has no result or the result has no entry for this segment; the
  // card with the figures is then left out.
  const result = useEditor(
    ({ project }) => project.result && resultsBySegment(project.result.segmentResults).get(id),
  )
  const updateSegment = useEditor(state => state.updateSegment)
  // Dimensions come from the calculated section when there is one, but the shape always from the
  // segment, so a newly chosen shape shows at once even if the result still has the old one. The
  // same merged section is what resize receives: if the calculation chose 500 × 250 and the user
  // types a width of 450, then 450 × 250 is stored, not the segment's earlier height.
  const section = { ...(result?.selectedSection ?? segment.section), shape: segment.section.shape }
  return (
    <ObjectPanel caption="УЧАСТОК" title={displayName(segment)} onDelete={onDeleteSelected}>
      <SwitchButtons
        label="Выбор сечения"
        options={SIZE_MODES}
        value={segment.sizeMode}
        onChange={sizeMode => updateSegment(id, { sizeMode })}
      />
      <SectionFields
        sections={[section]}
        onChange={resize => updateSegment(id, { section: resize(section) })}
      />
      <NumberProperty
        label="Изоляция"
        unit="мм"
        min={0}
        step={5}
        accepts={isNonNegative}
        value={segment.insulationMm}
        onChange={insulationMm => updateSegment(id, { insulationMm })}
      />
      {result && (
        <Card>
          <Figures
            rows={[
              ['Расход', `${toM3h(result.flowM3s).toFixed(0)} м³/ч`],
              ['Скорость', `${result.velocityMs.toFixed(2)} м/с`],
              ['Потери', `${result.pressureLossPa.toFixed(1)} Па`],
            ]}
          />
          <small>{result.limitingConstraint}</small>
        </Card>
      )}
    </ObjectPanel>
  )
}

/**
 * Coordinates are shown in whole millimetres and stored in metres, so typing -1500 for X stores
 * -1.5. They may be negative, hence the infinite lower limit. An edit replaces one axis and copies
 * the other two from the stored position, so these are not rounded to what their fields show.
 */
export function NodeView({ node, onDeleteSelected }: SelectionActions & { node: NetworkNode }) {
  const { updateTerminal, updateNodePosition } = useEditorStore().getState()
  const { id, position } = node
  // Ties the keystrokes of one visit to the name field together, so that they form one step of the
  // history. Each change must go through naming.edit and the blur must reach naming.leave, or the
  // visit has no end.
  const naming = useFieldVisit()
  return (
    <ObjectPanel
      caption={node.kind === 'junction' ? 'УЗЕЛ' : 'ТЕРМИНАЛ'}
      title={displayName(node)}
      onDelete={onDeleteSelected}
    >
      <ChoiceField
        label="Тип точки"
        options={NODE_KINDS}
        value={node.kind}
        onChange={kind => updateTerminal(id, { kind })}
      />
      <PropertyField label="Название">
        <NameInput
          label="Название"
          optional
          placeholder="Например, диффузор 1"
          value={node.name ?? ''}
          onChange={name => naming.edit(() => updateTerminal(id, { name }))}
          onTakeBack={() => naming.edit()}
          onBlur={naming.leave}
        />
      </PropertyField>
      {isTerminal(node) && (
        <TerminalFields
          terminals={[node]}
          resistanceHint="Нулевое значение с включённым диффузором даст предупреждение."
          onChange={patch => updateTerminal(id, patch)}
        />
      )}
      <FieldRow>
        {(['x', 'y', 'z'] as const).map(axis => (
          <LengthProperty
            key={axis}
            label={axis.toUpperCase()}
            min={Number.NEGATIVE_INFINITY}
            value={wholeMm(position[axis])}
            onChange={mm => updateNodePosition(id, { ...position, [axis]: mm / 1000 })}
          />
        ))}
      </FieldRow>
    </ObjectPanel>
  )
}

/**
 * A missing pressure loss is shown as 0.
 */
export function ComponentView({
  component,
  onDeleteSelected,
}: SelectionActions & { component: InlineComponent }) {
  return (
    <ObjectPanel caption="ВРЕЗНОЙ ЭЛЕМЕНТ" title={component.name} onDelete={onDeleteSelected}>
      <PanelNotice>Элемент имеет два расчётных порта и добавляет сопротивление в участок.</PanelNotice>
      <Figures rows={[['Потеря давления', `${component.pressureLossPa ?? 0} Па`]]} />
    </ObjectPanel>
  )
}
