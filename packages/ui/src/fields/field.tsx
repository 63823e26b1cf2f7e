import type { ReactNode } from 'react'
import { classNames } from '../class-names.ts'
import { HelpMark } from '../overlays/help-mark.tsx'

export interface FieldProps {
  /** The caption. The control carries its own accessible name. */
  label: string
  unit?: string
  /** A small line under the control. */
  hint?: string
  /** The text behind the help mark. */
  help?: string
  /** Why the value is refused; it takes the place of the hint. */
  fault?: string
  /** Lets the control name the reason as its description. */
  faultId?: string
  className?: string
  children: ReactNode
}

/** A control with its caption, unit, help mark and hint. */
export function Field({ label, unit, hint, help, fault, faultId, className, children }: FieldProps) {
  return (
    <div className={classNames('ui-field', className)}>
      <span className="ui-field-caption">
        {label}
        {help && <HelpMark subject={label} text={help} />}
      </span>
      <span className="ui-field-line">
        {children}
        {unit && <span className="ui-unit">{unit}</span>}
      </span>
      {fault ? (
        <small id={faultId} className="ui-field-fault">
          {fault}
        </small>
      ) : (
        hint && <small className="ui-field-hint">{hint}</small>
      )}
    </div>
  )
}
