/*
 * Rejects a return no warmer than the mean surface. Otherwise it derives a lost share from the
 * relative drop and from how unevenly the two pipes give off heat, and holds that against a limit.
 */
import { Field } from '../section/field'

const MOST_MISSING: f64 = 0.08

/** As `src/contour/water-cooling.ts` has it. Water temperatures are offsets from the room air. */
export function isWaterTooCool(
  field: Field,
  supplyWater: f64,
  returnWater: f64,
  isSerpentine: bool,
  allowance: f64,
): bool {
  if (returnWater * allowance <= field.meanSurface) return true
  const screed = field.meanScreedTop
  const toRoom = field.heatUp / screed
  const toBelow = field.heatDown / (screed - min<f64>(0, field.section.floor.lowerOffset))
  const warming = field.pipeHeat / (toRoom + toBelow)
  const drop = (supplyWater - returnWater) / ((supplyWater + returnWater) / 2 - screed + warming)
  const imbalance = isSerpentine ? drop / 2 : 1 - (2 * field.returnHeat) / field.pipeHeat
  const lost = (drop * imbalance) / (6 + 3 * drop + drop * imbalance)
  // The negated comparison also rejects a NaN.
  return !((lost * warming) / screed <= MOST_MISSING * allowance)
}
