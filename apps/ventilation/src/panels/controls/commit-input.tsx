import { TextInput } from '@marlox/ui'
import type { ActionResult } from '@marlox/ventilation-core'
import { type ComponentProps, useState } from 'react'
import { useFieldVisit } from './field-visit.ts'

interface CommitInputProps
  extends Omit<ComponentProps<typeof TextInput>, 'onChange' | 'onBlur' | 'onKeyDown'> {
  /** Called at every change of the text, so that nothing is lost with the page. */
  store: (text: string) => ActionResult
  /** Called when the field is left with a text that was refused. */
  onRefused: (message: string, text: string) => void
}

/**
 * A text that may be refused, also on the way to a good one. So the reason waits until the field is left, which then
 * shows what is stored: of a refused text, the value with which the field was entered.
 */
export function CommitInput({ value, store, onRefused, ...input }: CommitInputProps) {
  const [typed, setTyped] = useState<{ text: string; answer: ActionResult }>()
  const visit = useFieldVisit()

  return (
    <TextInput
      {...input}
      value={typed ? typed.text : value}
      onChange={text => visit.edit(() => setTyped({ text, answer: store(text) }))}
      onKeyDown={({ key }) => {
        if (key !== 'Escape' || !typed) return
        setTyped(undefined)
        visit.edit()
      }}
      onBlur={() => {
        setTyped(undefined)
        visit.leave()
        if (typed && !typed.answer.ok) onRefused(typed.answer.message, typed.text)
      }}
    />
  )
}
