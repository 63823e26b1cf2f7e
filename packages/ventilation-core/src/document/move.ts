import type { Point3 } from '../point.ts'

export interface MoveRequest {
  selectionIds: readonly string[]
  delta: Point3
}
