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
      <Base.Portal container={menuHome(opener)}>
        <Base.Positioner className={styles.place} positionMethod="fixed" align={align} sideOffset={4}>
          <Base.Popup className={styles.menu}>{children}</Base.Popup>
        </Base.Positioner>
      </Base.Portal>
    </Base.Root>
  )
}

interface PointMenuProps {
  /** Accessible name. */
  label: string
  /** Pixels from the top left corner of the nearest positioned ancestor. */
  at: { x: number; y: number }
  onClose: () => void
  children: ReactNode
}

/** The commands of a right click on something that is no element. It is open as long as its owner shows it. */
export function PointMenu({ label, at, onClose, children }: PointMenuProps) {
  const [anchor, setAnchor] = useState<HTMLElement | null>(null)
  return (
    <Base.Root open={anchor !== null} onOpenChange={open => open || onClose()}>
      <span ref={setAnchor} style={{ position: 'absolute', left: at.x, top: at.y }} />
      <Base.Portal container={menuHome(anchor)} onContextMenu={event => event.preventDefault()}>
        <Base.Positioner
          className={styles.place}
          anchor={anchor}
          positionMethod="fixed"
          align="start"
          sideOffset={2}
        >
          <Base.Popup className={styles.menu} aria-label={label} onKeyDown={event => event.stopPropagation()}>
            {children}
          </Base.Popup>
        </Base.Positioner>
      </Base.Portal>
    </Base.Root>
  )
}

/** Outside an open dialog nothing can be pressed, and outside the page nothing has its look. */
function menuHome(opener: HTMLElement | null): HTMLElement | undefined {
  return opener?.closest<HTMLElement>('dialog, .ui-page') ?? undefined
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
