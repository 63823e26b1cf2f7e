/*
 * Supplies the plain parts from which the side panels are put together, from the outer frame down
 * to titles, notices and read-only figures. They hold no state and only lay out what they are
 * given, with classes from one shared stylesheet. Notifying is the prop through which components
 * hand the toast function down to where a refusal has to be told.
 */
import { classNames } from '@marlox/ui'
import { Info, type LucideIcon, TriangleAlert } from 'lucide-react'
import type { ReactNode } from 'react'
import styles from './panel.module.css'

export interface Notifying {
  /** Shows a toast. */
  notify: (message: string) => void
}

export function Panel({ children }: { children: ReactNode }) {
  return <div className={styles.panel}>{children}</div>
}

export function FieldRow({ children }: { children: ReactNode }) {
  return <div className={styles.row}>{children}</div>
}

interface PanelTitleProps {
  icon?: LucideIcon
  /** Above the title: the kind of object. */
  caption?: string
  title: string
  note?: string
  /** The one button that goes with the title. */
  children?: ReactNode
}

/**
 * A missing or empty icon, caption or note leaves no element behind, so the heading takes no space
 * for it.
 */
export function PanelTitle({ icon: Icon, caption, title, note, children }: PanelTitleProps) {
  return (
    <header className={styles.heading}>
      {Icon && <Icon size={17} aria-hidden />}
      <div>
        {caption && <p className={styles.caption}>{caption}</p>}
        <h2>{title}</h2>
        {note && <p className="ui-note">{note}</p>}
      </div>
      {children}
    </header>
  )
}

interface PanelNoticeProps {
  warning?: boolean
  icon?: LucideIcon
  children: ReactNode
}

/**
 * An icon that is passed in wins; otherwise `warning` chooses the triangle and its absence the
 * info sign.
 */
export function PanelNotice({
  warning,
  icon: Icon = warning ? TriangleAlert : Info,
  children,
}: PanelNoticeProps) {
  return (
    <p className={classNames('ui-message', warning && 'is-warning', styles.notice)}>
      <Icon size={15} aria-hidden />
      <span>{children}</span>
    </p>
  )
}

/** Values that can only be read. */
export function Figures({ rows }: { rows: [name: string, value: string][] }) {
  // The name is also the key of its row, so the names within one list must differ.
  return (
    <dl className={styles.figures}>
      {rows.map(([name, value]) => (
        <div key={name}>
          <dt>{name}</dt>
          <dd>{value}</dd>
        </div>
      ))}
    </dl>
  )
}

export function Card({ children }: { children: ReactNode }) {
  return <div className={styles.card}>{children}</div>
}
