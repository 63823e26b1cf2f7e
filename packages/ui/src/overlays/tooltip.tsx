import { useId, useRef } from 'react'

/**
 * A tooltip for one control: spread `trigger` on the control and place `tip` beside it. It is shown in the
 * browser's top layer, so that no panel or dialog cuts it off.
 */
export function useTooltip(text: string, describes = true) {
  const id = useId()
  const tip = useRef<HTMLSpanElement>(null)

  function show(source: HTMLElement) {
    if (tip.current && !tip.current.matches(':popover-open')) tip.current.showPopover({ source })
  }
  function hide() {
    if (tip.current?.matches(':popover-open')) tip.current.hidePopover()
  }

  return {
    trigger: {
      'aria-describedby': describes ? id : undefined,
      onPointerEnter: (event: { currentTarget: HTMLElement }) => show(event.currentTarget),
      onPointerLeave: hide,
      onFocus: (event: { currentTarget: HTMLElement }) => {
        if (event.currentTarget.matches(':focus-visible')) show(event.currentTarget)
      },
      onBlur: hide,
    },
    tip: (
      <span ref={tip} id={id} role="tooltip" popover="manual" className="ui-tooltip">
        {text}
      </span>
    ),
  }
}
