/*
 * Answers basic questions about a wall from the building and its levels: its ends, length, base,
 * height and the lines along its body. Vertices and levels are looked up by id, and a wall whose
 * vertex is gone gives undefined instead of a line. The reference line joins the vertices at base
 * height. The body axis and both faces are that line moved sideways by the alignment and a share
 * of the thickness.
 */
import { byId } from '../document/lookup.ts'
import { direction2d, type Line3, leftNormal, movedInPlan, planDistance } from './plan-vectors.ts'
import type {
  Building,
  BuildingVertex,
  FaceCorners,
  Levels,
  Wall,
  WallAlignment,
  WallEndpoint,
  WallOpening,
  WallPresentation,
} from './types.ts'

export const MIN_WALL_HEIGHT_M = 0.001
const DEFAULT_WALL_HEIGHT_M = 3

/** How far the middle of the body lies to the left of the reference line, in thicknesses. */
const BODY_SHIFT: Record<WallAlignment, number> = { center: 0, left: 0.5, right: -0.5 }

export function emptyBuilding(): Building {
  return { vertices: [], walls: [] }
}

/**
 * Anything but 'sketch' counts as generated, including a missing building or an unset field.
 */
export function wallPresentationOf(building?: Building): WallPresentation {
  return building?.wallPresentation === 'sketch' ? 'sketch' : 'generated'
}

/** The building with this list of openings; an empty list is not stored. */
export function withOpenings(building: Building, openings: WallOpening[]): Building {
  // Taking the old list out first matters: with an empty new list the key must be absent, not left
  // over.
  const { openings: _replaced, ...rest } = building
  return openings.length > 0 ? { ...rest, openings } : rest
}

export function wallVertices(
  building: Building,
  wall: Wall,
): Record<WallEndpoint, BuildingVertex> | undefined {
  const vertices = byId(building.vertices)
  const start = vertices.get(wall.startVertexId)
  const end = vertices.get(wall.endVertexId)
  return start && end && { start, end }
}

export function wallLengthM(building: Building, wall: Wall): number | undefined {
  const ends = wallVertices(building, wall)
  return ends && planDistance(ends.start.position, ends.end.position)
}

/**
 * A wall whose base level is gone stands at 0.
 */
export function wallBaseElevationM(wall: Wall, levels: Levels): number {
  return byId(levels).get(wall.baseLevelId)?.elevationM ?? 0
}

/**
 * The wall's own height wins over its top level. Without either, or when the top level is gone,
 * the default applies. A top level at or below the base gives the minimum, so a height derived
 * from levels is never zero or negative.
 */
export function wallHeightM(wall: Wall, levels: Levels): number {
  if (wall.heightM !== undefined) return wall.heightM
  const top = wall.topLevelId === undefined ? undefined : byId(levels).get(wall.topLevelId)
  if (!top) return DEFAULT_WALL_HEIGHT_M
  return Math.max(MIN_WALL_HEIGHT_M, top.elevationM - wallBaseElevationM(wall, levels))
}

/** The reference line, at the wall's base. */
export function wallCenterline(wall: Wall, building: Building, levels: Levels): Line3 | undefined {
  const ends = wallVertices(building, wall)
  if (!ends) return undefined
  const z = wallBaseElevationM(wall, levels)
  // The level's elevation replaces the z stored in the vertices, so both ends lie at the same
  // height.
  return { start: { ...ends.start.position, z }, end: { ...ends.end.position, z } }
}

/** The line through the middle of the body, which is the reference line only for a centred wall. */
export function wallBodyAxis(wall: Wall, building: Building, levels: Levels): Line3 | undefined {
  const line = wallCenterline(wall, building, levels)
  return line && (offsetLine(wall, line, 0) ?? line)
}

/**
 * Undefined when the line has no direction in plan, as when both ends coincide.
 */
export function wallFaceLines(wall: Wall, line: Line3): FaceCorners | undefined {
  const left = offsetLine(wall, line, 0.5)
  const right = offsetLine(wall, line, -0.5)
  if (!left || !right) return undefined
  return { start: { left: left.start, right: right.start }, end: { left: left.end, right: right.end } }
}

function offsetLine(wall: Wall, line: Line3, thicknessesLeftOfBody: number): Line3 | undefined {
  const direction = direction2d(line.start, line.end)
  if (!direction) return undefined
  const normal = leftNormal(direction)
  // Positive is to the left. For a 200 mm wall aligned left, the left face gets (0.5 + 0.5) * 200
  // / 1000 = 0.2 m and the right face (0.5 - 0.5) = 0, so the right face lies on the reference
  // line.
  const offsetM = ((BODY_SHIFT[wall.alignment] + thicknessesLeftOfBody) * wall.thicknessMm) / 1000
  return { start: movedInPlan(line.start, normal, offsetM), end: movedInPlan(line.end, normal, offsetM) }
}
