import type { ReactNode } from 'react'
import styles from './badge.module.css'

/** A state in a word or two. */
export function Badge({ tone, children }: { tone: 'pass' | 'warning' | 'quiet'; children: ReactNode }) {
  return <span className={`${styles.badge} ${styles[tone]}`}>{children}</span>
}
