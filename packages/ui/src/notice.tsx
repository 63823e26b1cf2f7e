import { X } from 'lucide-react'
import { IconButton } from './icon-button.tsx'

/** The one line in which a page tells what went wrong or was done. It stays until it is closed. */
export function Notice({ text, onClose }: { text: string; onClose: () => void }) {
  if (text === '') return null
  return (
    <div role="alert" className="ui-notice">
      <span>{text}</span>
      <IconButton label="Закрыть" onClick={onClose}>
        <X size={16} aria-hidden />
      </IconButton>
    </div>
  )
}
