import { Menu as Base } from '@base-ui/react/menu'
import { type ReactNode, useState } from 'react'
import { Button, type ButtonProps } from './button.tsx'
import styles from './menu.module.css'

interface MenuProps extends Omit<ButtonProps, 'ref'> {
  /** What the button that opens the menu shows; the other properties are that button's. */
  trigger: ReactNode
  /** The edge of the button at which the menu lines up. */
  align?: 'start' | 'end'
  children: ReactNode
}

/** A button that opens a list of commands. */
export function Menu({ trigger, align = 'start', children, ...button }: MenuProps) {
  const [opener, setOpener] = useState<HTMLElement | null>(null)
  return (
    <Base.Root modal={false}>
      <Base.Trigger ref={setOpener} disabled={button.disabled} render={<Button {...button} />}>
        {trigger}
      </Base.Trigger>
      {/* Outside an open dialog nothing can be pressed, and outside the page nothing has its look. */}
      <Base.Portal container={opener?.closest<HTMLElement>('dialog, .ui-page') ?? undefined}>
        <Base.Positioner className={styles.place} positionMethod="fixed" align={align} sideOffset={4}>
          <Base.Popup className={styles.menu}>{children}</Base.Popup>
        </Base.Positioner>
      </Base.Portal>
    </Base.Root>
  )
}

interface MenuItemProps {
  onSelect: () => void
  disabled?: boolean
  /** The key that does the same. */
  shortcut?: string
  children: ReactNode
}

export function MenuItem({ onSelect, disabled, shortcut, children }: MenuItemProps) {
  return (
    <Base.Item className={styles.item} disabled={disabled} onClick={() => onSelect()}>
      {children}
      {shortcut && <kbd>{shortcut}</kbd>}
    </Base.Item>
  )
}

export function MenuSeparator() {
  return <Base.Separator className={styles.separator} />
}
