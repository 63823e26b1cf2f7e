/*
 * Draws the calculator's header: an icon hidden from screen readers, the title, then whatever
 * children the caller passes.
 */
import { Calculator } from 'lucide-react'
import type { ReactNode } from 'react'
import styles from './frame.module.css'

export function CalculatorHeader({ children }: { children?: ReactNode }) {
  return (
    <header className={styles.header}>
      <Calculator size={22} aria-hidden />
      <p>
        <b>Quenvar</b>
        <small>Теплотехнический калькулятор</small>
      </p>
      {children}
    </header>
  )
}
