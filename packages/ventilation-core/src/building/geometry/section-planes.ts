/*
 * Clips geometry to the height band between a bottom and a top plane, either of which may be off.
 * Yes-or-no questions go through one height test that compares a lowest and a highest z with the
 * planes that are on. Segments are instead cut at the band's edges and come back with the ratios
 * at which they were cut.
 */
import type { SectionPlane, SectionPlanes } from '../../document/types.ts'
import { type Point3, pointAtRatio } from '../../point.ts'
import type { Line3 } from '../plan-vectors.ts'

/**
 * Serves as metres in the height test and as a fraction of the segment's length in the clipping.
 */
const SECTION_TOLERANCE = 1e-9
/**
 * Below this rise the division by `riseM` would be meaningless, so the segment counts as level.
 */
const LEVEL_SEGMENT_RISE_M = 1e-12

interface ClippedSegment extends Line3 {
  startRatio: number
  endRatio: number
}

function isSectionPlaneClipped(plane: SectionPlane): boolean {
  return plane.mode === 'clipped'
}

/** The elevations between which the model is shown; a plane that is off sets no bound. */
export function sectionPlaneRange(sectionPlanes?: SectionPlanes): { minM?: number; maxM?: number } {
  if (!sectionPlanes) return {}
  const { bottom, top } = sectionPlanes
  return {
    ...(isSectionPlaneClipped(bottom) && { minM: bottom.elevationM }),
    ...(isSectionPlaneClipped(top) && { maxM: top.elevationM }),
  }
}

export function isWithinSectionPlanes(point: Point3, sectionPlanes?: SectionPlanes): boolean {
  return reachesBetweenPlanes(point.z, point.z, sectionPlanes)
}

/** Whether any triangle of the mesh is left to be seen. */
export function meshWithinSectionPlanes(
  vertices: readonly Point3[],
  indices: readonly number[],
  sectionPlanes?: SectionPlanes,
): boolean {
  // A mesh without a complete triangle gives false, even when no planes are set.
  for (let first = 0; first + 2 < indices.length; first += 3) {
    const a = vertices[indices[first]!]
    const b = vertices[indices[first + 1]!]
    const c = vertices[indices[first + 2]!]
    if (!a || !b || !c) continue
    // A triangle that spans the whole band with no vertex inside it still counts, because its
    // height range is tested and not its corners.
    if (reachesBetweenPlanes(Math.min(a.z, b.z, c.z), Math.max(a.z, b.z, c.z), sectionPlanes)) return true
  }
  return false
}

export function clipSegmentToSectionPlanes(
  start: Point3,
  end: Point3,
  sectionPlanes?: SectionPlanes,
): ClippedSegment | undefined {
  const { minM = -Infinity, maxM = Infinity } = sectionPlaneRange(sectionPlanes)
  const riseM = end.z - start.z
  if (Math.abs(riseM) < LEVEL_SEGMENT_RISE_M) {
    return start.z >= minM && start.z <= maxM ? { start, end, startRatio: 0, endRatio: 1 } : undefined
  }
  // A falling segment meets the top plane first. From z 4 to 0 with planes at 1 and 3 it enters at
  // (3 - 4) / -4 = 0.25 and leaves at (1 - 4) / -4 = 0.75. A plane that is off gives an infinite
  // ratio, which the clamps below turn into 0 or 1.
  const [enteredAt, leftAt] = riseM > 0 ? [minM, maxM] : [maxM, minM]
  const startRatio = Math.max(0, (enteredAt - start.z) / riseM)
  const endRatio = Math.min(1, (leftAt - start.z) / riseM)
  if (startRatio > endRatio + SECTION_TOLERANCE) return undefined
  return {
    start: pointAtRatio(start, end, startRatio),
    end: pointAtRatio(start, end, endRatio),
    startRatio,
    endRatio,
  }
}

function reachesBetweenPlanes(lowestZ: number, highestZ: number, sectionPlanes?: SectionPlanes): boolean {
  if (!sectionPlanes) return true
  const { bottom, top } = sectionPlanes
  if (isSectionPlaneClipped(bottom) && highestZ < bottom.elevationM - SECTION_TOLERANCE) return false
  return !isSectionPlaneClipped(top) || lowestZ <= top.elevationM + SECTION_TOLERANCE
}
