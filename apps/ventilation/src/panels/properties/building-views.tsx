/*
 * Shows the properties of a single opening or wall within an ObjectPanel. The field components
 * take lists, so each view wraps its one object in an array and leaves the editing to them.
 * WallView adds the masses that follow from the wall's data and a warning that names the
 * calculated values changed by hand.
 */
import {
  type Building,
  type CalculatedWallField,
  openingDisplayName,
  shortId,
  type Wall,
  type WallOpening,
  wallHeightM,
  wallLengthM,
  wallPresentationOf,
  wholeMm,
} from '@marlox/ventilation-core'
import { useEditor } from '../../editor-context.ts'
import { Card, Figures, PanelNotice } from '../controls/panel-parts.tsx'
import { OpeningFields } from './fields/opening-fields.tsx'
import { massText, WallFields } from './fields/wall-fields.tsx'
import { ObjectPanel, type SelectionActions } from './object-panel.tsx'

export function OpeningView({
  opening,
  onDeleteSelected,
  renameOpenings,
  notify,
}: SelectionActions & { opening: WallOpening }) {
  const { kind } = opening
  return (
    <ObjectPanel
      caption={kind === 'window' ? 'ОКНО' : 'ПРОЁМ'}
      title={openingDisplayName(opening)}
      onDelete={onDeleteSelected}
    >
      <OpeningFields
        kind={kind}
        openings={[opening]}
        alone={opening}
        onRename={renameOpenings}
        notify={notify}
      />
    </ObjectPanel>
  )
}

interface WallViewProps extends SelectionActions {
  building: Building
  wall: Wall
}

export function WallView({ building, wall, onDeleteSelected, onOpenWallCalculator }: WallViewProps) {
  const levels = useEditor(state => state.project.floors)
  // A missing mass per area becomes NaN, which passes through the products to massText, where 0
  // would look like a real mass. The height counts in whole millimetres, hence the division: 500
  // kg/m² at 2800 mm give 1400 kg per metre.
  const massPerMetre = ((wall.massPerAreaKgM2 ?? Number.NaN) * wholeMm(wallHeightM(wall, levels))) / 1000
  // The warning below needs a real array with at least one entry, so a missing calculation or an
  // empty list shows nothing.
  const overridden = wall.envelopeCalculation?.overriddenFields
  // Deletion is blocked unless the building is presented as a sketch. The total mass is the mass
  // per metre times the length, 5600 kg for 1400 kg/m over 4 m, and an unknown length makes it NaN
  // again.
  return (
    <ObjectPanel
      caption="СТЕНА"
      title={shortId(wall.id)}
      deleteLabel="Удалить стену"
      deleteBlocked={wallPresentationOf(building) !== 'sketch'}
      onDelete={onDeleteSelected}
    >
      <WallFields walls={[wall]} onOpenCalculator={onOpenWallCalculator} />
      <Card>
        <Figures
          rows={[
            ['Масса погонного метра', massText(massPerMetre, 'кг/м')],
            ['Масса стены', massText(massPerMetre * (wallLengthM(building, wall) ?? Number.NaN), 'кг')],
          ]}
        />
      </Card>
      {Array.isArray(overridden) && overridden.length > 0 && (
        <PanelNotice warning>
          После расчёта вручную изменены: {overridden.map(fieldName).join(', ')}.
        </PanelNotice>
      )}
    </ObjectPanel>
  )
}

/**
 * Whatever is not one of the two tested fields is called the actual thickness, so a further
 * CalculatedWallField needs a case of its own here.
 */
function fieldName(field: CalculatedWallField): string {
  if (field === 'thermalResistance') return 'R'
  return field === 'massPerAreaKgM2' ? 'масса' : 'фактическая толщина'
}
