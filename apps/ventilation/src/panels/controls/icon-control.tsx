/*
 * Draws the library's icon button with an optional switched-on or destructive look; a className
 * from the caller replaces both, since the remaining props are spread last.
 */
import { classNames, IconButton } from '@marlox/ui'
import type { ComponentProps } from 'react'
import styles from './panel.module.css'

interface IconControlProps extends ComponentProps<typeof IconButton> {
  pressed?: boolean
  destructive?: boolean
}

export function IconControl({ pressed, destructive, ...button }: IconControlProps) {
  const className = classNames(pressed && styles.switchedOn, destructive && styles.destructive)
  return <IconButton aria-pressed={pressed} className={className} {...button} />
}
