import { Tabs as Base } from '@base-ui/react/tabs'
import { memo, type ReactNode } from 'react'
import { classNames } from '../class-names.ts'

interface TabItem<Id extends string> {
  id: Id
  title: ReactNode
  icon?: ReactNode
}

interface TabsProps<Id extends string> {
  /** Accessible name of the row of tabs. */
  label: string
  /** Best the same list each time: the row is drawn anew with another one. */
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
      <TabRow label={label} items={items} />
      <Base.Panel value={selected} className="ui-tab-panel">
        {children}
      </Base.Panel>
      {beside}
    </Base.Root>
  )
}

const TabRow = memo(function TabRow({ label, items }: Pick<TabsProps<string>, 'label' | 'items'>) {
  return (
    <Base.List aria-label={label} activateOnFocus className="ui-tabs-list">
      {items.map(item => (
        <Base.Tab key={item.id} value={item.id} className="ui-tab">
          {item.icon}
          {item.title}
        </Base.Tab>
      ))}
    </Base.List>
  )
})
