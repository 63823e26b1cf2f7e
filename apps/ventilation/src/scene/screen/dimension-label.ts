import { distance3d, type Point3, roundTo, wholeMm } from '@marlox/ventilation-core'
import { isOutOfDepth, type ProjectedPoint, type Projector, type ScreenPoint } from './projector.ts'
import { pixelsBetween } from './screen-geometry.ts'

/** Extension lines run from `start` to `first` and from `end` to `second`; the text stands at `label`. */
export interface DimensionLabel {
  start: ProjectedPoint
  end: ProjectedPoint
  first: ScreenPoint
  second: ScreenPoint
  label: ScreenPoint
  value: string
}

const LINE_OFFSET_PX = 17
const TEXT_LIFT_PX = 5
const TICK_PX = 8

export function projectDimensionLabel(
  a: Point3,
  b: Point3,
  toScreen: Projector,
  value = `${wholeMm(distance3d(a, b))} мм`,
): DimensionLabel | undefined {
  const start = toScreen(a)
  const end = toScreen(b)
  if (isOutOfDepth(start, end)) return undefined

  const length = pixelsBetween(start, end)
  const normal = { x: (start.y - end.y) / length, y: (end.x - start.x) / length }
  const [first, second] =
    length < TICK_PX
      ? [-TICK_PX, TICK_PX].map(dx => ({ x: start.x + dx, y: start.y - LINE_OFFSET_PX }))
      : [start, end].map(({ x, y }) => ({
          x: x + normal.x * LINE_OFFSET_PX,
          y: y + normal.y * LINE_OFFSET_PX,
        }))
  const label = { x: (first!.x + second!.x) / 2, y: (first!.y + second!.y) / 2 - TEXT_LIFT_PX }
  return { start, end, first: first!, second: second!, label, value }
}

/** The angle for a dimension's text; square and straight joints carry none. */
export function angleLabelDeg(angleDeg: number): number | undefined {
  const plain = Math.abs(angleDeg - 90) <= 0.1 || Math.abs(angleDeg - 180) <= 0.1
  return plain ? undefined : roundTo(angleDeg, 1)
}
