import { type Point3, pointAtRatio } from '../../point.ts'
import {
  direction2d,
  distanceAlong,
  type Line3,
  leftNormal,
  PLAN_TOLERANCE_M,
  type PlanVector,
  ratioAlong,
} from '../plan-vectors.ts'
import type { Building, Wall } from '../types.ts'
import { intersectPlanSegments, isAtEnd, isAtStart, isBetweenEnds, RATIO_TOLERANCE } from './crossing.ts'
import { splitWallAtVertex } from './split-wall.ts'
import { findOrAddVertex, indexVertices, type VertexIndex, workingCopy } from './vertex-grid.ts'

type WallTemplate = Pick<Wall, 'baseLevelId' | 'topLevelId' | 'thicknessMm' | 'alignment'>

export interface WallRun {
  building: Building
  /** In the order of the stroke. */
  createdWallIds: string[]
  /** The stroke ends on walls that were there. */
  connected: boolean
  /** How much of the stroke those walls already cover. */
  overlap: 'none' | 'partial' | 'full'
}

/** A stroke under way, with the copy of the building that it changes. Positions on it run from 0 to 1. */
interface Stroke extends Line3 {
  direction: PlanVector
  template: WallTemplate
  building: Building
  vertices: VertexIndex
  wallIndexById: Map<string, number>
}

interface Breakpoint {
  t: number
  vertexId?: string
}

/** The stretch of the stroke that a collinear wall covers. */
interface Cover {
  wall: Wall
  line: Line3
  from: number
  to: number
}

/** Turns one stroke into walls: it skips what walls already cover, and cuts and joins the walls it crosses. */
export function addWallRun(
  source: Building | undefined,
  startVertexId: string,
  endPoint: Point3,
  template: WallTemplate,
): WallRun {
  const building = workingCopy(source)
  const vertices = indexVertices(building.vertices)
  const start = vertices.byId.get(startVertexId)?.position
  const direction = start && direction2d(start, endPoint)
  if (!start || !direction) return { building, createdWallIds: [], connected: false, overlap: 'none' }

  const wallIndexById = new Map(building.walls.map((wall, position) => [wall.id, position]))
  const end = { ...endPoint, z: start.z }
  const stroke: Stroke = { start, end, direction, template, building, vertices, wallIndexById }
  const { breakpoints, covers, connected } = meetWalls(stroke)

  const covered = coveredLength(covers)
  const overlap = isAtEnd(covered) ? 'full' : isAtStart(covered) ? 'none' : 'partial'
  if (overlap === 'partial') for (const cover of covers) separateCover(stroke, cover)

  const stops = mergeBreakpoints([{ t: 0, vertexId: startVertexId }, { t: 1 }, ...breakpoints])
  return { building, createdWallIds: appendWalls(stroke, stops, covers), connected, overlap }
}

/** Goes once over the walls of the level, and cuts those that the stroke crosses. */
function meetWalls(stroke: Stroke): { breakpoints: Breakpoint[]; covers: Cover[]; connected: boolean } {
  const { building, vertices, template } = stroke
  const breakpoints: Breakpoint[] = []
  const covers: Cover[] = []
  let connected = false
  for (const wall of wallsOfLevel(stroke)) {
    const start = vertices.byId.get(wall.startVertexId)?.position
    const end = vertices.byId.get(wall.endVertexId)?.position
    if (!start || !end) continue

    if (liesOnStrokeLine(stroke, start) && liesOnStrokeLine(stroke, end)) {
      const ends = [ratioAlong(stroke, start), ratioAlong(stroke, end)]
      const from = Math.max(0, Math.min(...ends))
      const to = Math.min(1, Math.max(...ends))
      if (to - from <= RATIO_TOLERANCE) continue
      covers.push({ wall, line: { start, end }, from, to })
      breakpoints.push({ t: from }, { t: to })
      connected ||= isAtEnd(to)
      continue
    }

    const crossing = intersectPlanSegments(stroke.start, stroke.end, start, end)
    if (!crossing) continue
    const vertexId = findOrAddVertex(building, crossing.point, template.baseLevelId, vertices)
    if (isBetweenEnds(crossing.u)) split(stroke, wall, vertexId)
    if (isBetweenEnds(crossing.t)) breakpoints.push({ t: crossing.t, vertexId })
    connected ||= isAtEnd(crossing.t)
  }
  return { breakpoints, covers, connected }
}

