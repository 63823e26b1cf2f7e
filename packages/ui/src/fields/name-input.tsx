import type { ComponentProps } from 'react'
import { TextInput } from './text-input.tsx'
import { useTyping } from './use-typing.ts'

type NameInputProps = Omit<ComponentProps<typeof TextInput>, 'numeric' | 'invalid' | 'onBlur' | 'onKeyDown'>

/** The name of a thing that always has one: an emptied field goes back to the last confirmed name. */
export function NameInput({ value, onChange, ...rest }: NameInputProps) {
  const { typing, type, ending } = useTyping(value, onChange, text => (text.trim() ? text : undefined))
  return <TextInput {...rest} {...ending} value={typing?.text ?? value} onChange={type} />
}
