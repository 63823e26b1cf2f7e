import { findLevel, levelLeft, levelNamedAt } from '../levels.ts'
import { otherNodeId, segmentsByNode } from '../lookup.ts'
import type { NetworkNode, ProjectFile } from '../types.ts'

/** Where ducts of several storeys meet, one belongs to what it joins at its height, else to the storey below. */
const WAYS = [
  { leastRiseM: 0, mostRiseM: 0 },
  { leastRiseM: 0, mostRiseM: Number.POSITIVE_INFINITY },
  { leastRiseM: Number.NEGATIVE_INFINITY, mostRiseM: Number.POSITIVE_INFINITY },
]

/**
 * Older files say in `levelId` at which level a node last lay before it was moved, and nothing of the ducts that lead on
 * from there.
 */
export function nameStoreys(project: ProjectFile): ProjectFile {
  const stored: (NetworkNode & { levelId?: string })[] = project.nodes
  if (!stored.some(({ levelId }) => levelId)) return project
  const nodes = new Map<string, NetworkNode>()
  /** Those whose storey is known. What has passed a level belongs to that one without naming it. */
  const settled = new Set<string>()
  for (const { levelId, ...node } of stored) {
    const { id, position } = node
    const left = findLevel(project, levelId)
    const from = left && { position: { ...position, z: left.elevationM } }
    nodes.set(id, { ...node, ...(from && levelNamedAt(project, position.z, from)) })
    if (left || levelLeft(project, node)) settled.add(id)
  }
  for (const { leastRiseM, mostRiseM } of WAYS) {
    const known = [...nodes.values()].filter(({ id }) => settled.has(id))
    for (const from of known) {
      for (const duct of segmentsByNode(project.segments).get(from.id) ?? []) {
        const next = nodes.get(otherNodeId(duct, from.id))!
        const riseM = next.position.z - from.position.z
        if (settled.has(next.id) || riseM < leastRiseM || riseM > mostRiseM) continue
        const named = { ...next, ...levelNamedAt(project, next.position.z, from) }
        if (!named.storeyLevelId && riseM !== 0) continue
        settled.add(next.id)
        known.push(named)
        nodes.set(next.id, named)
      }
    }
  }
  return { ...project, nodes: [...nodes.values()] }
}
