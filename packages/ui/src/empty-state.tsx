import type { ReactNode } from 'react'

/** What stands where a list or a result has nothing to show yet: why, and what to do next. */
export function EmptyState({ title, children }: { title: ReactNode; children?: ReactNode }) {
  return (
    <div className="ui-empty">
      <strong>{title}</strong>
      {children}
    </div>
  )
}
