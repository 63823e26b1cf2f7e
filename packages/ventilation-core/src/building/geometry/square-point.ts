import type { Point3 } from '../../point.ts'
import { direction2d, distanceAlong, type Line3, movedInPlan } from '../plan-vectors.ts'

/**
 * On the parallel to a wall's centreline through `corner`, the point square across from `offsetM` on the
 * centreline. A mitre slides a corner along its face, so this point does not depend on the wall's joints.
 */
export function squarePoint(centerline: Line3, corner: Point3, offsetM: number): Point3 | undefined {
  const direction = direction2d(centerline.start, centerline.end)
  return (
    direction && movedInPlan(corner, direction, offsetM - distanceAlong(centerline.start, direction, corner))
  )
}
