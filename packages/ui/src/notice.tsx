import { X } from 'lucide-react'
import { use } from 'react'
import { IconButton } from './icon-button.tsx'
import { LocaleContext } from './locale.ts'

/** The one line in which a page tells what went wrong or was done. It stays until it is closed. */
export function Notice({ text, onClose }: { text: string; onClose: () => void }) {
  const locale = use(LocaleContext)
  if (text === '') return null
  return (
    <div role="alert" className="ui-notice">
      <span>{text}</span>
      <IconButton label={locale.close} onClick={onClose}>
        <X size={16} aria-hidden />
      </IconButton>
    </div>
  )
}
