/*
 * Wraps the rows given as children in a table with the shared styles, small on request, and names
 * it for screen readers by the label.
 */
import { classNames } from '@marlox/ui'
import type { ReactNode } from 'react'
import styles from './section-table.module.css'

interface SectionTableProps {
  label?: string
  /** In the small type of a card. */
  compact?: boolean
  children: ReactNode
}

export function SectionTable({ label, compact, children }: SectionTableProps) {
  return (
    <table className={classNames('ui-table', styles.table, compact && styles.compact)} aria-label={label}>
      {children}
    </table>
  )
}
