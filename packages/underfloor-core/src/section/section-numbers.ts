/*
 * Turns a floor as entered into the flat set of numbers that the solvers take. The input is
 * validated first, then the lower boundary may refuse with its own issue, and only then are
 * materials and layers looked up. Absent layers stay in the set with zero thickness, which the
 * mesh skips.
 */
import { pipeLoopOf } from '../contour/pipe-loop.ts'
import type { Outcome, SectionInput } from '../contract.ts'
import { insulationUnderSlab, isFloorSection } from '../floor/floor-section.ts'
import { lowerBoundaryOf } from '../floor/lower-boundary.ts'
import { coveringLayers, insulationMaterial, screedMaterial } from '../floor/materials.ts'
import { slabLayer } from '../floor/slab.ts'
import { SECTION_MESSAGES } from './messages.ts'

/** All that either solver knows of a floor, in the order of the compiled module's input block. */
export const SECTION_INPUT_BLOCK = [
  'pipeDiameterMm',
  'pipeWallMm',
  'spacingMm',
  'supplyC',
  'returnC',
  'insulationMm',
  'screedMm',
  'airAboveC',
  'lowerC',
  'meshFactor',
  'supportMm',
  'supportConductivity',
  'coveringMm',
  'coveringConductivity',
  'slabMm',
  'slabConductivity',
  'lowerResistance',
  'insulationConductivity',
  'screedConductivity',
  'underSlabMm',
  'underSlabConductivity',
] as const

/** A layer that the floor lacks is 0 mm thick. */
export type SectionNumbers = Record<(typeof SECTION_INPUT_BLOCK)[number], number>

/**
 * A larger `meshFactor` widens the mesh steps in proportion: at 3 the 0.25 mm step around the
 * pipes becomes 0.75 mm.
 */
export function sectionNumbers(input: SectionInput, meshFactor = 1): Outcome<{ numbers: SectionNumbers }> {
  if (!isFloorSection(input)) return { issue: SECTION_MESSAGES[1] }
  const lower = lowerBoundaryOf(input)
  if (lower.issue) return { issue: lower.issue }
  const slab = slabLayer(input.slab)
  const underSlab = insulationUnderSlab(input)
  // These keys do not follow the order of SECTION_INPUT_BLOCK, so a packed block has to be filled
  // by name.
  const numbers: SectionNumbers = {
    ...pipeLoopOf(input),
    ...coveringLayers(input.covering),
    meshFactor,
    airAboveC: input.airAboveC,
    screedMm: input.screedMm,
    screedConductivity: screedMaterial(input.screedKind).conductivity,
    insulationMm: input.insulationDisabled ? 0 : input.insulationMm,
    insulationConductivity: insulationMaterial(input.insulationKind).conductivity,
    slabMm: slab.thicknessMm,
    slabConductivity: slab.conductivity,
    underSlabMm: underSlab?.thicknessMm ?? 0,
    underSlabConductivity: insulationMaterial(input.insulationBelowSlab?.kind).conductivity,
    lowerC: lower.temperatureC,
    lowerResistance: lower.resistance,
  }
  // Covers absent layers as well: a layer of 0 mm still needs a finite conductivity, or the whole
  // floor is refused.
  return Object.values(numbers).every(Number.isFinite) ? { numbers } : { issue: SECTION_MESSAGES[1] }
}
