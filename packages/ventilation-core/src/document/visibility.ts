import type { Point3 } from '../point.ts'
import { byId, segmentEnds } from './lookup.ts'
import { findSystem } from './systems.ts'
import type { DuctSegment, InlineComponent, NetworkNode, ProjectFile, Underlay } from './types.ts'

/** The stretch of a duct that is shown, with where its ends lie along the whole duct. */
export interface SegmentSpan {
  start: Point3
  end: Point3
  startRatio: number
  endRatio: number
}

function isSystemVisible(project: ProjectFile, systemId: string | undefined): boolean {
  return findSystem(project, systemId)?.objectsVisible !== false
}

export function isNodeVisible(project: ProjectFile, node: NetworkNode): boolean {
  return isSystemVisible(project, node.systemId)
}

export function visibleSegmentSpan(project: ProjectFile, segment: DuctSegment): SegmentSpan | undefined {
  const ends = isSystemVisible(project, segment.systemId) ? segmentEnds(project, segment) : undefined
  return ends && { ...ends, startRatio: 0, endRatio: 1 }
}

export function isComponentVisible(project: ProjectFile, component: InlineComponent): boolean {
  return isSystemVisible(project, component.systemId) && byId(project.segments).has(component.segmentId)
}

/** Underlays belong to no system, so nothing hides them. */
export function isUnderlayVisible(_project: ProjectFile, _underlay: Underlay): boolean {
  return true
}
