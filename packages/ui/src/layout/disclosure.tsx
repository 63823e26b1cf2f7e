import { ChevronRight } from 'lucide-react'
import type { ReactNode } from 'react'

/** A block that opens under its title. */
export function Disclosure({
  title,
  open,
  children,
}: {
  title: ReactNode
  /** Whether it starts open. */
  open?: boolean
  children: ReactNode
}) {
  return (
    <details className="ui-disclosure" open={open}>
      <summary>
        <ChevronRight size={14} aria-hidden />
        {title}
      </summary>
      {children}
    </details>
  )
}
