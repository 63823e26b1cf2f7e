import { clamp } from '../../numbers.ts'
import type { Point3 } from '../../point.ts'
import {
  areParallel,
  type Line3,
  movedInPlan,
  type PlanVector,
  planCross,
  planDifference,
  planDot,
  reversed,
} from '../plan-vectors.ts'
import type { FaceCorners, Wall, WallEndpoint, WallSide } from '../types.ts'

/** A sharp joint's corners reach no farther than this many thicknesses from where they were. */
const MITRE_LIMIT = 4

export interface DrawnWall {
  wall: Wall
  centerline: Line3
  direction: PlanVector
  corners: FaceCorners
}

/** One end of a wall as seen from its vertex, looking along the wall; its corners are the unmitred ones. */
interface WallEnd extends Record<WallSide, Point3> {
  owner: DrawnWall
  endpoint: WallEndpoint
  vertexId: string
  outgoing: PlanVector
}

/** Moves the corners of the walls, in place, to where their faces meet those of their neighbours. */
export function mitreJoints(walls: readonly DrawnWall[]): void {
  for (const ends of Map.groupBy(walls.flatMap(endsOf), end => end.vertexId).values()) {
    if (ends.length < 2) continue
    ends.sort((a, b) => Math.atan2(a.outgoing.y, a.outgoing.x) - Math.atan2(b.outgoing.y, b.outgoing.x))
    for (const [position, end] of ends.entries()) {
      if (ends.some(other => continuesStraight(end, other))) continue
      const left = mitredCorner(end, 'left', ends[(position + 1) % ends.length]!)
      const right = mitredCorner(end, 'right', ends.at(position - 1)!)
      end.owner.corners[end.endpoint] =
        end.endpoint === 'start' ? { left, right } : { left: right, right: left }
    }
  }
}

function endsOf(owner: DrawnWall): WallEnd[] {
  const { wall, direction, corners } = owner
  return [
    { owner, endpoint: 'start', vertexId: wall.startVertexId, outgoing: direction, ...corners.start },
    {
      owner,
      endpoint: 'end',
      vertexId: wall.endVertexId,
      outgoing: reversed(direction),
      left: corners.end.right,
      right: corners.end.left,
    },
  ]
}

function continuesStraight(a: WallEnd, b: WallEnd): boolean {
  return areParallel(a.outgoing, b.outgoing) && planDot(a.outgoing, b.outgoing) < 0
}

function mitredCorner(end: WallEnd, side: WallSide, neighbour: WallEnd): Point3 {
  const corner = end[side]
  if (areParallel(end.outgoing, neighbour.outgoing)) return corner
  const facing = side === 'left' ? neighbour.right : neighbour.left
  const reachM =
    planCross(planDifference(facing, corner), neighbour.outgoing) /
    planCross(end.outgoing, neighbour.outgoing)
  const limitM = (MITRE_LIMIT * Math.max(end.owner.wall.thicknessMm, neighbour.owner.wall.thicknessMm)) / 1000
  return movedInPlan(corner, end.outgoing, clamp(reachM, -limitM, limitM))
}
