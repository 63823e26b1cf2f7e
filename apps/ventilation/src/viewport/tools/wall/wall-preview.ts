import {
  buildBuildingGeometry,
  drawWall,
  findLevel,
  type Line3,
  type Point3,
  type WallMesh,
} from '@marlox/ventilation-core'
import { BufferGeometry, DoubleSide, LineBasicMaterial, LineLoop, Mesh, MeshBasicMaterial } from 'three'
import { modelToScene } from '../../../scene/axes.ts'
import { LINE_BLACK } from '../../../scene/colors.ts'
import { thickLine } from '../../../scene/objects/lines.ts'
import { SKETCH_LIFT_M, WALL_COLORS } from '../../../scene/primitives/wall-primitives.ts'
import type { Preview } from '../../stage/stage.ts'
import type { Viewport } from '../../viewport.ts'

/** What holds the stroke, or that it may not be drawn. */
export type StrokeLook = 'refused' | 'free' | 'direction' | 'x' | 'y'

const RED = '#FF2D2D'
const LINE_COLORS: Record<StrokeLook, string> = {
  refused: RED,
  free: LINE_BLACK,
  direction: '#7C3AED',
  x: RED,
  y: '#16A34A',
}
const ALLOWED_FOOTPRINT = { ...WALL_COLORS, opacity: 0.42 }
const REFUSED_FOOTPRINT = { color: RED, edgeColor: RED, opacity: 0.32 }

const LINE_LIFT_M = 0.004

/** The stroke's line, and the footprints of the walls that it would make, cut or mitre anew. */
export function wallPreview(viewport: Viewport, line: Line3, look: StrokeLook): Preview | undefined {
  const { project, wallThicknessMm: thicknessMm, wallAlignment: alignment } = viewport.state
  const level = findLevel(project, project.activeFloorId)
  if (!level) return undefined

  const trial = drawWall(project, level, line, { thicknessMm, alignment })
  const { meshes, wallById } = buildBuildingGeometry(trial.building, trial.floors)
  const shown = viewport.geometry().meshByWallId
  const changed = meshes.filter(
    ({ wallId, geometryVersion }) =>
      wallById.get(wallId)?.baseLevelId === level.id &&
      geometryVersion !== shown.get(wallId)?.geometryVersion,
  )
  const colors = look === 'refused' ? REFUSED_FOOTPRINT : ALLOWED_FOOTPRINT
  return {
    objects: [
      ...changed.flatMap(mesh => [footprintFill(mesh, colors), footprintOutline(mesh, colors.edgeColor)]),
      thickLine(lifted([line.start, line.end], LINE_LIFT_M), LINE_COLORS[look], 4, 6),
    ],
    hiddenWallIds: new Set(changed.map(mesh => mesh.wallId)),
  }
}

function lifted(points: readonly Point3[], liftM: number): Point3[] {
  return points.map(point => ({ ...point, z: point.z + liftM }))
}

function shapeThrough(points: readonly Point3[]): BufferGeometry {
  return new BufferGeometry().setFromPoints(lifted(points, SKETCH_LIFT_M).map(modelToScene))
}

/** The underside of the body, which is open where a doorway stands. */
function footprintFill(
  { vertices, indices, footprintVertexCount }: WallMesh,
  { color, opacity }: typeof ALLOWED_FOOTPRINT,
): Mesh {
  const corners: Point3[] = []
  for (let first = 0; first < indices.length; first += 3) {
    const triangle = indices.slice(first, first + 3)
    if (triangle.every(index => index < footprintVertexCount))
      corners.push(...triangle.map(index => vertices[index]!))
  }
  const material = new MeshBasicMaterial({
    color,
    opacity,
    transparent: true,
    side: DoubleSide,
    depthWrite: false,
    polygonOffset: true,
    polygonOffsetFactor: 1,
    polygonOffsetUnits: 1,
  })
  return Object.assign(new Mesh(shapeThrough(corners), material), { renderOrder: 4 })
}

function footprintOutline({ footprint }: WallMesh, color: string): LineLoop {
  const material = new LineBasicMaterial({ color, opacity: 0.98, transparent: true, depthTest: false })
  return Object.assign(new LineLoop(shapeThrough(footprint), material), { renderOrder: 5 })
}
