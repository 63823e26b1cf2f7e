import { Button, ModalDialog } from '@marlox/ui'

interface ReplaceProjectDialogProps {
  name: string
  onOpen: () => void
  onClose: () => void
}

/** Asks before another project takes the place of edits that are nowhere else. */
export function ReplaceProjectDialog({ name, onOpen, onClose }: ReplaceProjectDialogProps) {
  return (
    <ModalDialog
      title="Вы уверены?"
      description={`Изменения в проекте «${name}» не сохранены ни в файл, ни в облако. Открытый проект заменит их.`}
      onClose={onClose}
    >
      <div className="ui-dialog-actions">
        <Button onClick={onClose}>Отмена</Button>
        <Button variant="primary" onClick={onOpen}>
          Открыть проект
        </Button>
      </div>
    </ModalDialog>
  )
}
