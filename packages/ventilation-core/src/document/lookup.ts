import type { Point3 } from '../point.ts'
import type { CalculationScenario, DuctSegment, InlineComponent, NetworkNode, ProjectFile } from './types.ts'

/**
 * Remembers what is derived from an immutable value for as long as that value lives. An edit keeps the lists
 * that it does not touch, and so keeps their indexes too.
 */
export function remembered<Source extends object, Derived>(
  derive: (source: Source) => Derived,
): (source: Source) => Derived {
  const known = new WeakMap<Source, Derived>()
  return source => {
    if (!known.has(source)) known.set(source, derive(source))
    return known.get(source)!
  }
}

const indexById = remembered((records: readonly { id: string }[]) => {
  const index = new Map<string, { id: string }>()
  for (const record of records) index.set(record.id, record)
  return index
})

const NO_RECORDS: readonly never[] = []

/** The records of a list of the document by their ids: `byId(project.nodes).get(id)`. Not for a draft. */
export function byId<T extends { id: string }>(records: readonly T[] = NO_RECORDS): ReadonlyMap<string, T> {
  return indexById(records) as Map<string, T>
}

/** The ducts that meet at each node, in list order. A duct from a node to itself stands there twice. */
export const segmentsByNode = remembered(
  (segments: readonly DuctSegment[]): ReadonlyMap<string, readonly DuctSegment[]> => {
    const index = new Map<string, DuctSegment[]>()
    for (const segment of segments) {
      for (const nodeId of [segment.startNodeId, segment.endNodeId]) {
        const meeting = index.get(nodeId)
        if (meeting) meeting.push(segment)
        else index.set(nodeId, [segment])
      }
    }
    return index
  },
)

/** For each node with ducts the number of its network: nodes that ducts join have the same. */
export const networkNumberByNode = remembered(
  (segments: readonly DuctSegment[]): ReadonlyMap<string, number> => {
    const numbers = new Map<string, number>()
    for (const firstId of segmentsByNode(segments).keys()) {
      if (numbers.has(firstId)) continue
      const number = numbers.size
      const reached = [firstId]
      for (let nodeId = reached.pop(); nodeId !== undefined; nodeId = reached.pop()) {
        if (numbers.has(nodeId)) continue
        numbers.set(nodeId, number)
        for (const segment of segmentsByNode(segments).get(nodeId) ?? [])
          reached.push(otherNodeId(segment, nodeId))
      }
    }
    return numbers
  },
)

export const componentsBySegment = remembered(
  (components: readonly InlineComponent[]): ReadonlyMap<string, readonly InlineComponent[]> =>
    Map.groupBy(components, component => component.segmentId),
)

export function otherNodeId(segment: DuctSegment, nodeId: string): string {
  return segment.startNodeId === nodeId ? segment.endNodeId : segment.startNodeId
}

/** The node where a duct starts, or the duct that an inline component sits in. A node stands for itself. */
export function startNodeOf(
  { nodes, segments, inlineComponents }: ProjectFile,
  objectId: string,
): NetworkNode | undefined {
  const ductId = byId(inlineComponents).get(objectId)?.segmentId ?? objectId
  return byId(nodes).get(byId(segments).get(ductId)?.startNodeId ?? ductId)
}

/** Where a duct starts and ends; nothing when one of its nodes is missing. */
export function segmentEnds(
  { nodes }: Pick<ProjectFile, 'nodes'>,
  segment: DuctSegment,
): { start: Point3; end: Point3 } | undefined {
  const index = byId(nodes)
  const start = index.get(segment.startNodeId)?.position
  const end = index.get(segment.endNodeId)?.position
  return start && end && { start, end }
}

export function isTerminal(node: NetworkNode): boolean {
  return node.kind === 'supply' || node.kind === 'exhaust'
}

/** The end of a duct that leads no farther: what a terminal or a source can take. */
export function isFreeEnd({ segments }: Pick<ProjectFile, 'segments'>, { id, kind }: NetworkNode): boolean {
  return kind === 'junction' && (segmentsByNode(segments).get(id)?.length ?? 0) < 2
}

/** The scenario that is calculated and edited. Every loaded document has one. */
export function activeScenario({ scenarios, activeScenarioId }: ProjectFile): CalculationScenario {
  const scenario = scenarios.find(({ id }) => id === activeScenarioId) ?? scenarios[0]
  if (!scenario) throw new Error('В проекте нет расчётного сценария')
  return scenario
}
