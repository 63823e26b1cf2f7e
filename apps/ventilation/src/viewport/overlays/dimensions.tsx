/*
 * Draws dimensions as one SVG sheet over the canvas, from points and label positions already
 * worked out in viewport pixels. A first pass over the list draws the lines, and a second one the
 * figures above them.
 */
import { classNames } from '@marlox/ui'
import { useId } from 'react'
import type { ScreenPoint } from '../../scene/screen/projector.ts'
import type { ShownDimension } from './overlay-state.ts'
import styles from './overlays.module.css'

export function between(a: ScreenPoint, b: ScreenPoint) {
  return { x1: a.x, y1: a.y, x2: b.x, y2: b.y }
}

export function Dimensions({ dimensions }: { dimensions: ShownDimension[] }) {
  // A marker is found by its id in the whole page, so a fixed id would clash as soon as two sheets
  // are shown.
  const arrowId = useId()
  // One marker serves both ends, as its orientation is reversed at the start. Dimensions of a role
  // other than wall get plain line ends.
  const arrows = { markerStart: `url(#${arrowId})`, markerEnd: `url(#${arrowId})` }
  return (
    <svg className={styles.sheet} aria-hidden>
      <marker id={arrowId} markerWidth={7} markerHeight={7} refX={3.5} refY={3.5} orient="auto-start-reverse">
        <path d="M7 0 0 3.5 7 7z" className={styles.arrowhead} />
      </marker>
      {dimensions.map(({ id, role, active, start, end, first, second }) => (
        <g key={id} className={classNames(styles.dimension, active && styles.active)}>
          <line className="wall-dimension-extension" {...between(start, first)} />
          <line className="wall-dimension-extension" {...between(end, second)} />
          <line
            className="wall-dimension-line"
            {...between(first, second)}
            {...(role === 'wall' && arrows)}
          />
        </g>
      ))}
      {/* After all the lines, so that none runs through a figure. */}
      {dimensions.map(({ id, active, label, value }) => (
        <text
          key={id}
          className={classNames(styles.figure, active && styles.active)}
          {...label}
          data-dimension={id}
        >
          {value}
        </text>
      ))}
    </svg>
  )
}
