import { segmentEnds } from '../document/lookup.ts'
import type { DuctSegment, ProjectFile } from '../document/types.ts'
import { distance3d, type Point3, pointAtRatio } from '../point.ts'
import { resultsBySegment } from './duct-measures.ts'
import { sectionSizeMm } from './sections.ts'
import type { Clash } from './types.ts'

/** Farther than this from the model a point can only come of damaged coordinates. */
const FARTHEST_CLASH_M = 1e9
/** Boxes that only touch may overlap by this much through rounding. */
const TOUCH_M = 1e-9

interface SegmentBox {
  min: Point3
  max: Point3
  objectId: string
  connectedNodeIds: [string, string]
}

/** The upright box around a duct at its calculated size, with its insulation and the mounting clearance. */
export function segmentBoundingBox(project: ProjectFile, segment: DuctSegment): SegmentBox | undefined {
  const ends = segmentEnds(project, segment)
  if (!ends) return undefined
  const calculated = project.result && resultsBySegment(project.result.segmentResults).get(segment.id)
  const halfSizeMm = Math.max(...sectionSizeMm(calculated?.selectedSection ?? segment.section)) / 2
  const marginM = (halfSizeMm + segment.insulationMm + project.settings.mountingClearanceMm) / 1000
  return {
    min: perAxis(ends.start, ends.end, (a, b) => Math.min(a, b) - marginM),
    max: perAxis(ends.start, ends.end, (a, b) => Math.max(a, b) + marginM),
    objectId: segment.id,
    connectedNodeIds: [segment.startNodeId, segment.endNodeId],
  }
}

/** The pairs of ducts, of any systems, whose boxes overlap and that share no node. A sweep along x. */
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
  if (!(Math.min(x, y, z) > TOUCH_M)) return undefined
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
