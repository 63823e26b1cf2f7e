import type { ComponentProps } from 'react'
import { classNames } from '../class-names.ts'

interface TextInputProps extends Omit<ComponentProps<'input'>, 'value' | 'onChange'> {
  /** Accessible name. */
  label: string
  value: string
  onChange: (text: string) => void
  /** Looks like a number field, for an owner that keeps the typed text itself and reads it later. */
  numeric?: boolean
  invalid?: boolean
}

export function TextInput({ label, onChange, numeric, invalid, className, ...rest }: TextInputProps) {
  return (
    <input
      autoComplete="off"
      inputMode={numeric ? 'decimal' : undefined}
      aria-label={label}
      aria-invalid={invalid || undefined}
      {...rest}
      className={classNames('ui-input', numeric && 'ui-number', className)}
      onChange={event => onChange(event.target.value)}
    />
  )
}
