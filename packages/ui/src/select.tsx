import type { ComponentProps } from 'react'
import { classNames } from './class-names.ts'

export interface SelectOption<Value> {
  value: Value
  label: string
  disabled?: boolean
}

interface SelectProps<Value> extends Omit<ComponentProps<'select'>, 'value' | 'onChange' | 'children'> {
  /** Accessible name. */
  label: string
  value: Value
  options: readonly SelectOption<Value>[]
  onChange: (value: Value) => void
}

/** A choice from a list. The value comes back as it was given: a number stays a number. */
export function Select<Value extends string | number>({
  label,
  options,
  onChange,
  className,
  ...rest
}: SelectProps<Value>) {
  return (
    <select
      aria-label={label}
      {...rest}
      className={classNames('ui-select', className)}
      onChange={event => onChange(options[event.target.selectedIndex]!.value)}
    >
      {options.map(option => (
        <option key={option.value} value={option.value} disabled={option.disabled}>
          {option.label}
        </option>
      ))}
    </select>
  )
}
