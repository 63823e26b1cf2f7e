/*
 * Checks how openings slide, move as a group, are measured to corners and are copied between
 * walls. Several fixtures contain a wall drawn against the direction of its chain, since there
 * offsets count backwards and left and right swap. The windows are 1 m wide and 1.5 m high with
 * the sill at 0.9 m, which gives the expected numbers. Results with computed coordinates are
 * rounded before comparison.
 */
import { describe, expect, it } from 'vitest'
import { at, buildingOf, LEVELS, rounded, UPPER, windowOn } from '../../testing/buildings.ts'
import { buildBuildingGeometry } from '../geometry/build-geometry.ts'
import { withOpenings } from '../model.ts'
import { copiedOpeningElevation, openingCopyStrategy } from './copy.ts'
import { openingEdgeDistance, openingOffsetFromDistance } from './face-distance.ts'
import { moveOpeningAlongChain, moveOpenings } from './move.ts'

describe('sliding along a chain whose last wall runs the other way', () => {
  const window = windowOn('a', 'w', 2.7)
  const building = buildingOf({ a: [0, 0, 4, 0], b: [4, 0, 8, 0], c: [12, 0, 8, 0] }, [window])

  // The window spans 2.7 to 3.7 m. Moved by 0.6 it would span 3.3 to 4.3 and straddle the joint at
  // 4; by 1.5 it starts 0.2 into the second wall. By 6 it spans 8.7 to 9.7, and as the last wall
  // starts at 12, its offset is 12 − 9.7 = 2.3. Raised by 1 m, its top would be at 3.4 m.
  it.each([
    [0.6, 0, { valid: false, reason: 'joint', message: 'Окно не может пересекать стык стены' }],
    [1.5, 0.1, { valid: true, opening: { wallId: 'b', startOffsetM: 0.2, sillHeightM: 1 } }],
    [6, 0, { valid: true, opening: { wallId: 'c', startOffsetM: 2.3 }, horizontalDistanceM: 8.7 }],
    [0, 1, { valid: false, reason: 'outside-height' }],
  ])('by %f m and %f m up', (deltaM, deltaZ, placement) => {
    expect(rounded(moveOpeningAlongChain(building, LEVELS, window, 'a', deltaM, deltaZ))).toMatchObject(
      placement,
    )
  })
})

// The first window's new span of 0.5 to 1.5 covers the second's old place, which is allowed
// because both move at once. Starts of 0.5 and 1 overlap within the group, while 2.5 to 3.5 hits
// the third window, which stays at 3.
it.each([
  ['move over each other’s places', [0.5, 1.5], undefined],
  ['may not end on each other', [0.5, 1], 'Проёмы пересекаются или не помещаются в стене'],
  ['may not end on a third', [1.5, 2.5], 'Окно пересекает существующий проём'],
  ['are needed', [], 'Проёмы не выбраны'],
])('windows of a group %s', (_, offsets, message) => {
  const windows = (places: number[]) => places.map((offsetM, index) => windowOn('a', `w${index}`, offsetM))
  const edit = moveOpenings(buildingOf({ a: [0, 0, 4, 0] }, windows([0, 1, 3])), LEVELS, windows(offsets))
  expect(edit.ok ? undefined : edit.message).toBe(message)
  // Openings that stay come first in the list and the moved ones follow.
  if (edit.ok) expect(edit.building.openings?.map(opening => opening.startOffsetM)).toEqual([3, 0.5, 1.5])
})

