import { Button, ModalDialog } from '@marlox/ui'
import { type FormEvent, type ReactNode, useState } from 'react'
import { translate, translateMessage } from '../../language/translate.ts'
import { failureText } from '../../model/failure-text.ts'
import styles from './dialogs.module.css'

interface ActionDialogProps {
  title: string
  description: string
  actionLabel: string
  cancelLabel?: string
  actionDisabled?: boolean
  /** Closes the dialog itself when it has succeeded. */
  onAction: () => Promise<void>
  onClose: () => void
  children?: ReactNode
}

/** A dialog that offers one action. Its failure is told here: the page's own message would lie behind the dialog. */
export function ActionDialog({
  title,
  description,
  actionLabel,
  cancelLabel = translate('Отмена'),
  actionDisabled = false,
  onAction,
  onClose,
  children,
}: ActionDialogProps) {
  const [acting, setActing] = useState(false)
  const [failure, setFailure] = useState('')

  async function submit(event: FormEvent) {
    event.preventDefault()
    setFailure('')
    setActing(true)
    await onAction().catch(error => setFailure(failureText(error)))
    setActing(false)
  }

  return (
    <ModalDialog title={title} description={description} onClose={onClose}>
      <form className={styles.content} onSubmit={submit}>
        {children}
        {failure && (
          <p role="alert" className="ui-message is-risk">
            {translateMessage(failure)}
          </p>
        )}
        <div className="ui-dialog-actions">
          <Button onClick={onClose}>{cancelLabel}</Button>
          <Button variant="primary" type="submit" disabled={actionDisabled || acting}>
            {actionLabel}
          </Button>
        </div>
      </form>
    </ModalDialog>
  )
}
