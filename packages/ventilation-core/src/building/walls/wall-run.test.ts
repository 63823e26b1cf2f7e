import * as fc from 'fast-check'
import { describe, expect, it } from 'vitest'
import { at, buildingOf, GROUND, LEVELS, planOf, rounded, UPPER, windowOn } from '../../testing/buildings.ts'
import { wallCenterline, wallLengthM } from '../model.ts'
import { validateBuildingOpenings } from '../openings/refit.ts'
import { areParallel, coincideInPlan, direction2d } from '../plan-vectors.ts'
import type { Building } from '../types.ts'
import { intersectPlanSegments, isBetweenEnds } from './crossing.ts'
import { drawWall } from './draw-wall.ts'
import { translateWalls } from './translate-walls.ts'

function stroke(building: Building | undefined, [x0, y0, x1, y1]: readonly number[]) {
  const line = { start: at(x0!, y0!), end: at(x1!, y1!) }
  return drawWall({ building, floors: LEVELS }, LEVELS[0]!, line, { thicknessMm: 250, alignment: 'left' })
}

describe('a stroke beside a wall from 0,0 to 4,0', () => {
  const wall = buildingOf({ a: [0, 0, 4, 0] })

  it.each([
    ['clear of it', [0, 1, 4, 1], ['0,0 4,0', '0,1 4,1'], 1, false, 'none'],
    ['across it', [1, -1, 1, 2], ['0,0 1,0', '1,0 4,0', '1,-1 1,0', '1,0 1,2'], 2, false, 'none'],
    ['from its middle', [1, 0, 1, 2], ['0,0 1,0', '1,0 4,0', '1,0 1,2'], 1, false, 'none'],
    ['onto its middle', [1, 2, 1, 0], ['0,0 1,0', '1,0 4,0', '1,2 1,0'], 1, true, 'none'],
    ['onto its end', [4, 2, 4, 0], ['0,0 4,0', '4,2 4,0'], 1, true, 'none'],
    ['along it', [3, 0, 1, 0], ['0,0 4,0'], 0, true, 'full'],
    ['along it and on', [0, 0, 5, 0], ['0,0 4,0', '4,0 5,0'], 1, false, 'partial'],
    ['into it from beyond', [5, 0, 3, 0], ['0,0 3,0', '3,0 4,0', '5,0 4,0'], 1, true, 'partial'],
    ['over all of it', [-1, 0, 5, 0], ['0,0 4,0', '-1,0 0,0', '4,0 5,0'], 2, false, 'partial'],
    ['without length', [4, 0, 4, 0], ['0,0 4,0'], 0, false, 'none'],
  ])('%s', (_, line, plan, created, connected, overlap) => {
    const run = stroke(wall, line)
    expect(planOf(run.building)).toEqual(plan)
    expect(run).toMatchObject({ connected, overlap })
    expect(run.building.walls[0]!.id).toBe('a')
    expect(run.createdWallIds).toEqual(run.building.walls.slice(plan.length - created).map(({ id }) => id))
  })

  it('does not meet a wall of another level', () => {
    const run = stroke(buildingOf({ a: [0, 0, 4, 0, { baseLevelId: UPPER }] }), [0, 0, 4, 0])
    expect(run.building.vertices).toHaveLength(4)
    expect(run.building.walls[1]).toMatchObject({ baseLevelId: GROUND, topLevelId: UPPER, alignment: 'left' })
  })

  it.each([
    ['before the cut stays', 0.5, 2.5, 0, 0.5],
    ['behind it goes with the second part', 2.7, 2.5, 1, 0.2],
    ['on it goes to the longer first part', 2, 2.5, 0, 1.3],
    ['on it goes to the longer second part', 1, 1.5, 1, 0],
  ])('a window %s', (_, offsetM, cutM, part, startOffsetM) => {
    const building = buildingOf({ a: [0, 0, 4, 0] }, [windowOn('a', 'w', offsetM, { widthMm: 1200 })])
    const cut = stroke(building, [cutM, 0, cutM, 2]).building
    const { walls, openings } = validateBuildingOpenings(cut, LEVELS).building
    expect(rounded(openings)).toMatchObject([{ wallId: walls[part]!.id, startOffsetM }])
  })
})

it('leaves, after any strokes, walls that meet only at shared vertices and are not drawn twice', async () => {
  const coordinate = fc.integer({ min: -4, max: 4 }).map(step => step * 0.7)
  const strokes = fc.array(fc.tuple(coordinate, coordinate, coordinate, coordinate), { maxLength: 8 })
  await fc.assert(
    fc.property(strokes, lines => {
      let building: Building = { vertices: [], walls: [] }
      for (const line of lines) {
        const run = stroke(building, line)
        if (run.createdWallIds.length > 0) building = run.building
      }
      for (const line of lines) expect(stroke(building, line).createdWallIds).toEqual([])
      for (const vertex of building.vertices) {
        expect(
          building.vertices.filter(other => coincideInPlan(other.position, vertex.position)),
        ).toHaveLength(1)
      }
      const centerlines = building.walls.map(wall => wallCenterline(wall, building, LEVELS)!)
      for (const a of centerlines) {
        for (const b of centerlines) {
          if (areParallel(direction2d(a.start, a.end)!, direction2d(b.start, b.end)!)) continue
          const crossing = intersectPlanSegments(a.start, a.end, b.start, b.end)
          expect(crossing !== undefined && isBetweenEnds(crossing.t)).toBe(false)
        }
      }
    }),
  )
})

describe('moving walls', () => {
  const corner = buildingOf({ a: [0, 0, 4, 0], b: [4, 0, 4, 3] })

  it('stretches a wall that shares a vertex with them', () => {
    const moved = translateWalls(corner, ['b'], at(1, 0, 5))!
    expect(planOf(moved)).toEqual(['0,0 5,0', '5,0 5,3'])
    expect(wallLengthM(moved, moved.walls[0]!)).toBe(5)
    expect(moved.vertices.map(vertex => vertex.position.z)).toEqual([0, 0, 0])
  })

  it('gives back the same building when nothing moves', () => {
    expect(translateWalls(corner, ['b'], at(0, 0, 1))).toBe(corner)
    expect(translateWalls(corner, ['duct'], at(1, 0))).toBe(corner)
  })
})
