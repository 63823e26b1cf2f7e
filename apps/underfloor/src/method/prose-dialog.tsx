import { Button, ModalDialog } from '@marlox/ui'
import type { ComponentProps, ReactNode } from 'react'
import styles from './prose-dialog.module.css'

/** A long text in chapters, with a second way out at its end. */
export function ProseDialog({ children, ...dialog }: ComponentProps<typeof ModalDialog>) {
  return (
    <ModalDialog size="wide" className={styles.dialog} {...dialog}>
      {children}
      <div className="ui-dialog-actions">
        <Button onClick={dialog.onClose}>Закрыть</Button>
      </div>
    </ModalDialog>
  )
}

export function Chapter({ id, title, children }: { id: string; title: string; children: ReactNode }) {
  return (
    <section aria-labelledby={id} className={styles.chapter}>
      <h3 id={id}>{title}</h3>
      {children}
    </section>
  )
}

export function Formula({ children }: { children: string }) {
  return <p className={styles.formula}>{children}</p>
}
