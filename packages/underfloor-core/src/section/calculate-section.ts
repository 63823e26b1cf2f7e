/*
 * Finds the surface coefficients by fixed-point iteration. Each pass solves the temperature field
 * with the current pair, asks the exchange laws what the resulting surface temperatures imply, and
 * moves the pair towards that. It ends when flows and coefficients both agree with the laws, or
 * with an issue when the passes run out.
 */
import type { CalculationOutcome, SectionInput } from '../contract.ts'
import { SECTION_MESSAGES } from './messages.ts'
import { solveSectionField } from './section-field.ts'
import { sectionNumbers } from './section-numbers.ts'
import { heatPerArea } from './section-result.ts'
import {
  exchangeFlux,
  HEATED_CEILING_COEFFICIENT,
  RISING_HEAT_FACTOR,
  surfaceExchangeCoefficient,
} from './surface-exchange.ts'

const MOST_PASSES = 60
const EXCHANGE_TOLERANCE = 1e-6

function mismatch(value: number, law: number): number {
  // Relative for laws above 1 and absolute below, which avoids dividing by zero: 10.1 against 10
  // gives 0.01, and 0.1 against 0 gives 0.1.
  return Math.abs(value - law) / Math.max(1, Math.abs(law))
}

/**
 * The built-in solver: fields are solved until their flows and coefficients obey the laws of exchange. It is plain
 * and slow, and defines the answers that the compiled module must give.
 */
export function calculateSection(input: SectionInput, meshFactor = 1): CalculationOutcome {
  const { numbers: floor, issue } = sectionNumbers(input, meshFactor)
  if (!floor) return { issue }
  let above = RISING_HEAT_FACTOR
  let below = HEATED_CEILING_COEFFICIENT
  let previousError = Number.POSITIVE_INFINITY
  for (let pass = 1; pass <= MOST_PASSES; pass++) {
    const field = solveSectionField(floor, above, below)
    // A field that could not be solved already carries its issue and goes out unchanged.
    if (!field.result) return field
    const { meanSurfaceAboveC, meanSurfaceBelowC, heatAboveWm, heatBelowWm } = field.result
    const deltaAbove = meanSurfaceAboveC - floor.airAboveC
    const deltaBelow = meanSurfaceBelowC - floor.lowerC
    const lawAbove = surfaceExchangeCoefficient(deltaAbove, 'above')
    const lawBelow = surfaceExchangeCoefficient(deltaBelow, 'below')
    const error = Math.max(
      mismatch(heatPerArea(heatAboveWm, floor.spacingMm), exchangeFlux(deltaAbove, 'above')),
      mismatch(heatPerArea(heatBelowWm, floor.spacingMm), exchangeFlux(deltaBelow, 'below')),
      mismatch(above, lawAbove),
      mismatch(below, lawBelow),
    )
    // Tested before the coefficients move, so the returned field belongs to the pair that was
    // checked.
    if (error <= EXCHANGE_TOLERANCE) return { result: { ...field.result, exchangeIterations: pass } }
    // A full step lands on the law's value; a half step follows when the error grew, to calm an
    // oscillation. From 6 towards 8 that is 8 or 7. The first pass always takes the full step, as
    // the previous error is infinite.
    const damping = error > previousError ? 0.5 : 1
    above += damping * (lawAbove - above)
    below += damping * (lawBelow - below)
    previousError = error
  }
  return { issue: SECTION_MESSAGES[7] }
}
