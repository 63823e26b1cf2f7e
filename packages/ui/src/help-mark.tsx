import { CircleHelp } from 'lucide-react'
import { useTooltip } from './tooltip.tsx'

/** The question mark behind a caption; `subject` is the caption that it explains. */
export function HelpMark({ subject, text }: { subject: string; text: string }) {
  const { trigger, tip } = useTooltip(text)
  return (
    <>
      <button type="button" className="ui-help-mark" aria-label={`Подсказка: ${subject}`} {...trigger}>
        <CircleHelp size={14} aria-hidden />
      </button>
      {tip}
    </>
  )
}
