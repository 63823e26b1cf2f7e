import {
  clipSegmentToSectionPlanes,
  type DuctSegment,
  type InlineComponent,
  isComponentVisible,
  isNodeVisible,
  isWithinSectionPlanes,
  type Line3,
  type NetworkNode,
  type Point3,
  type ProjectFile,
  type SectionPlanes,
  visibleSegmentSpan,
} from '@marlox/ventilation-core'

/** The stretch of a duct that the section planes leave. */
export interface ShownDuct {
  segment: DuctSegment
  start: Point3
  end: Point3
  uncut: Line3
}

export interface ShownNetwork {
  ducts: ShownDuct[]
  nodes: NetworkNode[]
  components: InlineComponent[]
}

/** Of a network, what is named. */
export function partOf({ ducts, nodes, components }: ShownNetwork, ids: ReadonlySet<string>): ShownNetwork {
  return {
    ducts: ducts.filter(({ segment }) => ids.has(segment.id)),
    nodes: nodes.filter(({ id }) => ids.has(id)),
    components: components.filter(({ id }) => ids.has(id)),
  }
}

/** What can be seen of the network between the section planes: of one system, or of all that are not hidden. */
export function shownNetwork(project: ProjectFile, planes?: SectionPlanes, systemId?: string): ShownNetwork {
  const belongs = (object: { systemId: string }) => systemId === undefined || object.systemId === systemId
  const ducts: ShownDuct[] = []
  for (const segment of project.segments) {
    const span = belongs(segment) && visibleSegmentSpan(project, segment)
    const rest = span && (planes ? clipSegmentToSectionPlanes(span.start, span.end, planes) : span)
    if (rest) ducts.push({ segment, start: rest.start, end: rest.end, uncut: span })
  }
  return {
    ducts,
    nodes: project.nodes.filter(
      node => belongs(node) && isNodeVisible(project, node) && isWithinSectionPlanes(node.position, planes),
    ),
    components: project.inlineComponents.filter(
      component =>
        belongs(component) &&
        isComponentVisible(project, component) &&
        isWithinSectionPlanes(component.position, planes),
    ),
  }
}
