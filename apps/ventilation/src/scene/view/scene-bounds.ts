import {
  type BuildingGeometry,
  buildBuildingGeometry,
  isWithinSectionPlanes,
  type Point3,
  type ProjectFile,
  type SectionPlanes,
  underlayCorners,
  wallPresentationOf,
} from '@marlox/ventilation-core'
import { Box3 } from 'three'
import { modelToScene } from '../axes.ts'
import { clipTriangles } from '../clipping.ts'
import { ductHalfSizeM } from '../primitives/network-primitives.ts'
import { shownNetwork } from '../shown-network.ts'

/** The box, in scene coordinates, of what can be seen of a project. Fittings and clashes do not count. */
export function sceneBounds(
  project: ProjectFile,
  sectionPlanes?: SectionPlanes,
  geometry: BuildingGeometry = buildBuildingGeometry(project.building, project.floors),
): Box3 {
  const box = new Box3()
  const add = (points: readonly Point3[], paddingM = 0) => {
    for (const point of points) {
      box.expandByPoint(modelToScene(point).addScalar(paddingM))
      box.expandByPoint(modelToScene(point).subScalar(paddingM))
    }
  }

  const sketch = wallPresentationOf(project.building) === 'sketch'
  for (const mesh of geometry.meshes) {
    if (!sketch) add(clipTriangles(mesh, sectionPlanes).flat())
    else if (geometry.wallById.get(mesh.wallId)?.baseLevelId === project.activeFloorId) add(mesh.footprint)
  }

  const { ducts, nodes, components } = shownNetwork(project, sectionPlanes)
  for (const { segment, start, end } of ducts) add([start, end], ductHalfSizeM(project, segment))
  for (const { position } of nodes) add([position], 0.3)
  for (const { position } of components) add([position], 0.22)
  for (const underlay of project.underlays)
    if (isWithinSectionPlanes(underlay.position, sectionPlanes)) add(underlayCorners(underlay))
  return box
}
