/*
 * Checks the angle rules for drawing walls, along with the axis constraint that keeps a point on a
 * line. The cases are tables of plan points in metres, with results rounded before they are
 * compared. They dwell on the limits: the snapping tolerance, the ends of the allowed angle range,
 * and an angle of exactly the minimum.
 */
import { expect, it } from 'vitest'
import { at, buildingOf, GROUND, rounded, UPPER } from '../../testing/buildings.ts'
import { constrainToAxis, directionOfBearing, isOnAxis, movedInPlan } from '../plan-vectors.ts'
import { checkWallAngles, pointFromLengthAndAngle, snapWallAngle } from './angles.ts'

const EAST = { x: 1, y: 0 }

// The stroke to (10, 0.3) bears about 1.7° and turns to 0° with its length of 10.004499 kept. The
// one to (10, -0.3) bears about 358.3°, rounds to 360 and must come back as 0.
it.each([
  [at(10, 0.3, 2), { point: at(10.004499, 0, 2), snapped: true, angleDeg: 0 }],
  [at(10, -0.3), { point: at(10.004499, 0), snapped: true, angleDeg: 0 }],
  [at(10, 0.5), { point: at(10, 0.5), snapped: false, angleDeg: 2.862405 }],
  [at(0, 0), { point: at(0, 0), snapped: false, angleDeg: 0 }],
])('turns a stroke to %j onto a multiple of 5° only from within 2°', (point, snapped) => {
  expect(rounded(snapWallAngle(at(0, 0), point))).toEqual(snapped)
})

// A bearing may exceed a full turn, so 450° acts as 90°. After another wall, 0° and 181° are
// refused.
it.each([
  ['a bearing for a first wall', 450, undefined, 1, at(1, 3, 3)],
  ['straight on', 180, EAST, 1, at(3, 1, 3)],
  ['square to the left', 90, EAST, 1, at(1, 3, 3)],
  ['square to the right', 90, EAST, -1, at(1, -1, 3)],
  ['nothing straight back', 0, EAST, 1, undefined],
  ['nothing above 180°', 181, EAST, 1, undefined],
])('reads a typed angle as %s', (_, angleDeg, previous, side, end) => {
  expect(rounded(pointFromLengthAndAngle(at(1, 1, 3), 2, angleDeg, previous, side))).toEqual(end)
})

// The bearing leads from the new wall's end back to its start, and the existing wall runs from (0,
// 0) to (4, 0).
it.each([
  ['onto the middle at 20°', at(2, 0), 20, GROUND, 20],
  ['onto the middle at 160°', at(2, 0), 160, GROUND, 20],
  ['onto the middle at exactly 30°', at(2, 0), 30, GROUND, undefined],
  ['onto the end, folding back', at(4, 0), 160, GROUND, 20],
  ['onto the end, going on', at(4, 0), 20, GROUND, undefined],
  ['along it', at(2, 0), 0, GROUND, undefined],
  ['on another level', at(2, 0), 20, UPPER, undefined],
])('judges a wall drawn %s of another', (_, end, bearing, levelId, minimumAngleDeg) => {
  const start = movedInPlan(end, directionOfBearing(bearing), 3)
  const check = checkWallAngles(buildingOf({ a: [0, 0, 4, 0] }), start, end, levelId)
  expect(rounded(check)).toEqual({ ok: minimumAngleDeg === undefined, minimumAngleDeg })
})

// On the slanted axis the offset (3, 4) projects to 3 · 0.8 - 4 · 0.6 = 0, so the point falls back
// to the start but keeps its own height of 7.
it.each([
  ['x', at(4, 1, 7)],
  ['y', at(1, 5, 7)],
  [{ x: 0.8, y: -0.6 }, at(1, 1, 7)],
] as const)('keeps a point on the axis %j', (axis, kept) => {
  const start = at(1, 1)
  expect(rounded(constrainToAxis(start, at(4, 5, 7), axis))).toEqual(kept)
  // These shifts leave the axis by 1 to 1.4 mm, within the default 2 mm; those on the next line
  // leave it by at least 3 mm.
  expect(isOnAxis(start, { ...kept, x: kept.x + 0.001, y: kept.y + 0.001 }, axis)).toBe(true)
  expect(isOnAxis(start, { ...kept, x: kept.x + 0.003, y: kept.y + 0.003 }, axis)).toBe(false)
})
