import { planCross, planDifference, planDistance } from '../../building/plan-vectors.ts'
import { distance3d, type Point3, pointAtRatio } from '../../point.ts'
import { DEFAULT_DUCT } from '../default-project.ts'
import { byId, segmentEnds } from '../lookup.ts'
import { replaceSome } from '../sharing.ts'
import type { DuctSegment, NetworkNode, ProjectFile } from '../types.ts'

const TOLERANCE = 1e-5

export interface Crossing {
  point: Point3
  /** Where it lies along the new duct, 0 to 1. */
  t: number
  /** Where it lies along the existing duct. */
  u: number
}

interface Split {
  ratio: number
  firstId: string
  secondId: string
}

export function nodeAt(
  nodes: readonly NetworkNode[],
  systemId: string,
  point: Point3,
): NetworkNode | undefined {
  return nodes.find(node => node.systemId === systemId && distance3d(node.position, point) < TOLERANCE)
}

export function createJunction(systemId: string, position: Point3): NetworkNode {
  return { id: crypto.randomUUID(), systemId, position, kind: 'junction' }
}

/** Where a new duct a–b crosses an existing duct c–d. Only level ducts at one height cross. */
function segmentCrossing(a: Point3, b: Point3, c: Point3, d: Point3): Crossing | undefined {
  if (Math.max(Math.abs(a.z - b.z), Math.abs(c.z - d.z), Math.abs(a.z - c.z)) > TOLERANCE) return undefined
  const denominator = (b.x - a.x) * (d.y - c.y) - (b.y - a.y) * (d.x - c.x)
  if (Math.abs(denominator) < TOLERANCE) return undefined
  const t = ((c.x - a.x) * (d.y - c.y) - (c.y - a.y) * (d.x - c.x)) / denominator
  const u = ((c.x - a.x) * (b.y - a.y) - (c.y - a.y) * (b.x - a.x)) / denominator
  if (Math.min(t, u) < -TOLERANCE || Math.max(t, u) > 1 + TOLERANCE) return undefined
  return { point: { ...pointAtRatio(a, b, t), z: a.z }, t, u }
}

/**
 * The document with a new duct between two nodes, joined to every duct of its system that it crosses. The end
 * node may be a new one.
 */
export function splitSegmentsAtCrossings(
  project: ProjectFile,
  start: NetworkNode,
  end: NetworkNode,
): ProjectFile {
  const { systemId } = start
  const junctions: NetworkNode[] = []
  const segments: DuctSegment[] = []
  const splits = new Map<string, Split>()
  const stops = [
    { t: 0, nodeId: start.id },
    { t: 1, nodeId: end.id },
  ]

  const nodesOnTheWay = nodesAlong(project.nodes, start.position, end.position)

  function nodeIdAt({ point, t }: Crossing): string {
    if (!isInner(t)) return t < 0.5 ? start.id : end.id
    const existing = nodeAt(nodesOnTheWay, systemId, point) ?? nodeAt(junctions, systemId, point)
    if (existing) return existing.id
    junctions.push(createJunction(systemId, point))
    return junctions.at(-1)!.id
  }

  for (const segment of project.segments) {
    const ends = segment.systemId === systemId ? segmentEnds(project, segment) : undefined
    const crossing = ends && segmentCrossing(start.position, end.position, ends.start, ends.end)
    if (!crossing) {
      segments.push(segment)
      continue
    }
    const nodeId = nodeIdAt(crossing)
    if (isInner(crossing.t)) stops.push({ t: crossing.t, nodeId })
    if (isInner(crossing.u) && nodeId !== segment.startNodeId && nodeId !== segment.endNodeId) {
      const split = { ratio: crossing.u, firstId: crypto.randomUUID(), secondId: crypto.randomUUID() }
      splits.set(segment.id, split)
      segments.push(
        { ...segment, id: split.firstId, endNodeId: nodeId },
        { ...segment, id: split.secondId, startNodeId: nodeId },
      )
    } else segments.push(segment)
  }

  let startNodeId = start.id
  for (const { nodeId: endNodeId } of stops.sort((a, b) => a.t - b.t)) {
    if (endNodeId === startNodeId) continue
    segments.push({ id: crypto.randomUUID(), systemId, startNodeId, endNodeId, ...DEFAULT_DUCT })
    startNodeId = endNodeId
  }

  const added = [...(byId(project.nodes).has(end.id) ? [] : [end]), ...junctions]
  return {
    ...project,
    nodes: added.length > 0 ? project.nodes.concat(added) : project.nodes,
    segments,
    inlineComponents: replaceSome(project.inlineComponents, component => ontoHalf(component, splits)),
    fanSlots: replaceSome(project.fanSlots, slot => ontoHalf(slot, splits)),
  }
}

/** The nodes in the upright plane of a duct: the few among which its crossings need be sought. */
function nodesAlong(nodes: readonly NetworkNode[], a: Point3, b: Point3): NetworkNode[] {
  const along = planDifference(b, a)
  const slack = TOLERANCE * planDistance(a, b)
  return nodes.filter(({ position }) => Math.abs(planCross(along, planDifference(position, a))) < slack)
}

function isInner(ratio: number): boolean {
  return ratio > TOLERANCE && ratio < 1 - TOLERANCE
}

/** What sat on a duct that was split stays where it is, on the half that it lies on. */
function ontoHalf<T extends { segmentId: string; positionRatio: number }>(
  record: T,
  splits: Map<string, Split>,
): T {
  const split = splits.get(record.segmentId)
  if (!split) return record
  const { ratio, firstId, secondId } = split
  return record.positionRatio <= ratio
    ? { ...record, segmentId: firstId, positionRatio: record.positionRatio / ratio }
    : { ...record, segmentId: secondId, positionRatio: (record.positionRatio - ratio) / (1 - ratio) }
}
