import type { Point3 } from '@marlox/ventilation-core'
import { CylinderGeometry, Mesh, MeshBasicMaterial, type Object3D, Vector3 } from 'three'
import { Line2 } from 'three/addons/lines/Line2.js'
import { LineGeometry } from 'three/addons/lines/LineGeometry.js'
import { LineMaterial } from 'three/addons/lines/LineMaterial.js'
import { modelToScene } from '../axes.ts'

const SCENE_UP = new Vector3(0, 1, 0)

/** Lays an upright shape of height 1 from one scene point to another. */
export function stretchBetween(object: Object3D, start: Vector3, end: Vector3): void {
  const axis = end.clone().sub(start)
  object.position.lerpVectors(start, end, 0.5)
  object.scale.set(1, Math.max(axis.length(), 1e-9), 1)
  object.quaternion.setFromUnitVectors(SCENE_UP, axis.normalize())
}

/** A line as thick as a duct of the schematic view. */
export function lineCylinder(a: Point3, b: Point3, color: string, opacity = 1) {
  const cylinder = new Mesh(
    new CylinderGeometry(0.025, 0.025, 1, 12),
    new MeshBasicMaterial({ color, opacity, transparent: opacity < 1 }),
  )
  stretchBetween(cylinder, modelToScene(a), modelToScene(b))
  return cylinder
}

/** Two pixels wide: a hairline is lost among the lines of the grid and of a plan. */
export function dashedLine(a: Point3, b: Point3, color: string, dashM: number, gapM: number) {
  return new Line2(
    new LineGeometry().setFromPoints([a, b].map(modelToScene)),
    new LineMaterial({ color, linewidth: 2, dashed: true, dashSize: dashM, gapSize: gapM }),
  ).computeLineDistances()
}

/** A line of a fixed width on the screen, which nothing hides. */
export function thickLine(
  points: readonly Point3[],
  color: string,
  widthPx: number,
  renderOrder: number,
): Line2 {
  const line = new Line2(
    new LineGeometry().setFromPoints(points.map(modelToScene)),
    // Transparent objects are drawn last; an opaque line would be painted over by them, whatever its order.
    new LineMaterial({ color, linewidth: widthPx, depthTest: false, depthWrite: false, transparent: true }),
  )
  line.renderOrder = renderOrder
  return line
}
