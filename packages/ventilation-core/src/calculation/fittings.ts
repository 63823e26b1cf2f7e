import { byId, otherNodeId, segmentsByNode } from '../document/lookup.ts'
import type { DuctSegment, NetworkNode } from '../document/types.ts'
import { clamp, toDegrees } from '../numbers.ts'
import { dot3d, type Point3, subtractPoints } from '../point.ts'
import { formatSectionLabel } from './sections.ts'
import type { Fitting } from './types.ts'

const CUSTOM_WARNING = 'Узел с числом подключений больше четырёх требует заказной детали.'
/** The arc cosine is this far off for ducts that are exactly in line but not along an axis. */
const ROUNDING_DEG = 1e-5

type Shape = Pick<Fitting, 'kind' | 'angleDeg' | 'warning'>

/** At most one fitting for each node. The ducts are read with the sections that they carry. */
export function detectFittings(
  nodes: readonly NetworkNode[],
  segments: readonly DuctSegment[],
  microAngleDeg: number,
): Fitting[] {
  const nodeById = byId(nodes)
  const meeting = segmentsByNode(segments)
  const fittings: Fitting[] = []
  for (const { id: nodeId, systemId, position } of nodes) {
    const ducts = meeting.get(nodeId) ?? []
    const directions = ducts.map(duct =>
      subtractPoints(nodeById.get(otherNodeId(duct, nodeId))?.position ?? position, position),
    )
    const shape = shapeOf(ducts, directions, microAngleDeg)
    if (!shape) continue
    const { kind, ...details } = shape
    const connectedSegmentIds = ducts.map(duct => duct.id)
    fittings.push({ id: `fitting-${nodeId}`, nodeId, systemId, kind, connectedSegmentIds, ...details })
  }
  return fittings
}

function shapeOf(
  ducts: readonly DuctSegment[],
  directions: Point3[],
  microAngleDeg: number,
): Shape | undefined {
  if (ducts.length < 2) return undefined
  if (ducts.length > 4) return { kind: 'custom', warning: CUSTOM_WARNING }
  if (ducts.length === 4) return { kind: 'cross' }

  const bendDeg = (first: number, second: number) =>
    180 - angleBetweenDeg(directions[first]!, directions[second]!)
  const isStraight = (first: number, second: number) => bendDeg(first, second) <= microAngleDeg + ROUNDING_DEG
  if (ducts.length === 3)
    return { kind: isStraight(0, 1) || isStraight(0, 2) || isStraight(1, 2) ? 'tee' : 'wye' }
  if (!isStraight(0, 1)) return { kind: 'elbow', angleDeg: bendDeg(0, 1) }
  const [before, after] = ducts.map(duct => formatSectionLabel(duct.section))
  return before === after ? undefined : { kind: 'transition' }
}

function angleBetweenDeg(a: Point3, b: Point3): number {
  const lengths = Math.max(Math.sqrt(dot3d(a, a) * dot3d(b, b)), 1e-9)
  return toDegrees(Math.acos(clamp(dot3d(a, b) / lengths, -1, 1)))
}
