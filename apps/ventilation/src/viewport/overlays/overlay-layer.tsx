/*
 * Renders the overlay record from the store above the canvas. OverlayLayer subscribes once and
 * hands each part that is present to a small component, so a part disappears when its field
 * becomes undefined. Positions arrive in viewport pixels, and nothing is projected here.
 */
import { classNames } from '@marlox/ui'
import { type StoreApi, useStore } from 'zustand'
import { AXIS_COLORS } from '../../scene/colors.ts'
import { boundingRect } from '../../scene/screen/screen-geometry.ts'
import { isCrossing } from '../pointing/rectangle-selection.ts'
import { between, Dimensions } from './dimensions.tsx'
import { DrawnCursor, Pinned } from './drawn-cursor.tsx'
import type { Overlays } from './overlay-state.ts'
import styles from './overlays.module.css'

/**
 * Parts are mounted only when their field is set, so their components can take it without
 * undefined.
 */
type Part<Name extends keyof Overlays> = NonNullable<Overlays[Name]>

/** All that is drawn over the canvas. It takes no pointer events. */
export function OverlayLayer({ overlays }: { overlays: StoreApi<Overlays> }) {
  // The router replaces the whole record, and only when some field differs in a shallow
  // comparison, so this does not render at every display frame.
  const shown = useStore(overlays)
  const { marquee, freeOpening, placement, hint, snapMarker, dimensions, planeReadout, cursor } = shown
  // The polite live region stays in place while the hint inside it comes and goes, because screen
  // readers announce changes within a region they already know.
  return (
    <div className={styles.layer}>
      {marquee && <Marquee {...marquee} />}
      {freeOpening && <FreeOpening {...freeOpening} />}
      {placement && <Placement {...placement} />}
      {snapMarker && (
        <Pinned at={snapMarker} name="snap-marker">
          <span className={styles.marker} />
        </Pinned>
      )}
      {dimensions && <Dimensions dimensions={dimensions} />}
      <div aria-live="polite">
        {hint && (
          <p className={styles.hint} style={{ left: hint.at.x, top: hint.at.y, width: hint.widthPx }}>
            {hint.message}
          </p>
        )}
      </div>
      {planeReadout && (
        <Pinned at={planeReadout.at} name="plane-readout">
          <span className={styles.readout}>Z {String(planeReadout.elevationMm).replace('-', '−')} мм</span>
        </Pinned>
      )}
      {placement?.anchor && <DrawnCursor cursor={{ kind: 'anchor', at: placement.anchor }} />}
      {cursor && <DrawnCursor cursor={cursor} />}
      <div className={styles.legend} style={{ marginRight: shown.coveredRightPx }} aria-hidden>
        {Object.entries(AXIS_COLORS).map(([axis, color]) => (
          <span key={axis} style={{ borderColor: color }}>
            {axis.toUpperCase()}
          </span>
        ))}
      </div>
    </div>
  )
}

function Marquee({ start, current }: Part<'marquee'>) {
  // A marquee may be dragged in any direction, so its corners are sorted before a width and height
  // are taken.
  const { left, top, right, bottom } = boundingRect([start, current])
  // Here the order of the two points is kept, since the kind of selection is judged from start and
  // current, not from the sorted rectangle.
  const kind = isCrossing(start, current) ? 'crossing' : 'contain'
  return (
    <div
      className={classNames(styles.marquee, styles[kind])}
      style={{ left, top, width: right - left, height: bottom - top }}
      data-overlay={`${kind}-marquee`}
    />
  )
}

function FreeOpening({ kind, at, widthPx, heightPx }: Part<'freeOpening'>) {
  return (
    <Pinned at={at} name="free-opening">
      <span className={classNames(styles.free, styles[kind])} style={{ width: widthPx, height: heightPx }} />
    </Pinned>
  )
}

/**
 * Needs four points in order around the outline: the lines join 0 to 2 and 1 to 3 as diagonals,
 * and a missing point would throw. Some of the points may lie off screen.
 */
function Placement({ kind, points, valid }: Part<'placement'>) {
  return (
    <svg className={styles.sheet} aria-hidden>
      <g
        className={classNames(styles.placement, styles[kind], !valid && styles.invalid)}
        data-overlay={valid ? 'placement' : 'invalid-placement'}
      >
        <polygon points={points.map(({ x, y }) => `${x},${y}`).join(' ')} />
        <line {...between(points[0]!, points[2]!)} />
        <line {...between(points[1]!, points[3]!)} />
      </g>
    </svg>
  )
}
