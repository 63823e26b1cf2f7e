import { IconButton, TextInput } from '@marlox/ui'
import { Trash2 } from 'lucide-react'
import { oncePerDoubleClick } from '../../controls/once-per-double-click.ts'
import { type Edit, useOwnEdits } from '../use-own-edits.ts'

interface TextFieldProps {
  label: string
  value: string
  onChange: Edit<string>
  disabled?: boolean
}

export function TextField({ value, onChange, ...rest }: TextFieldProps) {
  const [text, send] = useOwnEdits(value, onChange)
  return <TextInput {...rest} value={text} onChange={send} spellCheck={false} />
}

export function RemoveRowButton({ label, onClick }: { label: string; onClick: () => void }) {
  return (
    <IconButton label={label} onClick={oncePerDoubleClick(onClick)}>
      <Trash2 size={15} aria-hidden />
    </IconButton>
  )
}
