import type { ReactNode } from 'react'
import { type ProductNavigationProps, ProductNavigationWrapper } from './product-navigation-wrapper.tsx'
import styles from './tool-top-bar.module.css'

interface ToolTopBarProps extends ProductNavigationProps {
  /** The small mark before the controls; a narrow window goes without it. */
  edition?: string
  /** The tool's own controls, at the right end. */
  children: ReactNode
}

/** The header of a tool. */
export function ToolTopBar({ edition, children, ...navigation }: ToolTopBarProps) {
  return (
    <header className="topbar marlox-calculator-header">
      <ProductNavigationWrapper {...navigation} />
      <div className={`topbar-right ${styles.controls}`}>
        {edition && <span className={`edition ${styles.edition}`}>{edition}</span>}
        {children}
      </div>
    </header>
  )
}
