/*
 * Draws the marks on the floor's surface: the cold zones and the reading under the pointer. Both
 * keep their line and dot at the true place and shift only the text when it would collide or leave
 * the drawing.
 */
import type { SectionProfilePoint } from '@marlox/underfloor-core'
import { NamedPart } from './named-part.tsx'
import { CENTRE_X, GUIDE_TOP_Y, type PipeRow, SECTION_GEOMETRY } from './section-geometry.ts'
import { degrees } from './section-texts.ts'
import styles from './section-view.module.css'

/** Half the width of a label: the two cold zones may lie closer together than their labels can. */
const LABEL_CLEARANCE = 19
/**
 * Wide enough to need clamping at both ends of the drawing.
 */
const BOX_WIDTH = 74

interface ColdZoneProps {
  point: SectionProfilePoint
  row: PipeRow
  floorY: number
}

export function ColdZone({ point, row, floorY }: ColdZoneProps) {
  const x = row.xOf(point.xMm)
  // The zones mirror each other about the centre, 180, so their labels stay at least 38 apart.
  // Zones at 170 and 190 get labels at 161 and 199.
  const labelX =
    x < CENTRE_X ? Math.min(x, CENTRE_X - LABEL_CLEARANCE) : Math.max(x, CENTRE_X + LABEL_CLEARANCE)
  const value = degrees(point.temperatureC)
  return (
    <NamedPart
      name={`Холодная зона поверхности пола: ${value}`}
      className={`${styles.cold} ${styles.coldZone}`}
    >
      <line x1={x} x2={x} y1={12} y2={floorY} className={styles.guide} />
      <circle cx={x} cy={floorY} r={2} fill="currentColor" />
      <text x={labelX} y={8} className={styles.surfaceLabel}>
        {value}
      </text>
    </NamedPart>
  )
}

interface ReadOutProps {
  x: number
  floorY: number
  curveY: number
  temperatureC: number
}

/** The floor's temperature under the pointer. */
export function ReadOut({ x, floorY, curveY, temperatureC }: ReadOutProps) {
  const { left, width } = SECTION_GEOMETRY
  // The box is centred on x but kept between -4 and 290. At x = 10 it would start at -27, so it
  // starts at -4, and the text follows the box.
  const boxX = Math.min(left + width - BOX_WIDTH, Math.max(left, x - BOX_WIDTH / 2))
  const value = degrees(temperatureC)
  return (
    <NamedPart role="tooltip" name={`Температура поверхности пола: ${value}`} className={styles.readOut}>
      <line x1={x} x2={x} y1={GUIDE_TOP_Y} y2={curveY} className={styles.guide} />
      <circle cx={x} cy={floorY} r={3} fill="currentColor" />
      <rect x={boxX} y={7} width={BOX_WIDTH} height={20} rx={4} />
      <text x={boxX + BOX_WIDTH / 2} y={21}>
        {value}
      </text>
    </NamedPart>
  )
}
