import type { KeyboardEvent, MouseEvent, SVGProps } from 'react'

interface DrawingButtonProps extends SVGProps<SVGGElement> {
  label: string
  onActivate: (event: MouseEvent | KeyboardEvent) => void
}

/** A part of the drawing that works as a button. */
export function DrawingButton({ label, onActivate, onKeyDown, ...group }: DrawingButtonProps) {
  return (
    // biome-ignore lint/a11y/useSemanticElements: a drawing has no button element
    <g
      {...group}
      role="button"
      tabIndex={0}
      aria-label={label}
      onClick={onActivate}
      onKeyDown={event => {
        onKeyDown?.(event)
        if (event.key !== 'Enter' && event.key !== ' ') return
        event.preventDefault()
        event.stopPropagation()
        onActivate(event)
      }}
    />
  )
}
