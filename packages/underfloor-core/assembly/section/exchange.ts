// Convection and radiation together (ISO 11855-2:2021, section 6). ΔT is the face less the air beside it.
import { pow } from '../env'
import { Status } from '../status'
import { Field } from './field'

const RISING_HEAT_FACTOR: f64 = 8.92
const COOLED_FLOOR_COEFFICIENT: f64 = 7
export const HEATED_CEILING_COEFFICIENT: f64 = 6

/** A smaller difference is a rounding error of 0: of 1e-14 K the law of rising heat would make 0.36 W/(m²·K). */
const LEAST_DIFFERENCE_K: f64 = 1e-7

export const MOST_PASSES = 60
export const EXCHANGE_TOLERANCE: f64 = 1e-6

export function floorCoefficient(deltaT: f64): f64 {
  if (abs(deltaT) < LEAST_DIFFERENCE_K) return 0
  return deltaT > 0 ? RISING_HEAT_FACTOR * pow(deltaT, 0.1) : COOLED_FLOOR_COEFFICIENT
}

export function ceilingCoefficient(deltaT: f64): f64 {
  return deltaT <= -LEAST_DIFFERENCE_K ? RISING_HEAT_FACTOR * pow(-deltaT, 0.1) : HEATED_CEILING_COEFFICIENT
}

/** How much warmer than the room a floor is that gives the load. */
export function surfaceOffsetForLoad(loadWm2: f64): f64 {
  return pow(loadWm2 / RISING_HEAT_FACTOR, 1.0 / 1.1)
}

export function mismatch(value: f64, law: f64): f64 {
  return abs(value - law) / max<f64>(1, abs(law))
}

/** The full calculation: solves the field until its flows and coefficients obey the laws. */
export function agreeExchange(field: Field, supplyC: f64, returnC: f64): Status {
  const floor = field.section.floor
  let above = RISING_HEAT_FACTOR
  let below = HEATED_CEILING_COEFFICIENT
  let previousError = f64.POSITIVE_INFINITY
  for (let pass = 1; pass <= MOST_PASSES; pass++) {
    field.section.setExchange(above, below)
    const status = field.solve(supplyC - floor.airAboveC, returnC - floor.airAboveC, floor.lowerOffset)
    if (status !== Status.Success) return status
    field.exchangePasses = pass

    const deltaBelow = field.meanUnderside - floor.lowerOffset
    const lawAbove = floorCoefficient(field.meanSurface)
    const lawBelow = ceilingCoefficient(deltaBelow)
    const flowError = max(
      mismatch(field.heatUp / floor.spacing, lawAbove * field.meanSurface),
      mismatch(field.heatDown / floor.spacing, lawBelow * deltaBelow),
    )
    const error = max(flowError, max(mismatch(above, lawAbove), mismatch(below, lawBelow)))
    if (error <= EXCHANGE_TOLERANCE) return Status.Success
    const damping: f64 = error > previousError ? 0.5 : 1
    above += damping * (lawAbove - above)
    below += damping * (lawBelow - below)
    previousError = error
  }
  return Status.ExchangeDisagrees
}
