/*
 * Checks the drawn geometry of walls from short descriptions of their centre lines. Footprints are
 * compared as text for the joints, while randomly generated openings are judged by properties of
 * the mesh: it must be closed and have the right volume. Further cases cover snap targets, levels
 * and bounds, and the last ones check which meshes survive an edit and how a polygon is cut. The
 * helpers at the top turn an index list into triangles, on which both the closedness and the
 * volume are reckoned.
 */
import * as fc from 'fast-check'
import { describe, expect, it } from 'vitest'
import {
  at,
  buildingOf,
  GROUND,
  LEVELS,
  rounded,
  UPPER,
  type WallLine,
  windowOn,
} from '../../testing/buildings.ts'
import { withOpenings } from '../model.ts'
import { directionOfBearing } from '../plan-vectors.ts'
import type { WallOpening } from '../types.ts'
import { translateWalls } from '../walls/translate-walls.ts'
import { buildBuildingGeometry } from './build-geometry.ts'
import { signedArea, triangulatePolygon } from './prism.ts'
import type { SolidMesh } from './types.ts'

const THICK = { thicknessMm: 300 }

function geometryOf(lines: Record<string, WallLine>, openings?: WallOpening[]) {
  return buildBuildingGeometry(buildingOf(lines, openings), LEVELS)
}

/**
 * One string per mesh, its corners in footprint order. Rounding comes first, so that noise in the
 * last digits does not reach the comparison.
 */
function footprints(lines: Record<string, WallLine>): string[] {
  return geometryOf(lines).meshes.map(mesh =>
    rounded(mesh.footprint)
      .map(({ x, y }) => `${x},${y}`)
      .join(' '),
  )
}

function trianglesOf({ indices }: SolidMesh): number[][] {
  return Array.from({ length: indices.length / 3 }, (_, index) => indices.slice(3 * index, 3 * index + 3))
}

/** In a closed mesh that is wound one way, every edge is run once in each direction. */
function isClosed(mesh: SolidMesh): boolean {
  // An edge shared by two triangles appears as 0,1 in one and 1,0 in the other. Turning every edge
  // round must therefore give the same list once sorted; a hole or a triangle wound the wrong way
  // breaks the match.
  const edges = trianglesOf(mesh).flatMap(([a, b, c]) => [
    [a, b],
    [b, c],
    [c, a],
  ])
  const listed = (list: unknown[][]) => list.map(String).sort().join(' ')
  return listed(edges) === listed(edges.map(edge => edge.toReversed()))
}

/**
 * Sums the signed prisms between each triangle and the plane z = 0, plan area times mean height.
 * Upright sides have no plan area and downward faces count negative. For 1 m² between z = 0 and 3,
 * the top gives two triangles of 0.5 × 9 / 3 = 1.5, together 3 m³, and the bottom gives 0.
 */
function volumeOf(mesh: SolidMesh): number {
  return trianglesOf(mesh).reduce((volume, triangle) => {
    const corners = triangle.map(index => mesh.vertices[index]!)
    return volume + (signedArea(corners) * corners.reduce((sum, corner) => sum + corner.z, 0)) / 3
  }, 0)
}

describe('joints', () => {
  // At 300 mm the faces lie 0.15 to either side. The outer ones meet at 4.15,-0.15 and the inner
  // ones at 3.85,0.15, and both footprints share these two corners.
  it('mitre a corner on both faces', () => {
    expect(footprints({ a: [0, 0, 4, 0, THICK], b: [4, 0, 4, 3, THICK] })).toEqual([
      '0,-0.15 4.15,-0.15 3.85,0.15 0,0.15',
      '4.15,-0.15 4.15,3 3.85,3 3.85,0.15',
    ])
  })

  // Here b runs towards the joint, so its sides swap as seen from there. With these alignments the
  // drawn lines are themselves the outer faces, and the bodies reach inwards by 0.3 and by the
  // default 0.2.
  it('follow the alignment and thickness of each wall', () => {
    expect(
      footprints({
        a: [0, 0, 4, 0, { ...THICK, alignment: 'left' }],
        b: [4, 3, 4, 0, { alignment: 'right' }],
      }),
    ).toEqual(['0,0 4,0 3.8,0.3 0,0.3', '3.8,3 3.8,0.3 4,0 4,3'])
  })

  // The two halves of the straight run keep their square ends at x = 2, and the stem starts at y =
  // 0.1, half a thickness from the line.
  it('end the stem of a T on the face of the walls that run through', () => {
    expect(footprints({ a: [0, 0, 2, 0], b: [2, 0, 4, 0], stem: [2, 0, 2, 3] })).toEqual([
      '0,-0.1 2,-0.1 2,0.1 0,0.1',
      '2,-0.1 4,-0.1 4,0.1 2,0.1',
      '2.1,0.1 2.1,3 1.9,3 1.9,0.1',
    ])
  })

  // At 10° the faces would meet 0.15 / tan 5° ≈ 1.71 m from the vertex. The limit of 4 × 0.3 = 1.2
  // m holds them back, at one face before the vertex and at the other beyond it.
  it('cut a sharp mitre off at four thicknesses', () => {
    const { x, y } = directionOfBearing(10)
    expect(footprints({ a: [0, 0, 9, 0, THICK], b: [0, 0, 9 * x, 9 * y, THICK] })[0]).toBe(
      '-1.2,-0.15 9,-0.15 9,0.15 1.2,0.15',
    )
  })
})

