import type { ComponentProps, ReactNode } from 'react'
import { classNames } from '../class-names.ts'
import { useTooltip } from '../overlays/tooltip.tsx'

interface IconButtonProps extends Omit<ComponentProps<'button'>, 'children'> {
  /** Accessible name, and the tooltip unless another is given. */
  label: string
  tooltip?: string
  children: ReactNode
}

export function IconButton({ label, tooltip = label, className, children, ...rest }: IconButtonProps) {
  const { trigger, tip } = useTooltip(tooltip, tooltip !== label)
  return (
    <>
      <button
        type="button"
        aria-label={label}
        className={classNames('ui-icon-button', className)}
        {...trigger}
        {...rest}
      >
        {children}
      </button>
      {tip}
    </>
  )
}
