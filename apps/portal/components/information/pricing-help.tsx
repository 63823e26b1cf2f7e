'use client'

import { Tooltip } from '@base-ui/react/tooltip'
import { CircleQuestionMark } from 'lucide-react'
import { useState } from 'react'

/** A question mark that explains a price. A click opens the explanation and never closes it. */
export function PricingHelp({ label, details }: { label: string; details: string[] }) {
  // The state is held here because a tooltip closes by itself when its trigger is pressed.
  const [open, setOpen] = useState(false)
  return (
    <Tooltip.Root
      open={open}
      onOpenChange={(next, { reason }) => {
        // Only a close caused by pressing the trigger is dropped; other reasons, such as the
        // pointer leaving, still close it. The trigger's own onClick opens it, so a press works
        // without hovering first.
        if (next || reason !== 'trigger-press') setOpen(next)
      }}
    >
      <Tooltip.Trigger className="qvr-help" aria-label={label} onClick={() => setOpen(true)}>
        <CircleQuestionMark size={18} aria-hidden />
      </Tooltip.Trigger>
      <Tooltip.Portal>
        <Tooltip.Positioner sideOffset={10}>
          <Tooltip.Popup className="qvr-tooltip" lang="ru">
            <ul>
              {details.map(detail => (
                <li key={detail}>{detail}</li>
              ))}
            </ul>
          </Tooltip.Popup>
        </Tooltip.Positioner>
      </Tooltip.Portal>
    </Tooltip.Root>
  )
}
