import { useId } from 'react'
import { Field, type FieldProps } from './field.tsx'
import { NumberInput, type NumberInputProps } from './number-input.tsx'

export type NumberFieldProps = NumberInputProps & Pick<FieldProps, 'unit' | 'hint' | 'help' | 'fault'>

/** A number input in its field. A fault marks the input and is said under it. */
export function NumberField({ unit, hint, help, fault, ...input }: NumberFieldProps) {
  const faultId = useId()
  return (
    <Field label={input.label} unit={unit} hint={hint} help={help} fault={fault} faultId={faultId}>
      <NumberInput {...input} {...(fault && { invalid: true, 'aria-describedby': faultId })} />
    </Field>
  )
}
