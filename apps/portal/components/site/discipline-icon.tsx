/*
 * Holds the line drawings of the disciplines in one table, looked up by id. They are given out
 * either as a finished icon or as a bare glyph for a caller that brings its own frame and stroke,
 * as the gallery's stage icon does. A changed drawing therefore shows in both.
 */
import type { ReactNode } from 'react'
import { LineIcon } from './line-icon.tsx'

/**
 * One blade; the fan is made of three, turned by 0, 120 and 240 degrees about the centre (12, 12).
 */
const FAN_BLADE = 'M12 10.2c-3.1-1-4-5.4-.6-7.2 3.2 1.4 3.2 5 .6 7.2Z'
/**
 * Relative commands only, so a starting point must come before it. Four curves of 4.5 units run
 * from x = 3 to x = 21.
 */
const WAVE = 'c1.5-2 3-2 4.5 0s3 2 4.5 0 3-2 4.5 0 3 2 4.5 0'

/**
 * The keys are plain strings, so the compiler does not notice a missing drawing: an unknown id
 * gives undefined and the icon stays empty.
 */
const GLYPHS: Record<string, ReactNode> = {
  vent: (
    <>
      <path d={FAN_BLADE} />
      <path d={FAN_BLADE} transform="rotate(120 12 12)" />
      <path d={FAN_BLADE} transform="rotate(240 12 12)" />
      <circle cx="12" cy="12" r="1.8" />
    </>
  ),
  electro: <path d="M13.5 3 5.5 13.5h5.2L9.5 21l8.5-11h-5.6Z" />,
  water: (
    <>
      <path d="M12 3c3.8 4.2 6.2 7.3 6.2 11a6.2 6.2 0 0 1-12.4 0C5.8 10.3 8.2 7.2 12 3Z" />
      <path d="M8.8 14.3a3.2 3.2 0 0 0 2.7 2.9" />
    </>
  ),
  drain: <path d={`M3 6.5${WAVE}M3 12${WAVE}M3 17.5${WAVE}`} />,
  heat: (
    <path d="M4 7a1.5 1.5 0 0 1 3 0v10a1.5 1.5 0 0 1-3 0ZM10.5 7a1.5 1.5 0 0 1 3 0v10a1.5 1.5 0 0 1-3 0ZM17 7a1.5 1.5 0 0 1 3 0v10a1.5 1.5 0 0 1-3 0ZM7 9h3.5M13.5 9H17M7 15h3.5M13.5 15H17" />
  ),
  roof: <path d="M2.5 18 12 5.5 21.5 18ZM12 5.5V18M7.2 11.8 12 18l4.8-6.2" />,
  foundation: <path d="M9.5 3.5h5v7h3.5v5h3.5v5h-19v-5H6v-5h3.5ZM6 15.5h12" />,
  slab: <path d="m12 5 9.5 5L12 15l-9.5-5ZM2.5 10v4L12 19l9.5-5v-4M12 15v4" />,
  walls: <path d="M3 5h18v14H3ZM3 9.7h18M3 14.3h18M9 5v4.7M15 9.7v4.6M9 14.3V19" />,
  visualization: (
    <path d="M2.5 20.5h19M4.5 20.5V8.5L12 3.5v17M12 8l7.5 3.5v9M7.2 11.5h2M7.2 15h2M15 14.5h1.8M15 17.5h1.8" />
  ),
}

/** The glyph of a discipline, for a drawing with a stroke of its own. */
export function disciplineGlyph(id: string): ReactNode {
  return GLYPHS[id]
}

export function DisciplineIcon({ id, size = 24 }: { id: string; size?: number }) {
  return <LineIcon size={size}>{GLYPHS[id]}</LineIcon>
}
