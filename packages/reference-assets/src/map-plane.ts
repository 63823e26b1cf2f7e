/** Place of a point in the plane of the thematic maps, which runs on past 180° east without a seam. */
export function mapProjection(longitude: number, latitude: number): [x: number, y: number] {
  return [0.54 * (longitude < 0 ? longitude + 360 : longitude), -latitude]
}
