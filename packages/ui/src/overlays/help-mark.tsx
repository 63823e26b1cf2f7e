import { CircleHelp } from 'lucide-react'
import { use } from 'react'
import { LocaleContext } from '../locale.ts'
import { useTooltip } from './tooltip.tsx'

/** The question mark behind a caption; `subject` is the caption that it explains. */
export function HelpMark({ subject, text }: { subject: string; text: string }) {
  const locale = use(LocaleContext)
  const { trigger, tip } = useTooltip(text)
  return (
    <>
      <button
        type="button"
        className="ui-help-mark"
        aria-label={`${locale.help}: ${subject}`}
        {...trigger}
        // A finger that is lifted has left, too; the text then stays until the next tap elsewhere.
        onPointerLeave={({ pointerType }) => pointerType !== 'touch' && trigger.onPointerLeave()}
      >
        <CircleHelp size={14} aria-hidden />
      </button>
      {tip}
    </>
  )
}
