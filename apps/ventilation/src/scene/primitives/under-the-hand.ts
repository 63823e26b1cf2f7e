import {
  byId,
  detectFittings,
  type Fitting,
  type ProjectFile,
  segmentsByNode,
} from '@marlox/ventilation-core'
import { drawParts, fittingsOf, type NetworkView } from './network-primitives.ts'
import type { ScenePrimitive } from './primitive.ts'

/**
 * Turns the drawables of the stored project, made without a hover, into those of the displayed one: the same
 * network with a hover, or with some nodes and components on the move. A pointer frame thus pays for what the hand
 * touches, not for the whole network.
 */
export function underTheHand(
  resting: ScenePrimitive[],
  stored: ProjectFile,
  displayed: ProjectFile,
  view: NetworkView,
): ScenePrimitive[] {
  if (displayed === stored && view.hoveredId === undefined) return resting
  const touched = <Item extends { id: string }>(items: Item[], before: Item[]) =>
    items.filter((item, index) => item !== before[index] || item.id === view.hoveredId)

  const movedIds = displayed.nodes.filter((node, index) => node !== stored.nodes[index]).map(({ id }) => id)
  const bentIds = withNeighbours(stored, view.volumeMode ? movedIds : [])
  const parts = {
    nodes: touched(displayed.nodes, stored.nodes),
    segments: [
      ...new Set([
        ...stored.segments.filter(({ id }) => id === view.hoveredId),
        ...ductsAt(stored, movedIds),
      ]),
    ],
    inlineComponents: touched(displayed.inlineComponents, stored.inlineComponents),
    fittings: fittingsAt(displayed, bentIds),
    clashes: [],
  }
  const fresh = new Map(drawParts(displayed, view, parts).map(primitive => [primitive.id, primitive]))
  const oldFittings = bentIds.size > 0 ? fittingsOf(stored).filter(({ nodeId }) => bentIds.has(nodeId)) : []
  const outdatedIds = new Set<string | undefined>(
    [...parts.nodes, ...parts.segments, ...parts.inlineComponents, ...oldFittings].map(({ id }) => id),
  )

  // Each keeps its place in the list, which is what the scene compares by.
  const primitives: ScenePrimitive[] = []
  for (const primitive of resting) {
    const current = outdatedIds.has(primitive.objectId) ? fresh.get(primitive.id) : primitive
    if (current) primitives.push(current)
    if (current !== primitive) fresh.delete(primitive.id)
  }
  return primitives.concat([...fresh.values()])
}

function ductsAt({ segments }: ProjectFile, nodeIds: Iterable<string>) {
  return [...nodeIds].flatMap(id => segmentsByNode(segments).get(id) ?? [])
}

function withNeighbours(project: ProjectFile, nodeIds: Iterable<string>): Set<string> {
  return new Set(ductsAt(project, nodeIds).flatMap(({ startNodeId, endNodeId }) => [startNodeId, endNodeId]))
}

function fittingsAt(project: ProjectFile, nodeIds: Set<string>): Fitting[] {
  const around = [...withNeighbours(project, nodeIds)].flatMap(id => byId(project.nodes).get(id) ?? [])
  return detectFittings(around, project.segments, project.settings.microAngleDeg).filter(({ nodeId }) =>
    nodeIds.has(nodeId),
  )
}
