import { X } from 'lucide-react'
import { use } from 'react'
import { IconButton } from '../buttons/icon-button.tsx'
import { passFocusOn } from '../buttons/pass-focus-on.ts'
import { LocaleContext } from '../locale.ts'

interface NoticeProps {
  text: string
  onClose: () => void
  /** Name of the close button. */
  closeLabel?: string
}

/** The one line in which a page tells what went wrong or was done. It stays until it is closed. */
export function Notice({ text, onClose, closeLabel }: NoticeProps) {
  const locale = use(LocaleContext)
  if (text === '') return null
  return (
    <div role="alert" className="ui-notice">
      <span>{text}</span>
      <IconButton ref={passFocusOn} label={closeLabel ?? locale.close} onClick={onClose}>
        <X size={16} aria-hidden />
      </IconButton>
    </div>
  )
}
