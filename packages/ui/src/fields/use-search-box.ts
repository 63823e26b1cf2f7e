import { type FocusEvent, useState } from 'react'

/**
 * The state of a search box that names what is in use, except while something else is looked up in it: a text that
 * was typed and not chosen must not stand over figures that were calculated without it.
 */
export function useSearchBox(nameInUse: string) {
  const [typed, setTyped] = useState<string>()
  const [open, setOpen] = useState(false)

  function close() {
    setOpen(false)
    setTyped(undefined)
  }

  const box = {
    query: typed ?? nameInUse,
    open,
    onQuery(text: string) {
      setTyped(text)
      setOpen(true)
    },
    onOpen: () => setOpen(true),
    onFocus(event: FocusEvent<HTMLInputElement>) {
      event.target.select()
      setOpen(true)
    },
    onBlur: close,
    onEscape: close,
  }
  return { typed, close, box }
}
