import type { Point3 } from '@marlox/ventilation-core'
import { Vector3 } from 'three'

/** The model has x east, y north and z up; the scene has y up. */
export function modelToScene({ x, y, z }: Point3): Vector3 {
  return new Vector3(x, z, -y)
}

export function sceneToModel({ x, y, z }: Vector3): Point3 {
  return { x, y: 0 - z, z: y }
}