describe('cut-outs', () => {
  it('leave every wall closed, with the volume of its body less its openings', async () => {
    // Drawn as whole numbers and divided by ten, which keeps offsets and sills on a 0.1 m grid.
    const decimetres = (min: number, max: number) => fc.integer({ min, max }).map(value => value / 10)
    const opening = fc.record({
      kind: fc.constantFrom('window', 'opening'),
      startOffsetM: decimetres(8, 40),
      sillHeightM: decimetres(0, 20),
      widthMm: fc.constantFrom(200, 700, 1200),
      heightMm: fc.constantFrom(300, 1000, 2100),
    })
    const alignment = fc.constantFrom('center', 'left', 'right')
    const degrees = (limit: number) => fc.integer({ min: -limit, max: limit })
    await fc.assert(
      fc.property(
        degrees(180),
        degrees(120),
        alignment,
        fc.array(opening, { maxLength: 5 }),
        (bearing, turn, alignment, fields) => {
          const along = directionOfBearing(bearing)
          // The second wall turns by 120° at most, so it does not fold back along the first.
          const on = directionOfBearing(bearing + turn)
          // A length of 6 m leaves the openings clear of the corner: they start at 0.8 m or later
          // and end by 4.0 + 1.2 = 5.2 m.
          const [x, y] = [6 * along.x, 6 * along.y]
          const openings = fields.map((field, index) =>
            windowOn('a', `w${index}`, 0, field.kind === 'opening' ? { ...field, sillHeightM: 0 } : field),
          )
          const geometry = geometryOf(
            { a: [0, 0, x, y, { alignment }], b: [x, y, x + 3 * on.x, y + 3 * on.y] },
            openings,
          )
          const mesh = geometry.meshByWallId.get('a')!
          // Generated openings may overlap or rise above the wall, so just those that were given a
          // panel are deducted. At a wall thickness of 0.2 m, one of 1200 × 1000 mm takes away
          // 0.24 m³.
          const cutOutM3 = openings
            .filter(({ id }) => geometry.openingMeshById.has(id))
            .reduce((sum, { widthMm, heightMm }) => sum + (0.2 * widthMm * heightMm) / 1e6, 0)

          expect(geometry.meshes.every(isClosed)).toBe(true)
          expect(volumeOf(mesh)).toBeCloseTo(3 * signedArea(mesh.footprint) - cutOutM3, 6)
          // The bottom ring must come first in the vertex list, so the first vertex above the
          // floor stands at the index that equals the count of the ring.
          expect(mesh.vertices.findIndex(vertex => vertex.z > 0)).toBe(mesh.footprintVertexCount)
        },
      ),
    )
  })

  it('have square jambs beside a mitred corner, and a panel between the faces', () => {
    const geometry = geometryOf({ a: [0, 0, 4, 0, { alignment: 'left' }], b: [4, 0, 4, 3] }, [
      windowOn('a', 'w', 2.5),
    ])
    const { vertices } = geometry.meshByWallId.get('a')!
    // The jambs stand at 2.5 and 3.5 on both faces, while the mitred end has 3.9 on one face and
    // 4.1 on the other.
    expect(new Set(rounded(vertices).map(vertex => vertex.x))).toEqual(new Set([0, 2.5, 3.5, 3.9, 4.1]))
    expect(rounded(geometry.openingMeshById.get('w')?.vertices)).toEqual([
      at(2.5, 0.1, 0.9),
      at(3.5, 0.1, 0.9),
      at(3.5, 0.1, 2.4),
      at(2.5, 0.1, 2.4),
    ])
  })

  it('leave no sheet of wall between windows that touch within rounding', () => {
    // In floating point 0.1 + 0.7 falls just short of 0.8, so the two jambs differ by a hair, and
    // a sliver of wall could be left between them.
    const windows = [windowOn('a', 'first', 0.1, { widthMm: 700 }), windowOn('a', 'second', 0.8)]
    const mesh = geometryOf({ a: [0, 0, 4, 0] }, windows).meshes[0]!
    const standsOnSharedEdge = (triangle: number[]) =>
      triangle.every(index => rounded(mesh.vertices[index]!.x) === 0.8)
    expect(trianglesOf(mesh).filter(standsOnSharedEdge)).toEqual([])
  })

  it('are not made for a window that does not fit', () => {
    // The window would end at 4.5 m on a wall of 4 m. It stays in the list of openings, and the
    // wall keeps the 8 vertices of a plain box.
    const geometry = geometryOf({ a: [0, 0, 4, 0] }, [windowOn('a', 'w', 3.5)])
    expect(geometry).toMatchObject({ openings: [{ id: 'w' }], openingMeshes: [] })
    expect(geometry.meshes[0]!.vertices).toHaveLength(8)
  })
})

