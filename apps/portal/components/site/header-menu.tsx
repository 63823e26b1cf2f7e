'use client'

import { NavigationMenu } from '@base-ui/react/navigation-menu'
import { ChevronDown } from 'lucide-react'
import { type FocusEvent, type ReactNode, useRef, useState } from 'react'

interface HeaderMenuProps {
  label: string
  ariaLabel?: string
  /** The entries, each a `HeaderMenuLink`. */
  children: ReactNode
}

/** A dropdown of links that opens under the pointer, on a press and on keyboard focus. */
export function HeaderMenu({ label, ariaLabel, children }: HeaderMenuProps) {
  const [value, setValue] = useState<string | null>(null)
  // Escape gives the focus back to the trigger, which must not open the menu again.
  const closedByEscape = useRef(false)

  function openOnKeyboardFocus(event: FocusEvent<HTMLElement>) {
    const returned = closedByEscape.current
    closedByEscape.current = false
    if (!returned && event.currentTarget.matches(':focus-visible')) setValue('menu')
  }

  return (
    <NavigationMenu.Root
      className="qvr-header-tools"
      aria-label={ariaLabel ?? label}
      value={value}
      onValueChange={(next, details) => {
        // The menu is open already when the pointer or the focus arrives; the press that follows must not close it.
        if (next === null && details.reason === 'trigger-press') {
          details.cancel()
          return
        }
        closedByEscape.current = next === null && details.reason === 'escape-key'
        setValue(next)
      }}
    >
      <NavigationMenu.List className="qvr-header-tools-list">
        <NavigationMenu.Item value="menu">
          <NavigationMenu.Trigger
            className="qvr-header-tools-trigger"
            aria-label={ariaLabel}
            onFocus={openOnKeyboardFocus}
            onBlur={() => {
              closedByEscape.current = false
            }}
          >
            <span className="qvr-header-menu-label">{label}</span>
            <NavigationMenu.Icon className="qvr-header-menu-chevron">
              <ChevronDown size={16} aria-hidden="true" />
            </NavigationMenu.Icon>
          </NavigationMenu.Trigger>
          <NavigationMenu.Content className="qvr-tools-content">
            <ul className="qvr-tools-links">{children}</ul>
          </NavigationMenu.Content>
        </NavigationMenu.Item>
      </NavigationMenu.List>
      <NavigationMenu.Portal>
        <NavigationMenu.Positioner className="qvr-tools-positioner" sideOffset={8} align="end">
          <NavigationMenu.Popup className="qvr-tools-popup">
            <NavigationMenu.Viewport />
          </NavigationMenu.Popup>
        </NavigationMenu.Positioner>
      </NavigationMenu.Portal>
    </NavigationMenu.Root>
  )
}

export function HeaderMenuLink(props: NavigationMenu.Link.Props) {
  return (
    <li>
      <NavigationMenu.Link {...props} className="qvr-tools-link" closeOnClick />
    </li>
  )
}
