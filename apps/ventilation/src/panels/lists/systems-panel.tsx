/*
 * Lists the systems and lets the user add, reorder and delete them, while SystemCard edits a
 * single one. Local state holds the id of the system being dragged and the system whose deletion
 * is being asked about; the dialog is open as long as the latter is set. Dragging and the arrow
 * keys both work out a new list of ids and give it to reorderSystems.
 */
import { IconButton, oncePerPress } from '@marlox/ui'
import { type AirSystem, findSystem, isDefaultSystem } from '@marlox/ventilation-core'
import { GripVertical, Network, Plus } from 'lucide-react'
import { type ComponentProps, useState } from 'react'
import { useEditor, useEditorStore } from '../../editor-context.ts'
import { type Notifying, Panel, PanelNotice, PanelTitle } from '../controls/panel-parts.tsx'
import { DeleteSystemDialog } from './delete-system-dialog.tsx'
import styles from './lists.module.css'
import { SystemCard } from './system-card.tsx'

/**
 * Other keys find nothing here and are left to their usual effect.
 */
const ARROW_OFFSETS: Record<string, number> = { ArrowUp: -1, ArrowDown: 1 }

export function SystemsPanel({ notify }: Notifying) {
  const editor = useEditorStore()
  const systems = useEditor(state => state.project.systems)
  const [draggedId, setDraggedId] = useState<string>()
  const [asked, setAsked] = useState<AirSystem>()
  // The default system takes no part in the ordering, so its id is missing from what
  // reorderSystems gets.
  const order = systems.map(({ id }) => id).filter(id => !isDefaultSystem(id))
  const { addSystem, reorderSystems } = editor.getState()

  function add() {
    const id = addSystem()
    // The state is read anew, because the `systems` of this render do not contain the added one
    // yet.
    notify(`Создана сеть «${findSystem(editor.getState().project, id)?.name ?? 'Сеть'}»`)
  }

  // Makes the props for the handle of one system, which is both what is dragged and where another
  // can be dropped.
  const reordering = (id: string): ComponentProps<'button'> => ({
    draggable: true,
    onDragStart({ dataTransfer }) {
      dataTransfer.effectAllowed = 'move'
      dataTransfer.setData('text/plain', id)
      setDraggedId(id)
    },
    // Cancelling this event is what permits a drop. Something dragged in from elsewhere leaves
    // `draggedId` undefined and is not accepted.
    onDragOver: event => draggedId !== undefined && event.preventDefault(),
    onDrop(event) {
      event.preventDefault()
      // A system dropped on itself must be left out: it would be missing from `others`, and the
      // index -1 would put it before the last one.
      if (draggedId !== undefined && draggedId !== id) {
        // The target is looked up after the removal, so the dragged system lands directly before
        // it: with A, B, C, dropping A on C gives B, A, C, and dropping C on A gives C, A, B.
        const others = order.filter(other => other !== draggedId)
        reorderSystems(others.toSpliced(others.indexOf(id), 0, draggedId))
      }
      setDraggedId(undefined)
    },
    // Also clears the mark when the drag ends away from any handle, where no drop arrives.
    onDragEnd: () => setDraggedId(undefined),
    onKeyDown(event) {
      const offset = ARROW_OFFSETS[event.key]
      if (!offset) return
      // Otherwise the arrow would scroll as well.
      event.preventDefault()
      reorderSystems(moveInList(order, id, offset))
    },
  })

  return (
    <Panel>
      <PanelTitle icon={Network} title="Сети модели" note="Независимые трассы и оборудование">
        <IconButton label="Добавить сеть" {...oncePerPress(add)}>
          <Plus size={17} aria-hidden />
        </IconButton>
      </PanelTitle>
      <ul className={styles.list}>
        {systems.map(system => (
          <SystemCard
            key={system.id}
            system={system}
            dragged={system.id === draggedId}
            onDelete={() => setAsked(system)}
            notify={notify}
            handle={
              <IconButton
                label={`Переместить сеть ${system.name}`}
                tooltip="Перетащите для изменения порядка. Стрелки меняют позицию."
                {...reordering(system.id)}
              >
                <GripVertical size={15} aria-hidden />
              </IconButton>
            }
          />
        ))}
      </ul>
      <PanelNotice>
        Выбирайте активную сеть в верхней строке. Другие видимые сети остаются фоном и не участвуют в
        редактировании.
      </PanelNotice>
      {asked && <DeleteSystemDialog system={asked} onClose={() => setAsked(undefined)} notify={notify} />}
    </Panel>
  )
}

/**
 * Returns the list unchanged if the id is not in it or the move would pass either end. `to` counts
 * in the list after the removal: moving A by 1 in A, B, C leaves B, C and inserts at 1, which
 * gives B, A, C.
 */
function moveInList(list: string[], id: string, offset: number): string[] {
  const from = list.indexOf(id)
  const to = from + offset
  if (from < 0 || to < 0 || to >= list.length) return list
  return list.toSpliced(from, 1).toSpliced(to, 0, id)
}
