/*
 * Edits the properties of one or several openings of a single kind. A field shows a value when
 * sharedValue finds it equal in all the openings, and otherwise gets undefined, or an empty text
 * for the name. An edit of size, sill, fill or thermal resistance becomes an OpeningPatch that
 * goes to the store with the kind, while a rename also carries the ids and goes to the parent when
 * refused. Windows get sill fields where other openings get the choice of fill.
 */
import {
  byId,
  type OpeningKind,
  type OpeningPatch,
  openingDisplayName,
  type WallOpening,
  wallBaseElevationM,
  wholeMm,
} from '@marlox/ventilation-core'
import { useEditor } from '../../../editor-context.ts'
import { WindowCalculationButton } from '../../controls/calculator-buttons.tsx'
import { CommitInput } from '../../controls/commit-input.tsx'
import { LengthProperty } from '../../controls/number-property.tsx'
import { FieldRow, type Notifying } from '../../controls/panel-parts.tsx'
import { ChoiceField, PropertyField } from '../../controls/property-field.tsx'
import { reportRefusal } from '../../controls/report-refusal.ts'
import {
  doorResistancePresets,
  ThermalResistanceEditor,
  windowResistancePresets,
} from '../../controls/thermal-resistance-editor.tsx'
import { sharedValue } from './shared-value.ts'

/**
 * Reading and writing are not symmetric: any stored fillVisible but false reads as visible, and
 * choosing visible writes undefined, not true. A new reader of the flag must therefore treat a
 * missing value as visible.
 */
const FILL = [
  { value: 'visible', label: 'Показывать' },
  { value: 'hidden', label: 'Скрывать' },
] as const

interface OpeningFieldsProps extends Notifying {
  kind: OpeningKind
  /** The selected openings of that kind. */
  openings: WallOpening[]
  /** The opening, when nothing else is selected. */
  alone?: WallOpening
  /**
   * Receives the text that the store refused as a common name, with the ids it was meant for, so
   * the caller can ask and try again.
   */
  onRename: (kind: OpeningKind, ids: string[], text: string) => void
}

export function OpeningFields({ kind, openings, alone, onRename, notify }: OpeningFieldsProps) {
  const updateSelectedOpenings = useEditor(state => state.updateSelectedOpenings)
  const renameSelectedOpenings = useEditor(state => state.renameSelectedOpenings)
  // A rename names its targets by these ids. The patches sent by update name only the kind, so
  // which openings they reach is settled in the store and not by the openings shown here.
  const ids = openings.map(({ id }) => id)
  const update = (patch: OpeningPatch) => updateSelectedOpenings(kind, patch)
  const isWindow = kind === 'window'
  return (
    <>
      <PropertyField label="Имя">
        <CommitInput
          label="Имя"
          placeholder={alone ? undefined : 'Разные'}
          value={sharedValue(openings, openingDisplayName) ?? ''}
          store={text => renameSelectedOpenings(kind, ids, text)}
          // Openings that differ refuse a common name until it is asked which of them are meant.
          onRefused={(_, text) => onRename(kind, ids, text)}
        />
      </PropertyField>
      <FieldRow>
        <LengthProperty
          label="Ширина"
          value={sharedValue(openings, opening => opening.widthMm)}
          onChange={widthMm => update({ widthMm })}
        />
        <LengthProperty
          label="Высота"
          value={sharedValue(openings, opening => opening.heightMm)}
          onChange={heightMm => update({ heightMm })}
        />
      </FieldRow>
      {isWindow ? (
        <FieldRow>
          <LengthProperty
            label="Низ от основания"
            min={0}
            value={sharedValue(openings, opening => wholeMm(opening.sillHeightM))}
            onChange={sillMm => update({ sillHeightM: sillMm / 1000 })}
          />
          {alone && <AbsoluteSillField opening={alone} onChange={sillHeightM => update({ sillHeightM })} />}
        </FieldRow>
      ) : (
        <ChoiceField
          label="Заполнение проёма"
          mixedLabel="Разные"
          options={FILL}
          value={sharedValue(openings, opening => (opening.fillVisible === false ? 'hidden' : 'visible'))}
          onChange={fill =>
            reportRefusal(update({ fillVisible: fill === 'visible' ? undefined : false }), notify)
          }
        />
      )}
      {isWindow && alone && <WindowCalculationButton />}
      <ThermalResistanceEditor
        templates={isWindow ? windowResistancePresets : doorResistancePresets}
        value={sharedValue(openings, opening => opening.thermalResistance)}
        store={thermalResistance => update({ thermalResistance })}
        notify={notify}
      />
    </>
  )
}

/**
 * Shows the sill as an elevation and stores it relative to the base of the wall. With a base of 3
 * m and a sill of 0.9 m the field shows 3900, and typing 4100 stores (4100 − 3000) / 1000 = 1.1.
 * The minimum is the base itself, which matches the minimum of 0 in the relative field.
 */
function AbsoluteSillField({
  opening,
  onChange,
}: {
  opening: WallOpening
  onChange: (sillHeightM: number) => void
}) {
  // An opening whose wall is not found is measured from 0, so the field then shows the sill height
  // unchanged.
  const baseM = useEditor(({ project }) => {
    const wall = byId(project.building?.walls).get(opening.wallId)
    return wall ? wallBaseElevationM(wall, project.floors) : 0
  })
  return (
    <LengthProperty
      label="Абсолютная отметка"
      min={wholeMm(baseM)}
      value={wholeMm(baseM + opening.sillHeightM)}
      onChange={elevationMm => onChange((elevationMm - wholeMm(baseM)) / 1000)}
    />
  )
}
