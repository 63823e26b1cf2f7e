/*
 * Checks three functions against the same table of cases: a segment, a triangle and a point must
 * agree on what the two planes leave visible.
 */
import { expect, it } from 'vitest'
import type { SectionPlaneMode, SectionPlanes } from '../../document/types.ts'
import { at } from '../../testing/buildings.ts'
import {
  clipSegmentToSectionPlanes,
  isWithinSectionPlanes,
  meshWithinSectionPlanes,
} from './section-planes.ts'

function planes(bottom: SectionPlaneMode, top: SectionPlaneMode): SectionPlanes {
  return { bottom: { elevationM: 1, mode: bottom }, top: { elevationM: 3, mode: top } }
}

// Planes stand at 1 and 3 m. Rising from 0 to 4, a segment crosses them at 1/4 and 3/4 of its
// length. One lying at exactly 1 m stays whole, so a plane's own height counts as visible.
it.each([
  [0, 4, planes('clipped', 'clipped'), [0.25, 0.75]],
  [4, 0, planes('clipped', 'off'), [0, 0.75]],
  [4, 0, planes('off', 'clipped'), [0.25, 1]],
  [0, 4, planes('off', 'off'), [0, 1]],
  [0, 4, undefined, [0, 1]],
  [1, 1, planes('clipped', 'clipped'), [0, 1]],
  [0, 0, planes('clipped', 'clipped'), undefined],
  [4, 6, planes('clipped', 'clipped'), undefined],
])('shows what rises from %f to %f m between the planes (%#)', (fromZ, toZ, sectionPlanes, ratios) => {
  const [start, end] = [at(0, 0, fromZ), at(8, 0, toZ)]
  const clipped = clipSegmentToSectionPlanes(start, end, sectionPlanes)
  expect(clipped && [clipped.startRatio, clipped.endRatio]).toEqual(ratios)
  expect(clipped && [clipped.start.x / 8, clipped.end.x / 8]).toEqual(ratios)
  expect(meshWithinSectionPlanes([start, end, at(0, 1, fromZ)], [0, 1, 2], sectionPlanes)).toBe(
    ratios !== undefined,
  )
  // A kept part that begins at ratio 0 means that the start itself is visible.
  expect(isWithinSectionPlanes(start, sectionPlanes)).toBe(ratios?.[0] === 0)
})
