import { toRadians } from '../numbers.ts'
import { distance3d, type Point3 } from '../point.ts'
import type { Underlay, UnderlayCalibration } from './types.ts'

/** The point that lies `alongM` along the picture's width and `acrossM` along its height from its position. */
export function underlayPoint({ position, rotationDeg }: Underlay, alongM: number, acrossM: number): Point3 {
  const cos = Math.cos(toRadians(rotationDeg))
  const sin = Math.sin(toRadians(rotationDeg))
  return {
    x: position.x + alongM * cos - acrossM * sin,
    y: position.y + alongM * sin + acrossM * cos,
    z: position.z,
  }
}

/** Counter-clockwise from the lower-left one. */
export function underlayCorners(underlay: Underlay): [Point3, Point3, Point3, Point3] {
  const { widthM, heightM } = underlay
  return [
    underlayPoint(underlay, 0, 0),
    underlayPoint(underlay, widthM, 0),
    underlayPoint(underlay, widthM, heightM),
    underlayPoint(underlay, 0, heightM),
  ]
}

/** The size at which the two picked points are the known distance apart; nothing when they give no scale. */
export function calibratedSize(
  { widthM, heightM, rotationDeg }: Underlay,
  { first, second, knownDistanceM, mode }: UnderlayCalibration,
): Pick<Underlay, 'widthM' | 'heightM'> | undefined {
  const axis = toRadians(mode === 'local-y' ? rotationDeg + 90 : rotationDeg)
  const pickedM =
    mode === 'uniform'
      ? distance3d(first, second)
      : Math.abs((second.x - first.x) * Math.cos(axis) + (second.y - first.y) * Math.sin(axis))
  const factor = knownDistanceM / pickedM
  if (!(pickedM > 1e-9 && factor > 0 && Number.isFinite(factor))) return undefined
  return {
    widthM: mode === 'local-y' ? widthM : widthM * factor,
    heightM: mode === 'local-x' ? heightM : heightM * factor,
  }
}
