/*
 * Draws decorative outline icons from the shapes passed as children, in the colour of the
 * surrounding text and hidden from screen readers.
 */
import type { ReactNode } from 'react'

interface LineIconProps {
  size: number
  /**
   * Measured in units of the 24-unit square, so it grows with the icon: 1.5 at a size of 48 is
   * drawn 3 pixels wide.
   */
  stroke?: number
  children: ReactNode
}

/** A stroked glyph on a square of 24 units. */
export function LineIcon({ size, stroke = 1.5, children }: LineIconProps) {
  return (
    <svg
      className="qvr-icon"
      width={size}
      height={size}
      viewBox="0 0 24 24"
      fill="none"
      stroke="currentColor"
      strokeWidth={stroke}
      strokeLinecap="round"
      strokeLinejoin="round"
      aria-hidden="true"
    >
      {children}
    </svg>
  )
}
