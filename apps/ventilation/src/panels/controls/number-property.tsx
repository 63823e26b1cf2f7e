import { NumberInput, numberFieldText } from '@marlox/ui'
import { isFiniteNumber, roundTo } from '@marlox/ventilation-core'
import { useState } from 'react'
import { useFieldVisit } from './field-visit.ts'
import { PropertyField } from './property-field.tsx'

interface NumberPropertyProps {
  label: string
  /** Nothing where it is not set, or where the selected objects differ. */
  value: number | undefined
  /** Called at every edit that gives an accepted number. */
  onChange: (value: number) => void
  accepts?: (value: number) => boolean
  unit?: string
  hint?: string
  placeholder?: string
  /** These three steer the arrow keys only. */
  min?: number
  max?: number
  step?: number
}

/**
 * The way to a good number often leads through refused ones: a wall with windows can't be 2 or 28 mm high on the
 * way to 2800. So what was typed stays, marked, until the field is left; then it shows what is stored. That is the
 * value with which the field was entered, if the last text was refused.
 */
export function NumberProperty({
  label,
  value,
  onChange,
  accepts = () => true,
  unit,
  hint,
  placeholder = 'Разные',
  ...arrows
}: NumberPropertyProps) {
  const [typed, setTyped] = useState<number>()
  const visit = useFieldVisit()
  // A key that is held down soon makes a number with which nothing can be drawn or calculated.
  const isAccepted = (number: number) => Math.abs(number) <= Number.MAX_SAFE_INTEGER && accepts(number)

  return (
    <PropertyField label={label} unit={unit} hint={hint}>
      <NumberInput
        label={label}
        placeholder={value === undefined ? placeholder : undefined}
        {...arrows}
        value={typed ?? value}
        invalid={typed !== undefined && typed !== value && !(Number.isNaN(typed) && value === undefined)}
        show={number => numberFieldText(isFiniteNumber(number) ? roundTo(number, 3) : undefined)}
        onChange={number => {
          setTyped(number)
          visit.edit(isAccepted(number) ? () => onChange(number) : undefined)
        }}
        onTakeBack={number => {
          setTyped(number)
          visit.edit()
        }}
        onBlur={() => {
          setTyped(undefined)
          visit.leave()
        }}
      />
    </PropertyField>
  )
}

/** A length in whole millimetres, which is not below `min`. */
export function LengthProperty({ min = 1, ...field }: Omit<NumberPropertyProps, 'accepts' | 'unit'>) {
  return <NumberProperty {...field} unit="мм" min={min} accepts={mm => Number.isInteger(mm) && mm >= min} />
}
