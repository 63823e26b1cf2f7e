/*
 * Works out how much pipe a square of the given area takes and how often that pipe bends. The
 * square's side and the spacing in metres are checked first, then one of two layouts is measured.
 * The serpentine has a closed formula; the spiral is traced as a path of sharp corners, whose
 * bends are counted and then rounded off in the length.
 */
import { isPositive } from '../numbers.ts'

export type LayingPattern = 'spiral' | 'serpentine'

export interface ContourLayout {
  sideM: number
  lengthM: number
  /** Quarter circles. */
  bends90: number
  /** Half circles. */
  bends180: number
}

type Point = [x: number, y: number]

const MOST_RUNS = 2000
const TOLERANCE = 1e-9

/** The pipe laid in a square of the area, bent with a radius of half a spacing; nothing when it cannot be. */
export function contourLayout(
  areaM2: number,
  spacingMm: number,
  layout: LayingPattern,
): ContourLayout | undefined {
  const side = Math.sqrt(areaM2)
  const pitch = spacingMm / 1000
  // Four spacings are the least side: 0.6 m at 150 mm. The upper bound also limits how many
  // corners the spiral builds.
  if (!isPositive(side) || !isPositive(pitch) || side < 4 * pitch || side / pitch > MOST_RUNS)
    return undefined
  return layout === 'serpentine' ? serpentine(side, pitch) : doubleSpiral(side, pitch)
}

function serpentine(side: number, pitch: number): ContourLayout {
  const runs = Math.floor(side / pitch)
  // Each run gives up one spacing at either end to the half circles: 26 × 3.7 m + 25 × 0.2356 m =
  // 102.09 m for 4 m at 150 mm.
  const lengthM = runs * (side - 2 * pitch) + ((runs - 1) * Math.PI * pitch) / 2
  return { sideM: side, lengthM, bends90: 0, bends180: runs - 1 }
}

/**
 * Each turn moves in by two spacings, which leaves room for the other spiral between its lines.
 */
function spiralCorners(side: number, pitch: number, offset: number): Point[] {
  const corners: Point[] = [[offset, offset]]
  for (let near = offset, far = side - offset; far - near > 2 * pitch; near += 2 * pitch, far -= 2 * pitch) {
    corners.push([near, far], [far, far], [far, near], [near + 2 * pitch, near])
  }
  return corners
}

/** The supply winds in and the return winds out between its turns. */
function doubleSpiral(side: number, pitch: number): ContourLayout {
  const inward = spiralCorners(side, pitch, pitch / 2)
  const outward = spiralCorners(side, pitch, 1.5 * pitch).reverse()
  // Lies level with the last inward corner and in line with the first outward one, so both legs
  // through it stay parallel to the sides.
  const joint: Point = [outward[0]![0], inward.at(-1)![1]]
  const path: Point[] = [...inward, joint, ...outward, [1.5 * pitch, pitch / 2]]
  // Legs of no length must go first: their cross product with either neighbour is zero and would
  // hide a real bend.
  const legs = path
    .slice(1)
    .map(([x, y], index): Point => [x - path[index]![0], y - path[index]![1]])
    .filter(leg => Math.hypot(...leg) >= TOLERANCE)
  const bends90 = legs
    .slice(1)
    .filter(([x, y], index) => Math.abs(legs[index]![0] * y - legs[index]![1] * x) > TOLERANCE).length
  const straightM = legs.reduce((sum, leg) => sum + Math.hypot(...leg), 0)
  // A quarter circle of radius pitch / 2 replaces two tangents of that length, so each bend saves
  // (2 − π/2) · pitch / 2.
  return { sideM: side, lengthM: straightM - (bends90 * (2 - Math.PI / 2) * pitch) / 2, bends90, bends180: 0 }
}
