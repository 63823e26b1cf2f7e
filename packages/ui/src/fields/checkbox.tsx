import type { ComponentProps, ReactNode } from 'react'
import { classNames } from '../class-names.ts'

interface CheckboxProps extends Omit<ComponentProps<'input'>, 'type' | 'onChange' | 'children'> {
  checked: boolean
  onChange: (checked: boolean) => void
  /** The text beside the box; a box without one needs an `aria-label`. */
  children?: ReactNode
}

export function Checkbox({ onChange, className, children, ...rest }: CheckboxProps) {
  return (
    <label className={classNames('ui-check', className)}>
      <input {...rest} type="checkbox" onChange={event => onChange(event.target.checked)} />
      {children}
    </label>
  )
}
