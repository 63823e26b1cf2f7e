import type { Point3 } from '@marlox/ventilation-core'
import { type Camera, Matrix4, Vector3 } from 'three'

/** Pixels from the top left corner of the viewport. */
export interface ScreenPoint {
  x: number
  y: number
}

export interface ProjectedPoint extends ScreenPoint {
  /** −1 at the camera's near plane, 1 at its far plane. */
  depth: number
}

export type Projector = (point: Point3) => ProjectedPoint

/** `modelToScene` as a matrix. */
const MODEL_TO_SCENE = new Matrix4().makeRotationX(-Math.PI / 2)

/** Holds for as long as the camera stands still. */
export function createProjector(camera: Camera, width: number, height: number): Projector {
  const matrix = camera.projectionMatrix.clone().multiply(camera.matrixWorldInverse).multiply(MODEL_TO_SCENE)
  const device = new Vector3()
  return point => {
    device.copy(point).applyMatrix4(matrix)
    return { x: ((device.x + 1) * width) / 2, y: ((1 - device.y) * height) / 2, depth: device.z }
  }
}

export function isOnScreen({ depth }: ProjectedPoint): boolean {
  return depth >= -1 && depth <= 1
}

/** Both points lie before the near plane, or both beyond the far one. */
export function isOutOfDepth(a: ProjectedPoint, b: ProjectedPoint): boolean {
  return (a.depth < -1 && b.depth < -1) || (a.depth > 1 && b.depth > 1)
}
