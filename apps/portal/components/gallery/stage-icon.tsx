/*
 * Draws the icon of a gallery stage: the glyph is looked up by stage id and put into a LineIcon
 * with the caller's size and stroke.
 */
import type { ReactNode } from 'react'
import type { StageId } from '../../content/disciplines.ts'
import { disciplineGlyph } from '../site/discipline-icon.tsx'
import { LineIcon } from '../site/line-icon.tsx'

/**
 * The middle stage borrows the glyph of the slab discipline, so a change to that drawing shows
 * here too.
 */
const GLYPHS: Record<StageId, ReactNode> = {
  input: <path d="M4 8V4h4M16 4h4v4M20 16v4h-4M8 20H4v-4M3 12h18" />,
  process: disciplineGlyph('slab'),
  output: <path d="M14 3H6v18h12V7ZM14 3v4h4M9 14.5l2 2 4-4.5" />,
}

export function StageIcon({ stage, size, stroke }: { stage: StageId; size: number; stroke: number }) {
  return (
    <LineIcon size={size} stroke={stroke}>
      {GLYPHS[stage]}
    </LineIcon>
  )
}
