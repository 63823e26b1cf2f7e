/*
 * Edits the shape and dimensions of one or several duct sections. It stores nothing itself: each
 * edit hands onChange a function from an old section to a new one, and the caller applies it. With
 * mixed shapes the shared shape is undefined, so only the shape choice is shown until one is
 * picked for all.
 */
import { type DuctSection, isPositive } from '@marlox/ventilation-core'
import { NumberProperty } from '../../controls/number-property.tsx'
import { FieldRow } from '../../controls/panel-parts.tsx'
import { ChoiceField } from '../../controls/property-field.tsx'
import { sharedValue } from './shared-value.ts'

/**
 * Serves both as the section a duct gets on becoming round and as the diameter shown when none is
 * stored.
 */
const ROUND = { shape: 'round', diameterMm: 250 } as const
/**
 * Spread before the duct's own section, so it only fills in a dimension that the section lacks.
 */
const RECTANGULAR = { shape: 'rectangular', widthMm: 300, heightMm: 200 } as const
const SHAPES = [
  { value: 'round', label: 'Круглое' },
  { value: 'rectangular', label: 'Прямоугольное' },
] as const
const SIZE = { unit: 'мм', min: 80, step: 5, accepts: isPositive }

interface SectionFieldsProps {
  sections: DuctSection[]
  /** Gives each duct its new section: what is not typed stays its own. */
  onChange: (resize: (section: DuctSection) => DuctSection) => void
}

/**
 * Choosing a shape leaves the ducts that already have it untouched and gives the others the
 * default size. A typed width keeps each duct's height: 300 × 200 and 400 × 250 become 500 × 200
 * and 500 × 250. A typed diameter builds the section anew from ROUND, so nothing of the old one is
 * carried over.
 */
export function SectionFields({ sections, onChange }: SectionFieldsProps) {
  const shape = sharedValue(sections, section => section.shape)
  return (
    <>
      <ChoiceField
        label="Форма сечения"
        value={shape}
        options={SHAPES}
        onChange={chosen =>
          onChange(section => (section.shape === chosen ? section : chosen === 'round' ? ROUND : RECTANGULAR))
        }
      />
      {shape === 'round' && (
        <NumberProperty
          label="Диаметр"
          {...SIZE}
          value={sharedValue(sections, section => section.diameterMm ?? ROUND.diameterMm)}
          onChange={diameterMm => onChange(() => ({ ...ROUND, diameterMm }))}
        />
      )}
      {shape === 'rectangular' && (
        <FieldRow>
          <NumberProperty
            label="Ширина"
            {...SIZE}
            value={sharedValue(sections, section => section.widthMm ?? RECTANGULAR.widthMm)}
            onChange={widthMm => onChange(section => ({ ...RECTANGULAR, ...section, widthMm }))}
          />
          <NumberProperty
            label="Высота"
            {...SIZE}
            value={sharedValue(sections, section => section.heightMm ?? RECTANGULAR.heightMm)}
            onChange={heightMm => onChange(section => ({ ...RECTANGULAR, ...section, heightMm }))}
          />
        </FieldRow>
      )}
    </>
  )
}
