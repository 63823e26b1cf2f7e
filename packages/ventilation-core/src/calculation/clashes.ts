import { segmentEnds } from '../document/lookup.ts'
import type { DuctSegment, ProjectFile } from '../document/types.ts'
import { crossProduct, distance3d, dot3d, type Point3, pointAtRatio, subtractPoints } from '../point.ts'
import { resultsBySegment } from './duct-measures.ts'
import { sectionSizeMm } from './sections.ts'
import type { Clash } from './types.ts'

/** Farther than this from the model a point can only come of damaged coordinates. */
const FARTHEST_CLASH_M = 1e9
/** Boxes that only touch may overlap by this much through rounding. */
const TOUCH_M = 1e-9

/** An upright box that holds the duct with its insulation and the mounting clearance. */
interface SegmentBox {
  min: Point3
  max: Point3
  start: Point3
  end: Point3
  /** From the axis of the duct to where its clearance ends. */
  marginM: number
  objectId: string
  connectedNodeIds: [string, string]
}

/** At its calculated size. */
export function segmentBoundingBox(project: ProjectFile, segment: DuctSegment): SegmentBox | undefined {
  const ends = segmentEnds(project, segment)
  if (!ends) return undefined
  const { start, end } = ends
  const calculated = project.result && resultsBySegment(project.result.segmentResults).get(segment.id)
  const halfSizeMm = Math.max(...sectionSizeMm(calculated?.selectedSection ?? segment.section)) / 2
  const marginM = (halfSizeMm + segment.insulationMm + project.settings.mountingClearanceMm) / 1000
  const isSlanting = Number(start.x !== end.x) + Number(start.y !== end.y) + Number(start.z !== end.z) > 1
  // The corners of a slanting duct may point along any axis.
  const reachM = isSlanting ? marginM * Math.sqrt(3) : marginM
  return {
    min: perAxis(start, end, (a, b) => Math.min(a, b) - reachM),
    max: perAxis(start, end, (a, b) => Math.max(a, b) + reachM),
    start,
    end,
    marginM,
    objectId: segment.id,
    connectedNodeIds: [segment.startNodeId, segment.endNodeId],
  }
}

/**
 * The pairs of ducts, of any systems, that overlap with their clearances and share no node. A sweep along x finds those
 * whose upright boxes overlap; slanting ducts may still pass one another within them.
 */
export function detectClashes(project: ProjectFile): Clash[] {
  const boxes = project.segments
    .flatMap(segment => segmentBoundingBox(project, segment) ?? [])
    .sort((a, b) => a.min.x - b.min.x)

  // The storeys of a building stand over one another, so the sweep still meets many boxes for each duct.
  const minX = Float64Array.from(boxes, box => box.min.x)
  const minY = Float64Array.from(boxes, box => box.min.y)
  const maxY = Float64Array.from(boxes, box => box.max.y)
  const clashes: Clash[] = []
  boxes.forEach((box, index) => {
    const { x: right, y: far } = box.max
    const near = box.min.y
    for (let later = index + 1; later < boxes.length && minX[later]! <= right; later++) {
      if (minY[later]! >= far || maxY[later]! <= near) continue
      const other = boxes[later]!
      if (other.min.z >= box.max.z || other.max.z <= box.min.z) continue
      const clash = clashBetween(box, other)
      if (clash) clashes.push(clash)
    }
  })
  const origin = project.nodes[0]?.position ?? { x: 0, y: 0, z: 0 }
  return clashes.filter(clash => distance3d(origin, clash.point) < FARTHEST_CLASH_M)
}

function clashBetween(first: SegmentBox, second: SegmentBox): Clash | undefined {
  if (first.connectedNodeIds.some(nodeId => second.connectedNodeIds.includes(nodeId))) return undefined
  const min = perAxis(first.min, second.min, Math.max)
  const max = perAxis(first.max, second.max, Math.min)
  const { x, y, z } = perAxis(max, min, (high, low) => high - low)
  if (!(Math.min(x, y, z) > TOUCH_M) || !solidsOverlap(first, second)) return undefined
  return {
    id: `clash-${first.objectId}-${second.objectId}`,
    firstObjectId: first.objectId,
    secondObjectId: second.objectId,
    point: pointAtRatio(min, max, 0.5),
    overlapVolumeM3: x * y * z,
    status: 'open',
  }
}

function perAxis(a: Point3, b: Point3, combine: (a: number, b: number) => number): Point3 {
  return { x: combine(a.x, b.x), y: combine(a.y, b.y), z: combine(a.z, b.z) }
}

/** Whether no plane parts the boxes that lie along two ducts (the separating axis test). */
function solidsOverlap(first: SegmentBox, second: SegmentBox): boolean {
  const between = subtractPoints(middleOf(second), middleOf(first))
  const [ownEdges, otherEdges] = [halfEdges(first), halfEdges(second)]
  const edges = [...ownEdges, ...otherEdges]
  const normals = ownEdges.flatMap(own => otherEdges.map(other => crossProduct(own, other)))
  return [...edges, ...normals].every(axis => {
    const lengthM = Math.sqrt(dot3d(axis, axis))
    const reach = edges.reduce((sum, edge) => sum + Math.abs(dot3d(edge, axis)), 0)
    // Parallel edges have no normal.
    return lengthM < TOUCH_M || reach - Math.abs(dot3d(between, axis)) > TOUCH_M * lengthM
  })
}

function middleOf({ start, end }: SegmentBox): Point3 {
  return pointAtRatio(start, end, 0.5)
}

/** From the middle of the box to three of its faces: along the duct, level across it, and square to both. */
function halfEdges({ start, end, marginM }: SegmentBox): Point3[] {
  const span = subtractPoints(end, start)
  const isUpright = span.x === 0 && span.y === 0
  const along = isUpright ? { x: 0, y: 0, z: 1 } : withLength(span, 1)
  const across = isUpright ? { x: 1, y: 0, z: 0 } : withLength({ x: -span.y, y: span.x, z: 0 }, 1)
  return [
    withLength(along, distance3d(start, end) / 2 + marginM),
    withLength(across, marginM),
    withLength(crossProduct(along, across), marginM),
  ]
}

function withLength(vector: Point3, lengthM: number): Point3 {
  const presentM = Math.sqrt(dot3d(vector, vector))
  return perAxis(vector, vector, value => (value * lengthM) / presentM)
}