describe('distances on the faces of a wall between two corners', () => {
  const thick = { thicknessMm: 300 }
  const window = windowOn('a', 'w', 1)
  const walls = buildingOf({
    west: [0, 3, 0, 0, thick],
    a: [0, 0, 4, 0, thick],
    b: [8, 0, 4, 0, thick],
    east: [8, 0, 8, 3, thick],
  })

  // The walls are 0.3 m thick, so each face lies 0.15 m off the centreline. From the edge at 1 m
  // the inner corner at 0.15 is 0.85 away and the outer one at −0.15 is 1.15 away. The far inner
  // corner at 7.85 is 5.85 from the edge at 2.
  it.each([
    ['start', 1, 0.85, at(0.15, 0.15), at(1, 0.15)],
    ['start', -1, 1.15, at(-0.15, -0.15), at(1, -0.15)],
    ['end', 1, 5.85, at(7.85, 0.15), at(2, 0.15)],
  ] as const)(
    'run from the %s edge on side %i to the mitred corner',
    (endpoint, side, distanceM, boundaryPoint, edgePoint) => {
      const distance = openingEdgeDistance(walls, LEVELS, window, endpoint, side)
      expect(rounded(distance)).toMatchObject({ distanceM, boundaryPoint, edgePoint })
    },
  )

  it('stop at a neighbour on the same side of the chain, unless it is excluded', () => {
    // The second wall starts at x = 8 and runs back, so an offset of 1 puts this window between 7
    // and 6. Its facing edge is 6, which is 4 m from the edge at 2.
    const building = withOpenings(walls, [window, windowOn('b', 'next', 1)])
    const toEnd = (excluded?: string[]) =>
      rounded(openingEdgeDistance(building, LEVELS, window, 'end', 1, excluded))
    expect(toEnd()).toMatchObject({ distanceM: 4, boundaryPoint: at(6, 0.15) })
    expect(toEnd(['next'])?.distanceM).toBe(5.85)
  })

  // A window starting at 0.05 lies behind the inner corner, at a signed distance of −0.1. The
  // offset must change by 0.5 + 0.1 = 0.6 to reach 0.65; counting from the distance clamped to 0
  // would stop at 0.55.
  it.each([2, 0.05])('put the jamb of a window from %f m where the typed distance says', fromM => {
    const held = { ...window, startOffsetM: fromM }
    const distance = openingEdgeDistance(walls, LEVELS, held, 'start', 1)!
    const startOffsetM = openingOffsetFromDistance(held, 'start', distance, 0.5)!
    const geometry = buildBuildingGeometry(withOpenings(walls, [{ ...held, startOffsetM }]), LEVELS)
    const innerCornerX = 0.15
    // The jamb is looked up among the vertices of the wall's mesh, which ties the typed distance
    // to the geometry actually built.
    expect(rounded(geometry.meshByWallId.get('a')!.vertices)).toContainEqual(
      at(innerCornerX + 0.5, 0.15, 0.9),
    )
  })
})

describe('copying', () => {
  const source = windowOn('a', 'w', 1, { name: 'ОК', thermalResistance: 0.6 })
  const building = buildingOf({ a: [0, 0, 4, 0], up: [0, 0, 4, 0, { baseLevelId: UPPER }] }, [source])
  const document = { building, floors: LEVELS }
  const place = { id: 'copy', wallId: 'up', startOffsetM: 2, sillHeightM: 0.5 }

  // The upper wall stands 3 m higher. Held along the wall, the copy keeps the source's height, so
  // its sill is 0.9 − 3 = −2.1 there; held vertically, it returns to the source's wall and offset
  // with a sill of 0.5 + 3 = 3.5.
  it.each([
    [undefined, false, { wallId: 'up', startOffsetM: 2, sillHeightM: 0.5 }],
    ['along', false, { wallId: 'up', startOffsetM: 2, sillHeightM: -2.1 }],
    ['along', true, { sillHeightM: 0.5 }],
    ['vertical', false, { wallId: 'a', startOffsetM: 1, sillHeightM: 3.5 }],
  ] as const)('holds a copy to the axis %s (set aside: %s)', (axis, keepAsPlaced, held) => {
    expect(
      copiedOpeningElevation(document, source, { ...source, ...place }, axis, keepAsPlaced),
    ).toMatchObject(held)
  })

  it('gives the copy the name and the properties of its source', () => {
    // The copy may share the source's name because their types are equal.
    const copied = openingCopyStrategy.commit(document, 'w', place)
    expect(copied.document.building.openings).toEqual([source, { ...source, ...place }])
  })

  // The last placement spans 1.5 to 2.5 m and hits the source at 1 to 2; the others are refused
  // before their place matters.
  it.each([
    ['sketch', 'w', place, 'Сначала сформируйте стены'],
    ['generated', 'gone', place, 'Исходный объект не найден'],
    ['generated', 'w', { ...place, id: 'w' }, 'Копии нужен новый идентификатор'],
    ['generated', 'w', { ...place, wallId: 'a', startOffsetM: 1.5 }, 'Окно пересекает существующий проём'],
  ] as const)('refuses (%s, %s, %j)', (wallPresentation, sourceId, placement, message) => {
    const before = { ...document, building: { ...building, wallPresentation } }
    expect(openingCopyStrategy.commit(before, sourceId, placement)).toEqual({
      document: before,
      ok: false,
      message,
    })
  })
})
