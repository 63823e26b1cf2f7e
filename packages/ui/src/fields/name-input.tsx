import type { ComponentProps } from 'react'
import { CELL_GAP, TextInput } from './text-input.tsx'
import { useTyping } from './use-typing.ts'

interface NameInputProps
  extends Omit<ComponentProps<typeof TextInput>, 'numeric' | 'invalid' | 'onChange' | 'onKeyDown'> {
  onChange: (name: string) => void
  /** The thing may go without a name. Any other has its last confirmed one again when the field is emptied. */
  optional?: boolean
  /** Called in place of `onChange` with the last confirmed name, once nothing of what was typed since may stay. */
  onTakeBack?: (name: string) => void
}

export function NameInput({ value, onChange, optional, onTakeBack, onBlur, ...rest }: NameInputProps) {
  const read = (text: string) => ((optional || text.trim()) && !text.includes(CELL_GAP) ? text : undefined)
  const { typing, type, ending } = useTyping(value, onChange, read, onTakeBack)
  return (
    <TextInput
      {...rest}
      invalid={typing?.refused}
      value={typing?.text ?? value}
      onChange={type}
      onKeyDown={ending.onKeyDown}
      onBlur={event => {
        ending.onBlur()
        onBlur?.(event)
      }}
    />
  )
}
