/** A round section has a diameter, a rectangular one a width and a height; a stored file may lack a size. */
export interface DuctSection {
  shape: 'round' | 'rectangular'
  diameterMm?: number
  widthMm?: number
  heightMm?: number
}
