import { describe, expect, it } from 'vitest'
import { at, buildingOf, LEVELS, rounded, UPPER, type WallLine } from '../../testing/buildings.ts'
import { anchorInputAction, pointAtWallDistance, projectOntoWall } from './anchors.ts'
import { collinearWallChain } from './chain.ts'
import { findWallClearances, pointAtClearance } from './clearances.ts'
import { translateWalls } from './translate-walls.ts'

describe('anchors', () => {
  const building = buildingOf({ a: [0, 0, 5, 0] })

  it('holds a projected point between the ends of the wall', () => {
    expect(projectOntoWall(building, 'a', at(1, 2))).toMatchObject({ point: at(1, 0), endDistanceM: 4 })
    expect(projectOntoWall(building, 'a', at(9, 2))).toMatchObject({ point: at(5, 0), startDistanceM: 5 })
  })

  it.each([
    ['start', 5.0000005, at(5, 0)],
    ['start', 5.00001, undefined],
    ['end', 1, at(4, 0)],
    ['end', -1, undefined],
  ] as const)('measures from the %s %f m', (endpoint, distanceM, point) => {
    expect(pointAtWallDistance(building, 'a', endpoint, distanceM)).toEqual(point)
  })

  it.each([
    [true, 1234, 'commit'],
    [true, 1235, 'position'],
    [false, 1234, 'position'],
  ])('commits only a typed point that is confirmed (exact %s, %i mm)', (exact, typedMm, action) => {
    expect(anchorInputAction(exact, 1.2344, typedMm)).toBe(action)
  })
})

describe('clearances', () => {
  const gaps = (others: Record<string, WallLine>, excluded?: string[]) =>
    findWallClearances(buildingOf({ a: [0, 0, 10, 0], ...others }), LEVELS, 'a', excluded)

  it('runs from face to face of the nearest parallel wall on each side, the left first', () => {
    const clearances = gaps({
      right: [0, -0.1, 10, -0.1, { thicknessMm: 250 }],
      far: [0, 5, 10, 5],
      left: [14, 3, 6, 3, { alignment: 'left' }],
    })
    expect(rounded(clearances)).toMatchObject([
      { side: 'left', targetWallId: 'left', faceGapM: 2.7, start: at(8, 0.1), end: at(8, 2.8) },
      { side: 'right', targetWallId: 'right', faceGapM: -0.125, distanceM: 0 },
    ])
  })

  it.each<[string, WallLine, number]>([
    ['at 0.05°', [0, 3, 10, 3.0087], 1],
    ['at 0.2°', [0, 3, 10, 3.035], 0],
    ['beyond the end', [10, 3, 14, 3], 0],
    ['on the same line', [2, 0, 4, 0], 0],
    ['on another level', [0, 3, 10, 3, { baseLevelId: UPPER }], 0],
  ])('counts a wall %s or not', (_, line, count) => {
    expect(gaps({ b: line })).toHaveLength(count)
    expect(gaps({ b: line }, ['b'])).toEqual([])
  })

  it.each([3, -3, 0.1])('moves a wall to a typed gap from one at y = %f', y => {
    const building = buildingOf({ a: [0, 0, 10, 0], b: [0, y, 10, y] })
    const delta = pointAtClearance(at(0, 0), findWallClearances(building, LEVELS, 'a')[0]!, 1.5)!
    const [after] = findWallClearances(translateWalls(building, ['a'], delta), LEVELS, 'a')
    expect(after!.faceGapM).toBeCloseTo(1.5, 9)
  })
})

it('chains the collinear walls that are joined end to end, whichever way they run', () => {
  const building = buildingOf({
    c: [9, 0, 6, 0],
    a: [0, 0, 3, 0],
    b: [3, 0, 6, 0],
    stem: [3, 0, 3, 2],
    apart: [10, 0, 12, 0],
    above: [-3, 0, 0, 0, { baseLevelId: UPPER }],
  })
  const wallIds = ['a', 'b', 'c']
  expect(rounded(collinearWallChain(building, LEVELS, 'b'))).toMatchObject({ wallIds, startM: -3, endM: 6 })
  expect(rounded(collinearWallChain(building, LEVELS, 'c'))).toMatchObject({ wallIds, startM: 0, endM: 9 })
  expect(collinearWallChain(building, LEVELS, 'apart')?.wallIds).toEqual(['apart'])
})
