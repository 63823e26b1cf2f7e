import { Tabs as Base } from '@base-ui/react/tabs'
import type { ReactNode } from 'react'
import { classNames } from './class-names.ts'

export interface TabItem<Id extends string> {
  id: Id
  title: ReactNode
  icon?: ReactNode
}

interface TabsProps<Id extends string> {
  /** Accessible name of the row of tabs. */
  label: string
  items: readonly TabItem<Id>[]
  selected: Id
  onSelect: (id: Id) => void
  /** The content of the selected tab. */
  children: ReactNode
  /** What stands beside the content whichever tab is selected. */
  beside?: ReactNode
  className?: string
}

export function Tabs<Id extends string>({
  label,
  items,
  selected,
  onSelect,
  children,
  beside,
  className,
}: TabsProps<Id>) {
  return (
    <Base.Root
      value={selected}
      onValueChange={(id: Id) => onSelect(id)}
      className={classNames('ui-tabs', className)}
    >
      <Base.List aria-label={label} activateOnFocus className="ui-tabs-list">
        {items.map(item => (
          <Base.Tab key={item.id} value={item.id} className="ui-tab">
            {item.icon}
            {item.title}
          </Base.Tab>
        ))}
      </Base.List>
      <Base.Panel value={selected} className="ui-tab-panel">
        {children}
      </Base.Panel>
      {beside}
    </Base.Root>
  )
}
