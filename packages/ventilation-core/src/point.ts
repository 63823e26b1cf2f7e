/** A point or vector in metres: x and y in plan, z up as an absolute elevation. */
export interface Point3 {
  x: number
  y: number
  z: number
}
