import type { EnvelopeProfile } from '@marlox/thermal-core'
import { type KeyboardEvent, type PointerEvent, type ReactNode, useState } from 'react'
import { diagramDistanceAt, nearestProfilePoint } from './diagram-geometry.ts'
import { DiagramHoverCard } from './diagram-hover-card.tsx'
import { DistanceLabel, HoverMarks } from './hover-marks.tsx'
import { distanceX } from './scales.ts'

const DRAWING = { width: 800, height: 342 }

/** Height of the reading card while the keys move the selection. */
const KEYBOARD_CARD_Y = 114

interface Selection {
  distanceMm: number
  /** In the drawing's units; none while the keys move the selection. */
  pointer?: { x: number; y: number }
}

interface DiagramSurfaceProps {
  profile: EnvelopeProfile
  /** Top of the pressure scale, while there are pressures to read. */
  maximumPa: number | undefined
  temperatureY: (temperatureC: number) => number
  /** Stands above everything else in the drawing. */
  overlay: ReactNode
  children: ReactNode
}

/** The drawing itself: it reads out the values at the depth that one points at or reaches with the keys. */
export function DiagramSurface({ profile, maximumPa, temperatureY, overlay, children }: DiagramSurfaceProps) {
  const [selection, setSelection] = useState<Selection>()
  const { totalThicknessMm } = profile
  const point = selection && nearestProfilePoint(profile, selection.distanceMm)
  const x = point && distanceX(point.distanceMm, totalThicknessMm)

  function pointAt(event: PointerEvent<SVGSVGElement>) {
    const box = event.currentTarget.getBoundingClientRect()
    const pointer = {
      x: ((event.clientX - box.left) * DRAWING.width) / box.width,
      y: ((event.clientY - box.top) * DRAWING.height) / box.height,
    }
    const distanceMm = diagramDistanceAt({ ...pointer, totalThicknessMm })
    setSelection(distanceMm === undefined ? undefined : { distanceMm, pointer })
  }

  function move(event: KeyboardEvent<SVGSVGElement>) {
    if (event.target !== event.currentTarget) return
    const from = selection?.distanceMm ?? totalThicknessMm / 2
    const targets: Record<string, number | undefined> = {
      ArrowLeft: from - totalThicknessMm / 100,
      ArrowRight: from + totalThicknessMm / 100,
      Home: 0,
      End: totalThicknessMm,
    }
    const target = targets[event.key]
    if (target === undefined && event.key !== 'Escape') return
    event.preventDefault()
    setSelection(
      target === undefined ? undefined : { distanceMm: Math.min(totalThicknessMm, Math.max(0, target)) },
    )
  }

  return (
    <div className="diagram">
      {/* biome-ignore lint/a11y/useSemanticElements: a drawing with buttons in it */}
      <svg
        viewBox={`0 0 ${DRAWING.width} ${DRAWING.height}`}
        role="group"
        // biome-ignore lint/a11y/noNoninteractiveTabindex: the keys move along the section
        tabIndex={0}
        aria-label="Разрез конструкции с температурой, относительной влажностью, расчётным и предельным давлением пара по фактической толщине слоёв"
        onPointerMove={pointAt}
        onPointerLeave={() => setSelection(undefined)}
        onFocus={event => {
          if (event.target === event.currentTarget && event.target.matches(':focus-visible'))
            setSelection({ distanceMm: totalThicknessMm / 2 })
        }}
        onBlur={event => {
          if (event.target === event.currentTarget) setSelection(undefined)
        }}
        onKeyDown={move}
      >
        {children}
        {point && x !== undefined && (
          <>
            <HoverMarks
              point={point}
              x={x}
              hasMoisture={profile.hasMoisture}
              maximumPa={maximumPa}
              temperatureY={temperatureY}
            />
            <DistanceLabel x={x} distanceMm={point.distanceMm} />
          </>
        )}
        {overlay}
      </svg>
      <div role="status">
        {point && x !== undefined && (
          <DiagramHoverCard
            point={point}
            hasPressure={maximumPa !== undefined}
            x={selection.pointer?.x ?? x}
            y={selection.pointer?.y ?? KEYBOARD_CARD_Y}
          />
        )}
      </div>
    </div>
  )
}
