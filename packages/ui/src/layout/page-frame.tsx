import type { ReactNode } from 'react'

interface PageFrameProps {
  header: ReactNode
  footer: ReactNode
  /** Floats above the bottom of the window. */
  notice?: ReactNode
  children: ReactNode
}

/** The frame of a tool: its header, its working area and its footer. */
export function PageFrame({ header, footer, notice, children }: PageFrameProps) {
  return (
    <div className="ui-page ui-frame">
      {header}
      <main>{children}</main>
      <footer className="ui-frame-foot">{footer}</footer>
      <div className="ui-frame-notice">{notice}</div>
    </div>
  )
}
