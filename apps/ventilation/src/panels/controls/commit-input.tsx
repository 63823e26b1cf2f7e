import { TextInput } from '@marlox/ui'
import { type ComponentProps, useState } from 'react'

interface CommitInputProps extends Omit<ComponentProps<typeof TextInput>, 'onChange'> {
  onCommit: (text: string) => void
  onEdit?: () => void
  /** Commits a text that was not changed, too. */
  always?: boolean
}

/** Hands its text over when it is left. A refused text stays for correction, until the value changes. */
export function CommitInput({ value, onCommit, onEdit, always = false, ...input }: CommitInputProps) {
  const [pending, setPending] = useState<{ from: string; text: string }>()
  if (pending && pending.from !== value) setPending(undefined)

  return (
    <TextInput
      {...input}
      value={pending?.text ?? value}
      onChange={text => {
        setPending({ from: value, text })
        onEdit?.()
      }}
      onBlur={({ currentTarget: field }) => {
        if (always || field.value !== value) onCommit(field.value)
      }}
      onKeyDown={event => {
        if (event.key !== 'Enter' && event.key !== 'Escape') return
        // The commit may open a dialog, whose button the same key would press.
        event.preventDefault()
        if (event.key === 'Escape') {
          // The field is left before the next render.
          event.currentTarget.value = value
          setPending(undefined)
        }
        event.currentTarget.blur()
      }}
    />
  )
}
