import type { KeyboardEventHandler, ReactNode } from 'react'
import { translate } from '../../language/translate.ts'
import type { TableKind } from '../../model/order.ts'
import styles from './table.module.css'

interface TableFrameProps {
  kind: TableKind
  label: string
  busy: boolean
  /** The header cells but that of the last column, which holds the delete buttons. */
  head: ReactNode
  onKeyDown?: KeyboardEventHandler<HTMLTableElement>
  children: ReactNode
}

/** A table of fields that scrolls under its header. It is disabled as a whole, so that no row renders for that. */
export function TableFrame({ kind, label, busy, head, onKeyDown, children }: TableFrameProps) {
  return (
    <fieldset disabled={busy} className={styles.frame}>
      <table aria-label={label} className={`${styles.table} ${styles[kind]}`} onKeyDown={onKeyDown}>
        <thead>
          <tr>
            {head}
            <th>
              <span className="ui-hidden">{translate('Удалить')}</span>
            </th>
          </tr>
        </thead>
        <tbody>{children}</tbody>
      </table>
    </fieldset>
  )
}
