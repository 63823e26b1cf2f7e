// Convection and radiation together (ISO 11855-2:2021, section 6). ΔT is the face less the air beside it.

export type Side = 'above' | 'below'

export const RISING_HEAT_FACTOR = 8.92
export const HEATED_CEILING_COEFFICIENT = 6
const COOLED_FLOOR_COEFFICIENT = 7

/** W/(m²·K). */
export function surfaceExchangeCoefficient(deltaT: number, side: Side): number {
  const heatRises = side === 'above' ? deltaT >= 0 : deltaT < 0
  if (heatRises) return RISING_HEAT_FACTOR * Math.abs(deltaT) ** 0.1
  return side === 'above' ? COOLED_FLOOR_COEFFICIENT : HEATED_CEILING_COEFFICIENT
}

/** W/m², positive out of the face. */
export function exchangeFlux(deltaT: number, side: Side): number {
  return surfaceExchangeCoefficient(deltaT, side) * deltaT
}

/** The mean temperature at which a floor gives the load to the room, °C. */
export function targetSurfaceForLoad(loadWm2: number, airAboveC: number): number {
  return airAboveC + (loadWm2 / RISING_HEAT_FACTOR) ** (1 / 1.1)
}