it('offers vertices and midpoints, and draws no wall whose vertices lie on another level', () => {
  // The vertices are laid out first and the walls moved to the upper level afterwards, so the ends
  // of stray remain on the ground: they can still be snapped to, but the wall has no midpoint and
  // no mesh.
  const { vertices, walls } = buildingOf({ a: [0, 0, 4, 0, { baseLevelId: UPPER }], stray: [0, 9, 4, 9] })
  const geometry = buildBuildingGeometry(
    { vertices, walls: walls.map(wall => ({ ...wall, baseLevelId: UPPER })) },
    LEVELS,
  )
  expect(geometry.snapTargets.map(({ id }) => id)).toEqual([
    ...vertices.map(({ id }) => `wall-vertex:${id}`),
    'wall-midpoint:a',
  ])
  expect(geometry.snapTargets.at(-1)).toMatchObject({ point: at(2, 0, 3), levelId: UPPER })
  expect(geometry.wallIdsByLevelId).toEqual(new Map([[UPPER, ['a']]]))
  expect(geometry.vertexIdsByLevelId.get(GROUND)).toHaveLength(2)
  expect(geometry.bounds).toEqual({ min: at(0, -0.1, 3), max: at(4, 0.1, 6) })
  expect(buildBuildingGeometry(undefined, LEVELS).bounds).toBeUndefined()
})

it('builds again just the meshes that an edit has changed', () => {
  const building = buildingOf({
    a: [0, 0, 4, 0, { topLevelId: UPPER }],
    b: [4, 0, 4, 3],
    apart: [0, 9, 4, 9],
  })
  const changedBy = (edited = building, levels = LEVELS) => {
    // The clone is equal but a different object, so the cache by building cannot answer for it.
    // The versions compared below must therefore hold across separate builds of equal walls.
    const before = buildBuildingGeometry(structuredClone(building), LEVELS).meshByWallId
    buildBuildingGeometry({ ...building }, LEVELS)
    const { meshes } = buildBuildingGeometry(edited, levels)
    return meshes
      .filter(mesh => mesh.geometryVersion !== before.get(mesh.wallId)!.geometryVersion)
      .map(mesh => mesh.wallId)
  }
  expect(buildBuildingGeometry(building, LEVELS)).toBe(buildBuildingGeometry(building, LEVELS))
  // Only a reaches up to the raised level; the other two walls keep their height.
  expect(changedBy(building, [LEVELS[0]!, { ...LEVELS[1]!, elevationM: 4 }])).toEqual(['a'])
  expect(changedBy(withOpenings(building, [windowOn('b', 'w', 1)]))).toEqual(['b'])
  // Taking b away leaves a itself unedited, but its end is no longer mitred and its mesh changes.
  expect(changedBy({ ...building, walls: building.walls.toSpliced(1, 1) })).toEqual(['a'])

  const kept = buildBuildingGeometry(building, LEVELS).meshByWallId.get('apart')
  expect(
    buildBuildingGeometry(translateWalls(building, ['b'], at(1, 0)), LEVELS).meshByWallId.get('apart'),
  ).toBe(kept)
})

it('cuts a concave polygon into triangles that cover it', () => {
  // An L of 2 × 2 less 1 × 1, so 3 m². Its list starts at the inward corner, which cannot be an
  // ear. Absolute areas are summed, so that overlapping triangles would show as an excess.
  const ell = [at(1, 1), at(1, 2), at(0, 2), at(0, 0), at(2, 0), at(2, 1)]
  const areas = triangulatePolygon(ell).map(triangle => signedArea(triangle.map(index => ell[index]!)))
  expect(areas.reduce((sum, area) => sum + Math.abs(area))).toBe(3)
  // The same kind of outline listed clockwise has no left turn, hence no ear and no triangles.
  expect(triangulatePolygon([at(0, 0), at(0, 1), at(1, 1), at(1, 0)])).toEqual([])
})
