import type { DuctSection } from '../document/duct-section.ts'
import { hydraulicDiameterM, sectionAreaM2 } from './sections.ts'

const AIR_DENSITY_KG_M3 = 1.2
const AIR_VISCOSITY_PA_S = 1.81e-5
const LAMINAR_REYNOLDS_LIMIT = 2300
const SMALLEST_DIAMETER_M = 0.05
const SMALLEST_AREA_M2 = 1e-6
const SMALLEST_LENGTH_M = 0.001

export function dynamicPressurePa(velocityMs: number): number {
  return (AIR_DENSITY_KG_M3 * velocityMs ** 2) / 2
}

/** Darcy's λ: Hagen–Poiseuille in laminar flow, else Swamee–Jain. */
function frictionFactor(reynolds: number, relativeRoughness: number): number {
  if (reynolds < LAMINAR_REYNOLDS_LIMIT) return 64 / reynolds
  return 0.25 / Math.log10(relativeRoughness / 3.7 + 5.74 / reynolds ** 0.9) ** 2
}

/** Velocity in m/s and losses in Pa of one straight duct, by Darcy–Weisbach. */
export function segmentHydraulics(
  flowM3s: number,
  section: DuctSection,
  lengthM: number,
  roughnessMm: number,
  localLossK = 0,
): { velocity: number; pressureLoss: number; frictionPaM: number } {
  const velocity = Math.abs(flowM3s) / Math.max(sectionAreaM2(section), SMALLEST_AREA_M2)
  const diameterM = Math.max(hydraulicDiameterM(section), SMALLEST_DIAMETER_M)
  const reynolds = Math.max((AIR_DENSITY_KG_M3 * velocity * diameterM) / AIR_VISCOSITY_PA_S, 1)
  const dynamicPa = dynamicPressurePa(velocity)
  const frictionPa =
    (lengthM / diameterM) * frictionFactor(reynolds, roughnessMm / 1000 / diameterM) * dynamicPa
  return {
    velocity,
    pressureLoss: frictionPa + localLossK * dynamicPa,
    frictionPaM: frictionPa / Math.max(lengthM, SMALLEST_LENGTH_M),
  }
}
