import type { ProjectFile } from '@marlox/ventilation-core'

/** All that travels or stretches when these objects move, and so cannot be snapped to. */
export function expandMovedIds({ segments, building }: ProjectFile, ids: readonly string[]): Set<string> {
  const links = [
    ...segments.map(({ id, startNodeId, endNodeId }) => ({ id, ends: [startNodeId, endNodeId] })),
    ...(building?.walls ?? []).map(({ id, startVertexId, endVertexId }) => ({
      id,
      ends: [startVertexId, endVertexId],
    })),
  ]
  const moved = new Set(ids)
  for (const { id, ends } of links) if (moved.has(id)) for (const end of ends) moved.add(end)
  const stretched = links.filter(({ ends }) => ends.some(end => moved.has(end)))
  return new Set([...moved, ...stretched.map(({ id }) => id)])
}
