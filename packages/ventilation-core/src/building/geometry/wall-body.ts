/*
 * Builds the closed body of a wall, with holes where openings fit. A wall without holes is a plain
 * extrusion. Otherwise the edges of the holes divide the elevation into cells, each cell is marked
 * solid or open, and quads are laid around the solid ones. The quad collector merges equal corners
 * while it gathers triangles, and turns them into indices at the very end, when the base vertices
 * can be put first.
 */
import type { Point3 } from '../../point.ts'
import { endOffsetM, headHeightM, liesWithinHeight, liesWithinLength } from '../openings/fit.ts'
import { type Line3, PLAN_TOLERANCE_M, planDistance } from '../plan-vectors.ts'
import type { FaceCorners, WallOpening, WallSide } from '../types.ts'
import { extrudeFootprint } from './prism.ts'
import { squarePoint } from './square-point.ts'
import type { SolidMesh } from './types.ts'

/** Points that agree to this fraction of a metre are one vertex. */
const VERTEX_PRECISION = 1e8

export function footprintOf({ start, end }: FaceCorners): Point3[] {
  return [start.right, end.right, end.left, start.left]
}

/** The body of a wall with its cut-outs: its elevation is cut into a grid along their edges. */
export function wallBodyMesh(
  faces: FaceCorners,
  centerline: Line3,
  baseZ: number,
  heightM: number,
  openings: readonly WallOpening[],
): SolidMesh {
  const extent = { lengthM: planDistance(centerline.start, centerline.end), heightM }
  // An opening that sticks out of the wall in length or height cuts nothing. Overlap between
  // openings is not checked here; overlapping holes simply leave their joint area open.
  const holes = openings.filter(
    opening => liesWithinLength(opening, extent) && liesWithinHeight(opening, extent),
  )
  if (holes.length === 0) return extrudeFootprint(footprintOf(faces), baseZ, heightM)

  const offsets = gridLines(
    extent.lengthM,
    holes.flatMap(hole => [hole.startOffsetM, endOffsetM(hole)]),
  )
  const heights = gridLines(
    heightM,
    holes.flatMap(hole => [hole.sillHeightM, headHeightM(hole)]),
  )
  // Indexed by column along the wall, then by row upwards. In a wall 4 m long and 3 m high, a door
  // from 1 to 2 m with its head at 2 m gives offsets 0, 1, 2, 4 and heights 0, 2, 3. The cell with
  // its middle at 1.5 and 1 is open, the one above it at 1.5 and 2.5 is solid.
  const solid = cellMiddles(offsets).map(x =>
    cellMiddles(heights).map(z => !holes.some(hole => covers(hole, x, z))),
  )

  // Only the wall's two ends follow the mitres. Faces and jambs share every inner line, so the body is closed.
  const planPoints = offsets.map((offsetM, line): Record<WallSide, Point3> => {
    if (line === 0) return faces.start
    if (line === offsets.length - 1) return faces.end
    return {
      left: squarePoint(centerline, faces.start.left, offsetM)!,
      right: squarePoint(centerline, faces.start.right, offsetM)!,
    }
  })

  const mesh = new QuadMesh()
  const at = (side: WallSide, line: number, level: number) =>
    mesh.vertex({ ...planPoints[line]![side], z: baseZ + heights[level]! })
  for (const [x0, column] of solid.entries()) {
    for (const [z0, isSolid] of column.entries()) {
      if (!isSolid) continue
      const [x1, z1] = [x0 + 1, z0 + 1]
      // In these names the first digit is the line along the wall and the second the level: 0 for
      // the near edge of the cell, 1 for the far one.
      const [l00, l01, l10, l11] = [
        at('left', x0, z0),
        at('left', x0, z1),
        at('left', x1, z0),
        at('left', x1, z1),
      ]
      const [r00, r01, r10, r11] = [
        at('right', x0, z0),
        at('right', x0, z1),
        at('right', x1, z0),
        at('right', x1, z1),
      ]
      // The next four quads close a cell towards an open neighbour. Beyond the grid the lookup
      // yields undefined, which counts as open, so the wall's ends, base and top are closed by the
      // same test. Between two solid cells no quad is laid.
      if (!solid[x0 - 1]?.[z0]) mesh.quad(r00, r01, l01, l00)
      if (!solid[x1]?.[z0]) mesh.quad(l10, l11, r11, r10)
      if (!column[z0 - 1]) mesh.quad(r00, l00, l10, r10)
      if (!column[z1]) mesh.quad(r01, r11, l11, l01)
      // The left and right faces have no neighbour across the thickness, so a solid cell always
      // gets both.
      mesh.quad(l00, l01, l11, l10)
      mesh.quad(r10, r11, r01, r00)
    }
  }
  return mesh.withBaseFirst(baseZ)
}

/** Edges that differ only by rounding make one line, or a sheet of wall would stand between touching windows. */
function gridLines(size: number, edges: number[]): number[] {
  const lines = [0]
  for (const edge of edges.toSorted((a, b) => a - b)) {
    // Measured from the last line kept, so a repeated edge adds nothing. Edges almost at 0 or at
    // `size` are dropped too, since those lines already exist.
    if (edge - lines.at(-1)! > 2 * PLAN_TOLERANCE_M && size - edge > 2 * PLAN_TOLERANCE_M) lines.push(edge)
  }
  return [...lines, size]
}

/**
 * The middle of a cell never lies on a grid line, which lets `covers` compare strictly.
 */
function cellMiddles(lines: number[]): number[] {
  return lines.slice(1).map((line, before) => (lines[before]! + line) / 2)
}

function covers(hole: WallOpening, x: number, z: number): boolean {
  return x > hole.startOffsetM && x < endOffsetM(hole) && z > hole.sillHeightM && z < headHeightM(hole)
}

class QuadMesh {
  readonly #vertexByPlace = new Map<string, Point3>()
  readonly #corners: Point3[] = []

  /**
   * Returns the first point stored at a place. Quads must be given these returned objects, because
   * `withBaseFirst` finds indices by object identity, not by coordinates.
   */
  vertex(point: Point3): Point3 {
    const place = [point.x, point.y, point.z].map(value => Math.round(value * VERTEX_PRECISION)).join()
    const known = this.#vertexByPlace.get(place)
    if (!known) this.#vertexByPlace.set(place, point)
    return known ?? point
  }

  quad(a: Point3, b: Point3, c: Point3, d: Point3): void {
    // Splits the quad along a–c. Both triangles keep the turning direction of the four corners, so
    // the caller's order decides which side faces outwards.
    this.#corners.push(a, b, c, a, c, d)
  }

  /**
   * To be called last: vertices added later would be missing from the result.
   */
  withBaseFirst(baseZ: number): SolidMesh {
    const { base = [], above = [] } = Object.groupBy(this.#vertexByPlace.values(), vertex =>
      Math.abs(vertex.z - baseZ) < PLAN_TOLERANCE_M ? 'base' : 'above',
    )
    const vertices = [...base, ...above]
    const indexOf = new Map(vertices.map((vertex, index) => [vertex, index]))
    return {
      vertices,
      indices: this.#corners.map(corner => indexOf.get(corner)!),
      footprintVertexCount: base.length,
    }
  }
}