function mergeBreakpoints(breakpoints: Breakpoint[]): Breakpoint[] {
  const kept: Breakpoint[] = []
  for (const breakpoint of breakpoints.toSorted((a, b) => a.t - b.t)) {
    const previous = kept.at(-1)
    if (previous && breakpoint.t - previous.t <= RATIO_TOLERANCE) previous.vertexId ??= breakpoint.vertexId
    else kept.push({ ...breakpoint })
  }
  return kept
}

function coveredLength(covers: Cover[]): number {
  let length = 0
  let reached = 0
  for (const { from, to } of covers.toSorted((a, b) => a.from - b.from)) {
    length += Math.max(0, to - Math.max(from, reached))
    reached = Math.max(reached, to)
  }
  return length
}

/** Makes the stretch that a wall shares with the stroke a wall of its own. */
function separateCover(stroke: Stroke, { wall, line, from, to }: Cover): void {
  const cuts = [from, to]
    .map(t => ({
      vertexId: vertexAt(stroke, t),
      u: ratioAlong(line, pointAtRatio(stroke.start, stroke.end, t)),
    }))
    .filter(cut => isBetweenEnds(cut.u))
    .sort((a, b) => a.u - b.u)
  let rest = wall
  for (const { vertexId } of cuts) rest = split(stroke, rest, vertexId) ?? rest
}

function appendWalls(stroke: Stroke, stops: Breakpoint[], covers: Cover[]): string[] {
  const joined = new Set(wallsOfLevel(stroke).map(wall => pairKey(wall.startVertexId, wall.endVertexId)))
  const createdWallIds: string[] = []
  for (const [position, to] of stops.slice(1).entries()) {
    const from = stops[position]!
    const middle = (from.t + to.t) / 2
    if (
      covers.some(cover => middle >= cover.from - RATIO_TOLERANCE && middle <= cover.to + RATIO_TOLERANCE)
    ) {
      continue
    }
    const startVertexId = from.vertexId ?? vertexAt(stroke, from.t)
    const endVertexId = to.vertexId ?? vertexAt(stroke, to.t)
    const pair = pairKey(startVertexId, endVertexId)
    if (startVertexId === endVertexId || joined.has(pair)) continue
    joined.add(pair)

    const id = crypto.randomUUID()
    stroke.building.walls.push({ id, kind: 'exterior', startVertexId, endVertexId, ...stroke.template })
    createdWallIds.push(id)
  }
  return createdWallIds
}

function wallsOfLevel({ building, template }: Stroke): Wall[] {
  return building.walls.filter(wall => wall.baseLevelId === template.baseLevelId)
}

function liesOnStrokeLine({ start, direction }: Stroke, point: Point3): boolean {
  return Math.abs(distanceAlong(start, leftNormal(direction), point)) <= PLAN_TOLERANCE_M
}

function vertexAt({ start, end, building, template, vertices }: Stroke, t: number): string {
  return findOrAddVertex(building, pointAtRatio(start, end, t), template.baseLevelId, vertices)
}

function split(stroke: Stroke, wall: Wall, vertexId: string): Wall | undefined {
  return splitWallAtVertex(stroke.building, wall, vertexId, stroke.wallIndexById, stroke.vertices.byId)
}

function pairKey(firstId: string, secondId: string): string {
  return firstId < secondId ? `${firstId} ${secondId}` : `${secondId} ${firstId}`
}
