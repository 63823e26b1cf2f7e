import type { ClipboardEvent, ComponentProps, DragEvent } from 'react'
import { classNames } from '../class-names.ts'
import { useEntries } from './use-entries.ts'

export interface TextInputProps extends Omit<ComponentProps<'input'>, 'value' | 'onChange'> {
  /** Accessible name. */
  label: string
  value: string
  onChange: (text: string) => void
  /** Looks like a number field, for an owner that keeps the typed text itself and reads it later. */
  numeric?: boolean
  /** Holds one value, like every number field: neither a dragged text nor several cells of a table. */
  cell?: boolean
  invalid?: boolean
}

export function TextInput({
  label,
  value,
  onChange,
  numeric,
  cell = numeric,
  invalid,
  className,
  onKeyDown,
  onBlur,
  ...rest
}: TextInputProps) {
  const entries = useEntries(value, onChange)
  return (
    <input
      autoComplete="off"
      inputMode={numeric ? 'decimal' : undefined}
      aria-label={label}
      aria-invalid={invalid || undefined}
      {...(cell && ONE_VALUE)}
      {...rest}
      className={classNames('ui-input', numeric && 'ui-number', className)}
      value={value}
      onInput={entries.onInput}
      onChange={entries.onChange}
      onKeyDown={event => {
        onKeyDown?.(event)
        entries.onKeyDown(event)
      }}
      onBlur={event => {
        entries.onBlur()
        onBlur?.(event)
      }}
    />
  )
}

/** Stands between cells that were pasted into one field. No number and no name has it, so the field refuses the text. */
export const CELL_GAP = '⇥'

const ONE_VALUE = {
  // A marked number dragged by a slip would go over into the next field.
  onDragStart: (event: DragEvent) => event.preventDefault(),
  onDragOver(event: DragEvent) {
    event.preventDefault()
    event.dataTransfer.dropEffect = 'none'
  },
  onPaste(event: ClipboardEvent) {
    const cells = event.clipboardData
      .getData('text/plain')
      .trim()
      .split(/[\t\r\n]+/)
    if (cells.length < 2) return
    event.preventDefault()
    document.execCommand('insertText', false, cells.join(CELL_GAP))
  },
}
