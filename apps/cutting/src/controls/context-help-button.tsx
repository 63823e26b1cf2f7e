import { IconButton } from '@marlox/ui'
import { CircleHelp } from 'lucide-react'

export function ContextHelpButton({ label, onClick }: { label: string; onClick: () => void }) {
  return (
    <IconButton label={label} onClick={onClick}>
      <CircleHelp size={16} aria-hidden />
    </IconButton>
  )
}
