// Convection and radiation together (ISO 11855-2:2021, section 6). ΔT is the face less the air beside it.

type Side = 'above' | 'below'

export const RISING_HEAT_FACTOR = 8.92
export const HEATED_CEILING_COEFFICIENT = 6
const COOLED_FLOOR_COEFFICIENT = 7

/** A smaller difference is a rounding error of 0: of 1e-14 K the law of rising heat would make 0.36 W/(m²·K). */
const LEAST_DIFFERENCE_K = 1e-7

/** W/(m²·K). */
export function surfaceExchangeCoefficient(deltaT: number, side: Side): number {
  const difference = Math.abs(deltaT) < LEAST_DIFFERENCE_K ? 0 : deltaT
  const heatRises = side === 'above' ? difference >= 0 : difference < 0
  if (heatRises) return RISING_HEAT_FACTOR * Math.abs(difference) ** 0.1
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
