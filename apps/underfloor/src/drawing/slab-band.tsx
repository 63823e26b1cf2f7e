/*
 * Draws the slab as a band of fixed height with a pattern for its kind: round voids for a hollow
 * core, boards, joists and wool for timber, and nothing extra otherwise. The pattern goes in as
 * children of `Band`, before the label, so that the label stays on top.
 */
import { classNames, formatUpTo } from '@marlox/ui'
import { type FloorSlab, SLABS, slabDescription } from '@marlox/underfloor-core'
import { useId } from 'react'
import { Band, BandLabel } from './band.tsx'
import { SECTION_GEOMETRY } from './section-geometry.ts'
import styles from './section-view.module.css'

const { left, width, insulationHeight: height } = SECTION_GEOMETRY

/**
 * Nine equal cells with a void in the middle of each: the first centre is -4 + 368 / 18, about
 * 16.4, and the next ones follow about 40.9 apart.
 */
const VOID_CENTRES = Array.from({ length: 9 }, (_, index) => left + ((index + 0.5) / 9) * width)
const JOIST_CENTRES = [0.18, 0.5, 0.82].map(share => left + share * width)
const JOIST_WIDTH = 8
const BOARD_HEIGHT = 3
const WOOL_PERIOD = 18

export function SlabBand({ slab, y }: { slab: FloorSlab; y: number }) {
  // The class for the kind sits on an outer group because `Band` would put a className on its rect
  // alone.
  const isTimber = slab.kind === 'timber'
  return (
    <g className={classNames(styles.slab, isTimber ? styles.timber : styles.concrete)}>
      <Band layer="slab" name={slabDescription(slab)} y={y}>
        {slab.kind === 'hollowCore' &&
          VOID_CENTRES.map(x => (
            <circle key={x} cx={x} cy={y + height / 2} r={0.32 * height} className={styles.void} />
          ))}
        {isTimber && <TimberFrame y={y} />}
        <BandLabel y={y + 11}>{`${SLABS[slab.kind].label} ${formatUpTo(slab.thicknessMm, 3)} мм`}</BandLabel>
      </Band>
    </g>
  )
}

function TimberFrame({ y }: { y: number }) {
  // The fill refers to the pattern by id, which must be unique in the page.
  const woolId = useId()
  const coreY = y + BOARD_HEIGHT
  // This gives 32 - 6 = 26. The wool's path starts and ends at 13, half of that, and spans the
  // period of 18, so neighbouring tiles join; changing either constant means redrawing the path.
  const coreHeight = height - 2 * BOARD_HEIGHT
  return (
    <>
      <pattern
        id={woolId}
        patternUnits="userSpaceOnUse"
        x={left}
        y={coreY}
        width={WOOL_PERIOD}
        height={coreHeight}
      >
        <path d="M0 13C0 -2 9 -2 9 13S18 28 18 13" className={styles.wool} />
      </pattern>
      <rect x={left} y={coreY} width={width} height={coreHeight} fill={`url(#${woolId})`} />
      <g className={styles.wood}>
        <rect x={left} y={y} width={width} height={BOARD_HEIGHT} />
        <rect x={left} y={coreY + coreHeight} width={width} height={BOARD_HEIGHT} />
        {JOIST_CENTRES.map(x => (
          <rect key={x} x={x - JOIST_WIDTH / 2} y={coreY} width={JOIST_WIDTH} height={coreHeight} />
        ))}
      </g>
    </>
  )
}
