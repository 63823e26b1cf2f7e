/*
 * Stacks the floor's layers as bands from the room air down to the ground or lower air. The tops
 * come from `bandLevels`, so a layer that is absent is skipped here and the bands below it have
 * already moved up. Heights are fixed, and the real thicknesses appear only in labels and names.
 * `ScreedLabel` is separate because the caller has to draw it after the temperature curve.
 */
import { formatUpTo } from '@marlox/ui'
import {
  COVERINGS,
  coveringDescription,
  type FloorSection,
  type InsulationKind,
  insulationDescription,
  insulationMaterial,
  insulationUnderSlab,
  screedMaterial,
} from '@marlox/underfloor-core'
import { coveringLabel } from '../build-up/layer-options.ts'
import { Band, BandLabel } from './band.tsx'
import { bandLevels, SCREED_BOTTOM_Y, SECTION_GEOMETRY } from './section-geometry.ts'
import styles from './section-view.module.css'
import { SlabBand } from './slab-band.tsx'

const { left, airTopY, surfaceY, screedHeight, insulationHeight } = SECTION_GEOMETRY

/**
 * Each hatch is 10 units wide. The first starts at 28 and the last, at 322, ends at 332, which
 * leaves 32 units free on both sides of a band running from -4 to 364.
 */
const GROUND_HATCHES = Array.from({ length: 15 }, (_, index) => left + 32 + 21 * index)

/** The layers from the room air down. The screed's label is not among them: it lies over the curve. */
export function FloorBands({ section }: { section: FloorSection }) {
  const { covering, slab } = section
  // With every layer present the tops are floorY 29.33, slabY 136, underSlabY 168 and lowerY 200.
  // Without a covering floorY equals surfaceY, 40, and the air reaches down to the screed.
  const { floorY, slabY, underSlabY, lowerY } = bandLevels(section)
  const underSlab = insulationUnderSlab(section)
  return (
    <>
      <Band
        layer="upperAir"
        name="Воздух в помещении над полом"
        y={airTopY}
        height={floorY - airTopY}
        className={styles.roomAir}
      />
      {covering && (
        <Band
          layer="covering"
          name={coveringDescription(covering)}
          y={floorY}
          height={surfaceY - floorY}
          fill={COVERINGS[covering.kind].color}
        >
          <BandLabel y={(floorY + surfaceY) / 2}>{coveringLabel(covering)}</BandLabel>
        </Band>
      )}
      <Band
        layer="screed"
        y={surfaceY}
        height={screedHeight}
        fill={screedMaterial(section.screedKind).fill}
      />
      {!section.insulationDisabled && (
        <InsulationBand
          layer="insulation"
          y={SCREED_BOTTOM_Y}
          kind={section.insulationKind}
          thicknessMm={section.insulationMm}
        />
      )}
      {slab && <SlabBand slab={slab} y={slabY} />}
      {underSlab && (
        <InsulationBand
          layer="bottomInsulation"
          name={`Утеплитель под перекрытием: ${insulationDescription(underSlab.thicknessMm, underSlab.kind)}`}
          y={underSlabY}
          kind={underSlab.kind}
          thicknessMm={underSlab.thicknessMm}
        />
      )}
      <LowerBand isGround={section.lowerBoundary === 'ground'} y={lowerY} />
    </>
  )
}

export function ScreedLabel({ section: { screedKind, screedMm } }: { section: FloorSection }) {
  // A section may have no screed kind; the label then falls back to the general word, while the
  // band's fill still comes from `screedMaterial`.
  const name = screedKind ? screedMaterial(screedKind).shortLabel : 'Стяжка'
  return <BandLabel y={surfaceY + 11}>{`${name} ${formatUpTo(screedMm, 3)} мм`}</BandLabel>
}

interface InsulationBandProps {
  layer: 'insulation' | 'bottomInsulation'
  name?: string
  y: number
  kind: InsulationKind | undefined
  thicknessMm: number
}

/**
 * `band` keeps layer, name and y for `Band`; the height is left out, so the default of 32 applies
 * and the label sits 16 below the top.
 */
function InsulationBand({ kind, thicknessMm, ...band }: InsulationBandProps) {
  const { fill, stroke, shortLabel } = insulationMaterial(kind)
  const label = `${shortLabel} ${formatUpTo(thicknessMm, 3)} мм`
  return (
    <Band {...band} fill={fill} stroke={stroke}>
      <BandLabel y={band.y + insulationHeight / 2}>{label}</BandLabel>
    </Band>
  )
}

function LowerBand({ isGround, y }: { isGround: boolean; y: number }) {
  // One string serves as both the accessible name and the visible label, so the two cannot differ.
  const name = isGround ? 'Грунт' : 'Воздух ниже перекрытия'
  return (
    <Band
      layer="lowerAir"
      data-build-up-boundary={isGround ? 'ground' : 'air'}
      name={name}
      y={y}
      className={isGround ? styles.ground : styles.lowerAir}
    >
      {isGround &&
        GROUND_HATCHES.map(x => (
          <path key={x} d={`M${x} ${y + 8}l6 -6m-2 6l6 -6`} className={styles.hatch} />
        ))}
      <BandLabel y={y + insulationHeight / 2}>{name}</BandLabel>
    </Band>
  )
}
