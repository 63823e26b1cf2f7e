/*
 * Edits the height, thickness and thermal data of the selected walls, and formats masses as text.
 * Shown values come from the walls passed in, but edits go to updateSelectedWalls without ids, so
 * the store's selection decides which walls change. The two agree only while the caller passes the
 * selected walls.
 */
import { Button, MISSING_VALUE, numberFieldText } from '@marlox/ui'
import { isNonNegative, isPositive, roundTo, type Wall, wallHeightM, wholeMm } from '@marlox/ventilation-core'
import { useEditor } from '../../../editor-context.ts'
import { WallCalculatorActions } from '../../controls/calculator-buttons.tsx'
import { LengthProperty, NumberProperty } from '../../controls/number-property.tsx'
import { FieldRow } from '../../controls/panel-parts.tsx'
import { sharedValue } from './shared-value.ts'

/**
 * Spread into the fields that may stay empty. In the R field its own accepts follows the spread
 * and replaces this one, so 0 is good for a mass or an actual thickness but not for R; moving the
 * spread below would let 0 through.
 */
const OPTIONAL = { placeholder: 'Не задано', min: 0, accepts: isNonNegative }

/** The fields of the selected walls. */
export function WallFields({ walls, onOpenCalculator }: { walls: Wall[]; onOpenCalculator: () => void }) {
  // The height shown is worked out from the wall and the floors together. The button that returns
  // walls to the next level is enabled as soon as one of them has a heightM of its own.
  const levels = useEditor(state => state.project.floors)
  const update = useEditor(state => state.updateSelectedWalls)
  return (
    <>
      <FieldRow>
        <LengthProperty
          label="Высота"
          value={sharedValue(walls, wall => wholeMm(wallHeightM(wall, levels)))}
          onChange={heightMm => update({ heightMm })}
        />
        <LengthProperty
          label="Толщина"
          value={sharedValue(walls, wall => wall.thicknessMm)}
          onChange={thicknessMm => update({ thicknessMm })}
        />
      </FieldRow>
      <Button
        disabled={walls.every(wall => wall.heightM === undefined)}
        onClick={() => update({ useNextLevel: true })}
      >
        До следующего уровня
      </Button>
      <WallCalculatorActions onOpen={onOpenCalculator} />
      <NumberProperty
        label="R"
        unit="м²·К/Вт"
        {...OPTIONAL}
        step={0.1}
        accepts={isPositive}
        value={sharedValue(walls, wall => wall.thermalResistance)}
        onChange={thermalResistance => update({ thermalResistance })}
      />
      <FieldRow>
        <NumberProperty
          label="Масса 1 м²"
          unit="кг/м²"
          {...OPTIONAL}
          value={sharedValue(walls, wall => wall.massPerAreaKgM2)}
          onChange={massPerAreaKgM2 => update({ massPerAreaKgM2 })}
        />
        <NumberProperty
          label="Фактическая толщина"
          unit="мм"
          {...OPTIONAL}
          value={sharedValue(walls, wall => wall.actualThicknessMm)}
          onChange={actualThicknessMm => update({ actualThicknessMm })}
        />
      </FieldRow>
    </>
  )
}

/** To the tenth. A mass to which something unknown contributed is NaN. */
export function massText(mass: number, unit: string): string {
  // The fallback tests the formatted text and not the number, so MISSING_VALUE stands in when
  // numberFieldText gives an empty string.
  return `${numberFieldText(roundTo(mass, 1)) || MISSING_VALUE} ${unit}`
}
