import type { ComponentProps } from 'react'
import { classNames } from '../class-names.ts'

export interface SelectOption<Value> {
  value: Value
  label: string
  disabled?: boolean
  /** The heading that it shares with its neighbours. */
  group?: string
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
      onChange={event => onChange(options.find(({ value }) => String(value) === event.target.value)!.value)}
    >
      {[...Map.groupBy(options, ({ group }) => group)].flatMap(([group, members]) =>
        group === undefined ? (
          members.map(optionElement)
        ) : (
          <optgroup key={group} label={group}>
            {members.map(optionElement)}
          </optgroup>
        ),
      )}
    </select>
  )
}

function optionElement({ value, label, disabled }: SelectOption<string | number>) {
  return (
    <option key={value} value={value} disabled={disabled}>
      {label}
    </option>
  )
}
