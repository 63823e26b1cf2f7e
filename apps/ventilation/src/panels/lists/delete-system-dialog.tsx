/*
 * Asks before a system is deleted and shows how many objects it holds. With objects there is a
 * choice between transferring them and deleting them too; an empty system gets the plain deletion
 * only. The choice becomes the mode given to removeSystem.
 */
import { Button, counted, ModalDialog } from '@marlox/ui'
import { type AirSystem, countSystemObjects } from '@marlox/ventilation-core'
import { useEditor } from '../../editor-context.ts'
import styles from '../controls/panel.module.css'
import { type Notifying, PanelNotice } from '../controls/panel-parts.tsx'
import { reportRefusal } from '../controls/report-refusal.ts'

interface DeleteSystemDialogProps extends Notifying {
  system: AirSystem
  onClose: () => void
}

export function DeleteSystemDialog({ system, onClose, notify }: DeleteSystemDialogProps) {
  // Read from the store and not passed in, so the counts follow the project while the dialog is
  // open.
  const project = useEditor(state => state.project)
  const removeSystem = useEditor(state => state.removeSystem)
  // `total` decides the form of the dialog: at 0 the counts, the warning and the transfer button
  // are left out.
  const { nodes, segments, components, fanSlots, total } = countSystemObjects(project, system.id)

  // The dialog closes after a refusal as well. The reason is then told by `notify` alone, and
  // another try means opening the dialog again.
  function remove(mode: 'transfer' | 'delete') {
    reportRefusal(removeSystem(system.id, mode), notify)
    onClose()
  }

  return (
    <ModalDialog title={`Удалить сеть «${system.name}»?`} onClose={onClose}>
      <div className={styles.stack}>
        {total > 0 ? (
          <>
            <p>
              В сети: {counted(nodes, 'точка', 'точки', 'точек')},{' '}
              {counted(segments, 'участок', 'участка', 'участков')},{' '}
              {counted(components, 'элемент', 'элемента', 'элементов')} и{' '}
              {counted(fanSlots, 'место', 'места', 'мест')} вентилятора.
            </p>
            <PanelNotice warning>
              Перенос сохранит геометрию и существующие связи. Новые соединения на пересечениях не создаются.
            </PanelNotice>
          </>
        ) : (
          <p>В сети нет объектов.</p>
        )}
        <div className="ui-dialog-actions">
          <Button onClick={onClose}>Отмена</Button>
          {total > 0 && <Button onClick={() => remove('transfer')}>Перенести в Default</Button>}
          <Button variant="danger" onClick={() => remove('delete')}>
            {total > 0 ? 'Удалить с объектами' : 'Удалить сеть'}
          </Button>
        </div>
      </div>
    </ModalDialog>
  )
}
