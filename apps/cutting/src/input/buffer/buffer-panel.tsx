import { parsePartBuffer, parseStockBuffer } from '@marlox/cutting-core'
import { Button, oncePerPress } from '@marlox/ui'
import { ListPlus } from 'lucide-react'
import { type ClipboardEventHandler, type ReactNode, useMemo } from 'react'
import { type Edit, useOwnEdits } from '../../controls/use-own-edits.ts'
import { translate, translateMessage } from '../../language/translate.ts'
import type { TableKind } from '../../model/order.ts'
import styles from './buffer.module.css'
import { BufferEditor } from './buffer-editor.tsx'

interface BufferPanelProps {
  kind: TableKind
  value: string
  busy: boolean
  onChange: Edit<string>
  onAdd: () => Promise<void>
  onClear: () => void
  onPaste?: ClipboardEventHandler
  /** The panel's own further source of rows. */
  action: ReactNode
  /** Stands above the editor. */
  children?: ReactNode
}

/** Where a list is typed or pasted, and checked line by line, before it goes into its table. */
export function BufferPanel({
  kind,
  value,
  busy,
  onChange,
  onAdd,
  onClear,
  onPaste,
  action,
  children,
}: BufferPanelProps) {
  const [text, send] = useOwnEdits(value, onChange)
  const { rows, issues, refused } = useMemo(
    () => (kind === 'stocks' ? parseStockBuffer(text) : parsePartBuffer(text)),
    [kind, text],
  )
  // What stays is shown at once: a list that is pasted now must not bring back the one being added.
  const add = () => send(refused, onAdd)
  return (
    <div className={styles.panel}>
      {children}
      <BufferEditor
        kind={kind}
        text={text}
        issues={issues}
        disabled={busy}
        onChange={send}
        onPaste={onPaste}
      />
      <div className={styles.actions}>
        <Button disabled={busy || rows.length === 0} {...oncePerPress(add)}>
          <ListPlus size={15} aria-hidden /> {translate('Добавить из буфера')}
        </Button>
        <small className={styles.count}>
          {translate('Корректных:')} {rows.length}
          {issues.length > 0 && (
            <span className="ui-tone-risk">{translate(' · ошибок: {0}', issues.length)}</span>
          )}
        </small>
        <span className={styles.further}>
          {action}
          <Button variant="link" disabled={busy} {...oncePerPress(onClear)}>
            {translate('Очистить форму')}
          </Button>
        </span>
      </div>
      {rows.length > 0 && (
        <small className="ui-tone-warning">
          {translate('Пока строки не добавлены, расчёт их не учитывает.')}
        </small>
      )}
      {issues.length > 0 && (
        <ul className={styles.issues}>
          {issues.map(({ line, message }) => (
            <li key={line}>
              {translate('Строка')} {line}: {translateMessage(message)}
            </li>
          ))}
        </ul>
      )}
    </div>
  )
}
