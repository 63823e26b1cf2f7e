import { oncePerPress } from '@marlox/ui'
import type { OpeningKind } from '@marlox/ventilation-core'
import { Trash2 } from 'lucide-react'
import type { ReactNode } from 'react'
import type { ClientPoint } from '../../shell/command-bus.ts'
import { IconControl } from '../controls/icon-control.tsx'
import { type Notifying, Panel, PanelTitle } from '../controls/panel-parts.tsx'

export interface SelectionActions extends Notifying {
  onOpenWallCalculator: () => void
  /** The pointer tells where to explain a refusal. */
  onDeleteSelected: (pointer: ClientPoint) => void
  renameOpenings: (kind: OpeningKind, ids: string[], text: string) => void
}

interface ObjectPanelProps {
  caption: string
  title: string
  onDelete: (pointer: ClientPoint) => void
  deleteLabel?: string
  /** The button still answers a press, with the reason. */
  deleteBlocked?: boolean
  children: ReactNode
}

/** The frame of whatever is selected: what it is, its name, and the button that deletes it. */
export function ObjectPanel({
  caption,
  title,
  onDelete,
  deleteLabel = 'Удалить',
  deleteBlocked,
  children,
}: ObjectPanelProps) {
  return (
    <Panel>
      <PanelTitle caption={caption} title={title}>
        <IconControl
          label={deleteLabel}
          destructive
          aria-disabled={deleteBlocked}
          {...oncePerPress(({ clientX, clientY }) => onDelete({ clientX, clientY }))}
        >
          <Trash2 size={16} aria-hidden />
        </IconControl>
      </PanelTitle>
      {children}
    </Panel>
  )
}
