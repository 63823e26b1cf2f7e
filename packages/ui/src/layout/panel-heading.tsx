import type { ReactNode } from 'react'

interface PanelHeadingProps {
  /** The step of the work that the panel stands for, such as "01". */
  step?: string
  title: ReactNode
  note?: ReactNode
  /** Controls at the right end. */
  children?: ReactNode
}

export function PanelHeading({ step, title, note, children }: PanelHeadingProps) {
  return (
    <header className="ui-panel-head">
      {step && <span className="ui-step">{step}</span>}
      <div className="ui-panel-title">
        <h2>{title}</h2>
        {note && <p>{note}</p>}
      </div>
      {children}
    </header>
  )
}
