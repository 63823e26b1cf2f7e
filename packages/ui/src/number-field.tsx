import { HelpMark } from './help-mark.tsx'
import { NumberInput, type NumberInputProps } from './number-input.tsx'

interface NumberFieldProps extends NumberInputProps {
  unit?: string
  /** A small line under the field. */
  hint?: string
  /** The text behind the help mark. */
  help?: string
}

/** A number input with its caption, unit, help mark and hint. */
export function NumberField({ unit, hint, help, ...input }: NumberFieldProps) {
  return (
    <div className="ui-field">
      <span className="ui-field-caption">
        {input.label}
        {help && <HelpMark subject={input.label} text={help} />}
      </span>
      <span className="ui-field-line">
        <NumberInput {...input} />
        {unit && <span className="ui-unit">{unit}</span>}
      </span>
      {hint && <small className="ui-field-hint">{hint}</small>}
    </div>
  )
}
