import { TextInput } from '@marlox/ui'
import { type ComponentProps, useState } from 'react'

interface CommitInputProps
  extends Omit<ComponentProps<typeof TextInput>, 'onChange' | 'onBlur' | 'onKeyDown'> {
  onCommit: (text: string) => void
}

/** Hands a new text over when it is left, and then shows the value again: that of a refused text is the old one. */
export function CommitInput({ value, onCommit, ...input }: CommitInputProps) {
  const [typed, setTyped] = useState<{ from: string; text: string }>()
  // A value that has changed meanwhile makes the text out of date.
  const text = typed?.from === value ? typed.text : value

  return (
    <TextInput
      {...input}
      value={text}
      onChange={edited => setTyped({ from: value, text: edited })}
      onKeyDown={({ key }) => {
        if (key === 'Escape') setTyped(undefined)
      }}
      onBlur={() => {
        setTyped(undefined)
        if (text !== value) onCommit(text)
      }}
    />
  )
}
