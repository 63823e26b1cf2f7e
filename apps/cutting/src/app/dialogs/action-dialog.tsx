import { Button, ModalDialog } from '@marlox/ui'
import { type FormEvent, type ReactNode, useEffect, useRef, useState } from 'react'
import { translate, translateMessage } from '../../language/translate.ts'
import { failureText } from '../../model/failure-text.ts'
import styles from './dialogs.module.css'

/** A press so soon after a dialog that came up by itself was still meant for the page. */
const SURPRISE_MS = 500

export interface ActionDialogProps {
  /** The page's way to run a command; it tells the failure of one whose dialog was dismissed meanwhile. */
  runAction: (action: () => unknown) => Promise<void>
  title: string
  description: string
  actionLabel: string
  cancelLabel?: string
  actionDisabled?: boolean
  /** It comes up by itself, and waits until one of its two buttons answers it. */
  isOffer?: boolean
  /** It holds what the user types: only its buttons close it. */
  holdsWork?: boolean
  /** Closes the dialog itself when it has succeeded. */
  onAction: () => Promise<void>
  onClose: () => void
  children?: ReactNode
}

/** A dialog that offers one action. Its failure is told here: the page's own message would lie behind the dialog. */
export function ActionDialog({
  runAction,
  title,
  description,
  actionLabel,
  cancelLabel = translate('Отмена'),
  actionDisabled = false,
  isOffer = false,
  holdsWork = isOffer,
  onAction,
  onClose,
  children,
}: ActionDialogProps) {
  const [acting, setActing] = useState(false)
  const [failure, setFailure] = useState('')
  const [noticed, setNoticed] = useState(!isOffer)
  useEffect(() => {
    const timer = setTimeout(setNoticed, SURPRISE_MS, true)
    return () => clearTimeout(timer)
  }, [])

  const form = useRef<HTMLFormElement>(null)

  function tell(error: unknown) {
    if (!form.current) throw error
    setFailure(failureText(error))
  }

  async function submit(event: FormEvent) {
    event.preventDefault()
    setFailure('')
    setActing(true)
    await runAction(() => onAction().catch(tell))
    setActing(false)
  }

  return (
    <ModalDialog
      title={title}
      description={description}
      holdsWork={holdsWork}
      closeButton={!isOffer}
      onClose={onClose}
    >
      <form ref={form} className={styles.content} onSubmit={submit}>
        {children}
        {failure && (
          <p role="alert" className="ui-message is-risk">
            {translateMessage(failure)}
          </p>
        )}
        <div className="ui-dialog-actions">
          <Button disabled={!noticed} onClick={onClose}>
            {cancelLabel}
          </Button>
          <Button variant="primary" type="submit" disabled={actionDisabled || acting || !noticed}>
            {actionLabel}
          </Button>
        </div>
      </form>
    </ModalDialog>
  )
}
