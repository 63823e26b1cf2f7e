/*
 * Draws the three pipe sections lying on the bottom of the screed, with a dashed guide up to each
 * surface temperature. Horizontal places come from the shared `PipeRow`, so pipes, curve and
 * pointer agree.
 */
import { formatUpTo } from '@marlox/ui'
import type { PipeLoop } from '@marlox/underfloor-core'
import type { SectionCalculation } from '../calculation/use-section-calculation.ts'
import { GUIDE_TOP_Y, type PipeRow, SCREED_BOTTOM_Y } from './section-geometry.ts'
import { degrees, placeholder } from './section-texts.ts'
import styles from './section-view.module.css'

interface PipesProps extends SectionCalculation {
  loop: PipeLoop
  row: PipeRow
  floorY: number
}

/** Supply, return and supply, each with its water and the floor's temperature above it. */
export function Pipes({ loop, row, floorY, result, busy }: PipesProps) {
  const { radius } = row
  const centreY = SCREED_BOTTOM_Y - radius
  // The bore keeps the pipe's real proportion even when the drawn radius is capped: a 16 mm pipe
  // with 2 mm walls gets 12 / 16 of it. Walls that leave no bore give zero, as a circle may not
  // have a negative radius.
  const boreRadius = Math.max(0, (radius * (loop.pipeDiameterMm - 2 * loop.pipeWallMm)) / loop.pipeDiameterMm)
  return [0, 1, 2].map(place => {
    const isSupply = place !== 1
    // The last pipe's label goes to its left, away from the drawing's right edge.
    const isLast = place === 2
    const x = row.xOf(place * loop.spacingMm)
    // Undefined until there is a result; a real 0 °C is still printed.
    const surfaceC = isSupply ? result?.supplySurfaceC : result?.returnSurfaceC
    return (
      <g key={place} className={isSupply ? styles.warm : styles.cold}>
        <circle cx={x} cy={centreY} r={radius} className={styles.pipeWall} />
        <circle cx={x} cy={centreY} r={boreRadius} className={styles.water} />
        <line x1={x} x2={x} y1={GUIDE_TOP_Y} y2={floorY} className={styles.guide} />
        <text x={x} y={23} className={styles.surfaceLabel}>
          {surfaceC === undefined ? placeholder(busy) : degrees(surfaceC)}
        </text>
        <text
          x={isLast ? x - radius - 4 : x + radius + 4}
          y={centreY}
          textAnchor={isLast ? 'end' : 'start'}
          className={styles.waterLabel}
        >
          {formatUpTo(isSupply ? loop.supplyC : loop.returnC, 1)} °C
        </text>
      </g>
    )
  })
}
