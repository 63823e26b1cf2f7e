/*
 * Table cells for free text and for removing a row, both thin wrappers around the UI library. The
 * text cell shows what useOwnEdits returns instead of the bare prop, and the button's handler goes
 * through oncePerPress.
 */
import { IconButton, NameInput, oncePerPress } from '@marlox/ui'
import { Trash2 } from 'lucide-react'
import { type Edit, useOwnEdits } from '../../controls/use-own-edits.ts'

interface TextFieldProps {
  label: string
  value: string
  onChange: Edit<string>
  placeholder?: string
  disabled?: boolean
}

export function TextField({ value, onChange, ...rest }: TextFieldProps) {
  const [text, send] = useOwnEdits(value, onChange)
  return <NameInput {...rest} cell optional value={text} onChange={send} spellCheck={false} />
}

export function RemoveRowButton({ label, onClick }: { label: string; onClick: () => void }) {
  return (
    <IconButton label={label} {...oncePerPress(onClick)}>
      <Trash2 size={15} aria-hidden />
    </IconButton>
  )
}
