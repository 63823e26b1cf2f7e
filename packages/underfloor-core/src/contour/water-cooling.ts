import type { SectionInput } from '../contract.ts'
import { lowerBoundaryOf } from '../floor/lower-boundary.ts'
import type { SectionResult } from '../section/section-result.ts'
import type { LayingPattern } from './contour-layout.ts'

/** A room without a tenth of its load is cold, and the estimate is good to a fiftieth. */
const MOST_MISSING = 0.08

/**
 * The share of its calculated heat that the room will lack. The section holds each pipe at one temperature; on its way
 * through the contour the water cools fast at first and slowly near the temperature of the floor, and in a spiral the
 * supply also warms the return beside it, so its mean is lower. These are the first terms for two pipes in counterflow.
 */
function missingRoomHeat(
  input: SectionInput,
  { heatAboveWm, heatBelowWm, pipeHeatWm, returnHeatWm, meanScreedC }: SectionResult,
  layout: LayingPattern,
): number {
  const { supplyC, returnC, airAboveC } = input
  const toRoom = heatAboveWm / (meanScreedC - airAboveC)
  const toBelow = heatBelowWm / (meanScreedC - Math.min(airAboveC, lowerBoundaryOf(input).temperatureC))
  /** How much warmer the pipes make the screed. */
  const warmingK = pipeHeatWm / (toRoom + toBelow)
  const drop = (supplyC - returnC) / ((supplyC + returnC) / 2 - meanScreedC + warmingK)
  const imbalance = layout === 'serpentine' ? drop / 2 : 1 - (2 * returnHeatWm) / pipeHeatWm
  const lost = (drop * imbalance) / (6 + 3 * drop + drop * imbalance)
  return (lost * warmingK) / (meanScreedC - airAboveC)
}

/** Whether the water cools so far that the floor will not give the room its calculated heat. */
export function isWaterTooCool(input: SectionInput, result: SectionResult, layout: LayingPattern): boolean {
  if (input.returnC <= result.meanSurfaceAboveC) return true
  return !(missingRoomHeat(input, result, layout) <= MOST_MISSING)
}
