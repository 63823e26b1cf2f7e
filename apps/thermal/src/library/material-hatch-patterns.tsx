/*
 * Draws the material hatches as SVG patterns. Two helpers build path data for ellipses and
 * diagonal lines, the table combines it with hand-written paths into one tile per hatch, and the
 * component renders the tiles as definitions that shapes can use as a fill.
 */
import { memo } from 'react'
import type { HatchPattern } from './hatch-pattern.ts'

type Tile = { width: number; height: number; path: string }

function ellipse(x: number, y: number, radiusX: number, radiusY = radiusX): string {
  // An SVG arc whose start and end coincide is not drawn, so a closed ellipse needs two halves.
  // For ellipse(6, 6, 3.2) the path starts at 2.8 6, runs 6.4 to the right and then 6.4 back.
  const half = `a${radiusX} ${radiusY} 0 1 0`
  return `M${x - radiusX} ${y}${half} ${2 * radiusX} 0${half} ${-2 * radiusX} 0Z`
}

/** The corner stubs join the line to those of the neighbouring tiles. */
function diagonal(size: number): string {
  // For size 7 the main line runs from 0 7 to 7 0, and the stubs cross the corners 0 0 and 7 7.
  // Without them the stroke would show notches there, because a pattern clips its content to the
  // tile.
  return `M0 ${size}L${size} 0M-1 1L1 -1M${size - 1} ${size + 1}L${size + 1} ${size - 1}`
}

/** One tile of each hatch, y downwards. Tiles repeat from the drawing's origin, so bands continue one field. */
const HATCH_TILES: Readonly<Record<Exclude<HatchPattern, 'none'>, Tile>> = {
  fibrous: {
    width: 22,
    height: 28,
    path: 'M11 0C-1 3 -1 11 11 14S23 25 11 28M11 0C23 3 23 11 11 14S-1 25 11 28',
  },
  foam: {
    width: 22,
    height: 24,
    path: `${ellipse(6, 6, 3.2)}${ellipse(17, 18, 3.2)}M16 4H18M4 18H6`,
  },
  granular: {
    width: 28,
    height: 28,
    path: 'M3 5L8 3L11 7L7 12L2 10ZM17 15L23 13L26 18L22 24L16 21ZM17 3L21 6L19 10L15 8ZM3 21L7 18L11 23L8 26Z',
  },
  concrete: {
    width: 32,
    height: 32,
    path: `M4 10L9 3L13 12ZM20 24L27 19L25 28ZM21 5L25 1M1 23L7 17M11 31L15 27${ellipse(17, 16, 0.8)}${ellipse(7, 28, 0.8)}${ellipse(29, 11, 0.8)}`,
  },
  masonry: { width: 36, height: 24, path: 'M0 0H36M0 12H36M0 24H36M18 0V12M0 12V24M36 12V24' },
  wood: {
    width: 26,
    height: 44,
    path: `M3 0C3 11 7 11 7 22S3 33 3 44M16 0C16 13 12 13 12 25S16 35 16 44M23 0C23 14 21 22 21 30S23 37 23 44${ellipse(13, 17, 2.3, 5)}`,
  },
  'wood-board': {
    width: 24,
    height: 28,
    path: 'M2 4L9 9M3 2L10 7M16 2L13 11M19 17L12 24M21 19L14 26M3 19L7 25M21 9L17 12',
  },
  board: { width: 12, height: 18, path: `M3 0V18M6 0V18${ellipse(10, 9, 0.7)}` },
  plaster: {
    width: 12,
    height: 12,
    path: `${ellipse(3, 3, 0.65)}${ellipse(9, 9, 0.65)}M8 3L10 1M2 10L4 8`,
  },
  metal: { width: 7, height: 7, path: diagonal(7) },
  glass: { width: 24, height: 24, path: `${diagonal(24)}M5 16L16 5M11 16L16 11` },
  membrane: { width: 6, height: 6, path: 'M1 0V6M4 0V6' },
  generic: { width: 16, height: 16, path: diagonal(16) },
}

/** The hatches of one drawing, each under the id `prefix-pattern`. */
export const MaterialHatchPatterns = memo(function MaterialHatchPatterns({ prefix }: { prefix: string }) {
  // Ids are shared by the whole page, so two drawings on it need different prefixes. The 'none'
  // hatch has no tile, and a fill must not refer to it.
  return (
    <defs>
      {Object.entries(HATCH_TILES).map(([pattern, { width, height, path }]) => (
        <pattern
          key={pattern}
          id={`${prefix}-${pattern}`}
          width={width}
          height={height}
          patternUnits="userSpaceOnUse"
        >
          <path d={path} fill="none" stroke="#8f9da4" strokeWidth={0.9} opacity={0.7} />
        </pattern>
      ))}
    </defs>
  )
})
