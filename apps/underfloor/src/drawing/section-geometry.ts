// The drawing's units, y growing downward. Bands have fixed heights: it explains the floor and is not to scale.
import { type FloorSection, insulationUnderSlab } from '@marlox/underfloor-core'

export const SECTION_GEOMETRY = {
  left: -4,
  width: 368,
  /** The top of the screed. */
  surfaceY: 40,
  screedHeight: 64,
  /** Also of every band under the insulation. */
  insulationHeight: 32,
  sectionOffsetY: 18,
  airTopY: -16,
}

const { left, width, surfaceY, screedHeight, insulationHeight } = SECTION_GEOMETRY

export const CENTRE_X = left + width / 2
export const SCREED_BOTTOM_Y = surfaceY + screedHeight

/** Where the dashed lines under the temperature labels begin. */
export const GUIDE_TOP_Y = 27

const COVERING_HEIGHT = (screedHeight + insulationHeight) / 9
const LARGEST_PIPE_RADIUS = 24

/** The tops of the bands; one that the floor lacks has no height. */
export function bandLevels(section: FloorSection) {
  const heightOf = (isPresent: unknown) => (isPresent ? insulationHeight : 0)
  const slabY = SCREED_BOTTOM_Y + heightOf(!section.insulationDisabled)
  const underSlabY = slabY + heightOf(section.slab)
  const lowerY = underSlabY + heightOf(insulationUnderSlab(section))
  return {
    floorY: surfaceY - (section.covering ? COVERING_HEIGHT : 0),
    slabY,
    underSlabY,
    lowerY,
    totalHeight: 175 + lowerY - SCREED_BOTTOM_Y,
  }
}

export type PipeRow = ReturnType<typeof pipeRow>

/** Two spacings, supply – return – supply, and a margin beyond both outer axes across the drawing's width. */
export function pipeRow(pipeDiameterMm: number, spacingMm: number) {
  const marginMm = pipeDiameterMm / 2 + 32
  const scale = width / (2 * spacingMm + 2 * marginMm)
  const radius = Math.min((pipeDiameterMm * scale) / 2, LARGEST_PIPE_RADIUS)
  return {
    spacingMm,
    marginMm,
    radius,
    pipeTopY: SCREED_BOTTOM_Y - 2 * radius,
    xOf: (xMm: number) => left + (xMm + marginMm) * scale,
    millimetresOf: (x: number) => (x - left) / scale - marginMm,
  }
}
