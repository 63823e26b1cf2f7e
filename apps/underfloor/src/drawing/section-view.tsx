/*
 * Composes the section as an SVG and adds a status line below it. Geometry derived from the input
 * places the bands and pipes, while the curve, cold zones and read-out need a result. The drawing
 * order matters: the curve covers the bands, and the screed's label, pipes and marks come after it
 * to stay visible. A pointer move is converted to millimetres along the floor and kept in state,
 * from which the read-out is drawn.
 */
import type { SectionInput, SectionResult } from '@marlox/underfloor-core'
import { type PointerEvent, useMemo, useRef, useState } from 'react'
import type { SectionCalculation } from '../calculation/use-section-calculation.ts'
import { FloorBands, ScreedLabel } from './floor-bands.tsx'
import { coldZoneMarkers, screedCurve, surfaceTemperatureAt } from './floor-profile.ts'
import { methodNote } from './method-note.ts'
import { NamedPart } from './named-part.tsx'
import { Pipes } from './pipes.tsx'
import { bandLevels, CENTRE_X, pipeRow, SECTION_GEOMETRY } from './section-geometry.ts'
import { sectionTexts } from './section-texts.ts'
import styles from './section-view.module.css'
import { ColdZone, ReadOut } from './surface-marks.tsx'

interface SectionViewProps extends SectionCalculation {
  input: SectionInput
  waterWarning: string | undefined
}

const { left, width, sectionOffsetY } = SECTION_GEOMETRY

/** The floor in section, two spacings wide, with what was calculated laid over it. */
export function SectionView({ input, waterWarning, ...calculation }: SectionViewProps) {
  const { result, busy, issue } = calculation
  const { pipeDiameterMm, spacingMm } = input
  // With insulation, slab and lower insulation all present, lowerY is 200 and totalHeight 175 +
  // 200 - 104 = 271. The view box then ends at 289, below the last line of text at 273.
  const { floorY, totalHeight } = bandLevels(input)
  const texts = sectionTexts(input, calculation)
  // An issue outranks the water warning. The prefix is added only when no earlier figures are left
  // on the drawing.
  const remark = issue ? `${result ? '' : 'Н/Д — '}${issue}` : waterWarning
  // Pointer moves render the component again; a stable `row` lets the curve below be reused
  // instead of being computed for each move.
  const row = useMemo(() => pipeRow(pipeDiameterMm, spacingMm), [pipeDiameterMm, spacingMm])
  const curve = useMemo(() => result && screedCurve(result.screedProfile, row), [result, row])
  const coldZones = useMemo(
    () => (result ? coldZoneMarkers(result.profile, spacingMm) : []),
    [result, spacingMm],
  )

  const group = useRef<SVGGElement>(null)
  const [hover, setHover] = useState<{ result: SectionResult; xMm: number }>()
  // The position counts only for the result it was taken with. When another arrives, the read-out
  // vanishes in that same render and returns on the next pointer move.
  const pointedMm = hover && hover.result === result ? hover.xMm : undefined

  function point({ clientX, clientY }: PointerEvent) {
    // The matrix is that of the translated group, not of the svg, so y needs no correction for
    // `sectionOffsetY` and compares directly with the band levels.
    const { x, y } = new DOMPoint(clientX, clientY).matrixTransform(group.current?.getScreenCTM()?.inverse())
    // The floor is read from its finished surface down to the pipe tops. For a 16 mm pipe at 150
    // mm without a covering, that is y from 40 to about 88.5.
    const isOverFloor = x >= left && x <= left + width && y >= floorY && y <= row.pipeTopY
    // Zero millimetres is the first supply axis, a valid place, so later checks compare with
    // undefined instead of testing for truth.
    setHover(result && isOverFloor ? { result, xMm: row.millimetresOf(x) } : undefined)
  }

  return (
    <figure className={styles.figure} aria-label="Предварительный тепловой разрез тёплого пола">
      <svg
        role="img"
        aria-label={texts.name}
        viewBox={`-16 -32 392 ${totalHeight + 50}`}
        onPointerMove={point}
        onPointerLeave={() => setHover(undefined)}
      >
        <text x={CENTRE_X} y={-20} className={styles.line}>
          {texts.room}
        </text>
        <g>
          <title>{texts.surfaceTooltip}</title>
          <text x={CENTRE_X} y={-7} className={`${styles.line} ${styles.outcome}`}>
            {texts.surface}
          </text>
        </g>
        <g
          ref={group}
          transform={`translate(0 ${sectionOffsetY})`}
          data-pointed={pointedMm !== undefined || undefined}
        >
          <FloorBands section={input} />
          {curve && (
            <NamedPart name="График температуры верха стяжки" className={styles.curve}>
              <polygon points={`${left},${row.pipeTopY} ${curve.points} ${left + width},${row.pipeTopY}`} />
              <polyline points={curve.points} />
            </NamedPart>
          )}
          <ScreedLabel section={input} />
          <Pipes loop={input} row={row} floorY={floorY} {...calculation} />
          {coldZones.map(zone => (
            <ColdZone key={zone.xMm} point={zone} row={row} floorY={floorY} />
          ))}
          {result && curve && pointedMm !== undefined && (
            <ReadOut
              x={row.xOf(pointedMm)}
              floorY={floorY}
              curveY={curve.yAt(pointedMm)}
              temperatureC={surfaceTemperatureAt(result.profile, pointedMm, spacingMm)}
            />
          )}
        </g>
        <g className={input.lowerBoundary === 'ground' ? undefined : styles.overAir}>
          <title>{texts.belowTooltip}</title>
          <text x={CENTRE_X} y={totalHeight + 2} className={`${styles.line} ${styles.outcome}`}>
            {texts.below}
          </text>
        </g>
      </svg>
      <div className={styles.status}>
        {(busy || remark) && (
          <p
            role="status"
            title={issue ?? methodNote(input)}
            className={busy ? styles.busy : 'ui-tone-warning'}
          >
            {busy ? 'Рассчитывается температура поверхности…' : remark}
          </p>
        )}
      </div>
    </figure>
  )
}
