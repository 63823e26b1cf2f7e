import {
  type BuildingGeometry,
  filterByCategory,
  isUnderlayVisible,
  isWithinSectionPlanes,
  meshWithinSectionPlanes,
  type ProjectFile,
  type SectionPlanes,
  type SelectionGroup,
  wallPresentationOf,
} from '@marlox/ventilation-core'
import { ventilationDiscipline } from '../discipline.ts'
import type { UnderlayView } from '../scene/objects/underlay-layer.ts'
import { fittingsOf } from '../scene/primitives/network-primitives.ts'
import type { Highlights, ScenePrimitive } from '../scene/primitives/primitive.ts'
import { underTheHand } from '../scene/primitives/under-the-hand.ts'
import { wallPrimitives, wallSketchPrimitives } from '../scene/primitives/wall-primitives.ts'
import { shownNetwork } from '../scene/shown-network.ts'
import { keepLast } from './keep-last.ts'
import type { Viewport } from './viewport.ts'

/** Gives the function that brings the stage in step with the store. Each part of it runs only when its inputs change. */
export function sceneFollower(viewport: Viewport): () => void {
  const { stage } = viewport
  const setProjection = keepLast(stage.rig.setProjection.bind(stage.rig))
  const showGrid = keepLast(stage.showGridAt.bind(stage))
  const clip = keepLast(stage.clip.bind(stage))
  const showPrimitives = keepLast(stage.showPrimitives.bind(stage))
  const showUnderlays = keepLast(stage.showUnderlays.bind(stage))
  const groupMembers = keepLast(membersOfGroup)
  const highlights = keepLast(
    (selectedIds: string[], activeSelectionIds?: string[], hoveredId?: string): Highlights => ({
      selectedIds,
      activeSelectionIds,
      hoveredId,
    }),
  )
  const restingNetwork = keepLast(
    (
      project: ProjectFile,
      volumeMode: boolean,
      selectedIds: readonly string[],
      activeSelectionIds?: readonly string[],
    ) =>
      ventilationDiscipline.createScenePrimitives(project, { selectedIds, activeSelectionIds, volumeMode }),
  )
  const primitives = keepLast((project: ProjectFile, view: Highlights, volumeMode: boolean) => {
    const stored = viewport.state.project
    const resting = restingNetwork(stored, volumeMode, view.selectedIds, view.activeSelectionIds)
    const network = underTheHand(resting, stored, project, { ...view, volumeMode })
    return buildingPrimitives(project, viewport.geometry(), view).concat(network)
  })
  const underlays = keepLast(underlayViews)
  const putUppermost = keepLast(stage.putUppermost.bind(stage))
  const onTop = keepLast(uppermostIds)
  const pruneSelection = keepLast((project: ProjectFile, selectedIds: string[], planes?: SectionPlanes) => {
    const cuts = planes?.top.mode === 'clipped' || planes?.bottom.mode === 'clipped'
    if (!cuts || selectedIds.length === 0) return
    const visible = idsBetweenPlanes(project, viewport.geometry(), planes)
    if (!selectedIds.every(id => visible.has(id)))
      viewport.state.setSelection(selectedIds.filter(id => visible.has(id)))
  })

  return () => {
    const project = viewport.project()
    if (!viewport.fieldInUse) pruneSelection(project, viewport.state.selectedIds, viewport.clippingPlanes())
    const { selectedIds, activeSelectionGroup, propertyHighlightIds, volumeMode, viewProjection } =
      viewport.state
    const activeIds = propertyHighlightIds ?? groupMembers(project, selectedIds, activeSelectionGroup)
    const view = highlights(selectedIds, activeIds, viewport.hoveredId)
    setProjection(viewProjection)
    showGrid(viewport.levelElevationM())
    clip(viewport.clippingPlanes())
    showPrimitives(primitives(project, view, volumeMode))
    showUnderlays(underlays(project, view))
    putUppermost(onTop(viewport.state.project, viewport.sight().storey, selectedIds, volumeMode))
  }
}

/** What lies above the storey on which one works hides nothing of it, nor of what is selected. */
function uppermostIds(
  project: ProjectFile,
  storey: ReadonlySet<string> | undefined,
  selectedIds: readonly string[],
  volumeMode: boolean,
): ReadonlySet<string> | undefined {
  if (!storey) return undefined
  const fittings = volumeMode ? fittingsOf(project).filter(({ nodeId }) => storey.has(nodeId)) : []
  const clashIds = project.clashes.map(({ id }) => `clash:${id}`)
  return new Set([...storey, ...fittings.map(({ id }) => id), ...clashIds, ...selectedIds])
}

function membersOfGroup(project: ProjectFile, selectedIds: string[], group?: SelectionGroup) {
  return group && filterByCategory(project, selectedIds, group)
}

function buildingPrimitives(
  project: ProjectFile,
  geometry: BuildingGeometry,
  highlights: Highlights,
): ScenePrimitive[] {
  const readinessById = new Map(
    [...geometry.meshByWallId.keys(), ...geometry.openingMeshById.keys()].map(id => [
      id,
      ventilationDiscipline.buildingObjectReadiness?.(project, id) ?? 'not-applicable',
    ]),
  )
  const view = { ...highlights, readinessById }
  return wallPresentationOf(project.building) === 'sketch'
    ? wallSketchPrimitives(geometry, project.activeFloorId, view)
    : wallPrimitives(geometry, view)
}

function underlayViews(project: ProjectFile, { selectedIds, hoveredId }: Highlights): UnderlayView[] {
  return project.underlays.flatMap(underlay => {
    const { id, dataUrl, mimeType, position, widthM, heightM, rotationDeg, opacity } = underlay
    if (!dataUrl || !mimeType.startsWith('image/') || !isUnderlayVisible(project, underlay)) return []
    const look = { opacity, selected: selectedIds.includes(id), hovered: id === hoveredId }
    return { id, source: dataUrl, position, width: widthM, height: heightM, rotationDeg, ...look }
  })
}

/** What is cut away cannot stay selected: it would be moved or deleted unseen. */
function idsBetweenPlanes(
  project: ProjectFile,
  geometry: BuildingGeometry,
  planes: SectionPlanes,
): Set<string> {
  const { ducts, nodes, components } = shownNetwork(project, planes)
  const underlays = project.underlays.filter(({ position }) => isWithinSectionPlanes(position, planes))
  const network = [...ducts.map(({ segment }) => segment), ...nodes, ...components, ...underlays]
  const building =
    wallPresentationOf(project.building) === 'sketch'
      ? (geometry.wallIdsByLevelId.get(project.activeFloorId) ?? [])
      : [...geometry.meshByWallId, ...geometry.openingMeshById]
          .filter(([, { vertices, indices }]) => meshWithinSectionPlanes(vertices, indices, planes))
          .map(([id]) => id)
  return new Set([...network.map(({ id }) => id), ...building])
}
