import type { ReactNode } from 'react'

interface EmptyStateProps {
  picture?: ReactNode
  title: ReactNode
  children?: ReactNode
}

/** What stands where a list or a result has nothing to show yet: why, and what to do next. */
export function EmptyState({ picture, title, children }: EmptyStateProps) {
  return (
    <div className="ui-empty">
      {picture}
      <strong>{title}</strong>
      {children}
    </div>
  )
}
