import { Field, Select } from '@marlox/ui'
import type { ComponentProps } from 'react'

/** A press on the caption focuses the control. */
export function PropertyField(field: ComponentProps<typeof Field>) {
  return (
    // biome-ignore lint/a11y/noLabelWithoutControl: the control is among the children
    <label>
      <Field {...field} />
    </label>
  )
}

interface ChoiceFieldProps<Value> {
  label: string
  /** Nothing where the selected objects differ. */
  value: Value | undefined
  options: readonly { value: Value; label: string }[]
  mixedLabel?: string
  onChange: (value: Value) => void
}

export function ChoiceField<Value extends string>({
  label,
  value,
  options,
  mixedLabel = 'Разные значения',
  onChange,
}: ChoiceFieldProps<Value>) {
  const mixed = value === undefined ? [{ value: '' as const, label: mixedLabel, disabled: true }] : []
  return (
    <PropertyField label={label}>
      <Select<Value | ''>
        label={label}
        value={value ?? ''}
        options={[...mixed, ...options]}
        onChange={chosen => chosen !== '' && onChange(chosen)}
      />
    </PropertyField>
  )
}
