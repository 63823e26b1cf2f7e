import type { ComponentProps } from 'react'
import { classNames } from '../class-names.ts'

const VARIANT_CLASSES = {
  plain: 'ui-button',
  /** The one thing to do next. */
  primary: 'ui-button is-primary',
  /** Destroys something. */
  danger: 'ui-button is-danger',
  /** Looks like a link in a text. */
  link: 'ui-link-button',
  /** A row of a list or table that can be pressed as a whole. */
  row: 'ui-row-button',
}

export interface ButtonProps extends ComponentProps<'button'> {
  variant?: keyof typeof VARIANT_CLASSES
}

/** A button with a text. It submits a form only with `type="submit"`; `aria-pressed` shows it switched on. */
export function Button({ variant = 'plain', className, ...rest }: ButtonProps) {
  return <button type="button" {...rest} className={classNames(VARIANT_CLASSES[variant], className)} />
}
